/*
 * Measures the delay that the call engine itself adds between the end of somebody's speech and the
 * answer's first sentence. The store's state, the API, the listener and the sender are all
 * replaced by stubs that respond at once, and one call then runs from the greeting to the answer.
 * The result is the sum of two spans: from the heard text to the sent message, and from the
 * agent's text to its first spoken sentence. The bench object is put on `window`, where a script
 * run in the page can call it.
 */
import '@/lib/texts/provide-all';
import { LIVE_RATE, pcmToWav } from '@shared/voice/pcm';
import type { ApiClient } from '@/lib/api/api-client';
import { tellNews } from '@/lib/live-news';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import { setApi, setState } from '@/store/state';
import { CallEngine } from '@/voice/call/call-engine';
import type { ListeningOptions } from '@/voice/call/call-listening';

/** The pause after which somebody has finished speaking. */
const PAUSE_MS = 900;
/** A sentence as it comes from the service. */
const SECONDS = 3;
const ANSWER = 'I have just looked into it. Two pages are left.';

const bench = {
  /** A call whose service answers at once: what is left of the wait is ours, in ms. */
  async answer(): Promise<number> {
    let onSent = (_at: number) => {};
    const sent = new Promise<number>((resolve) => {
      onSent = resolve;
    });
    let microphone: ListeningOptions | undefined;
    setState({
      agents: [{ id: 'a', name: 'Ada', slug: 'ada', is_active: true, status: { state: 'idle' } } as Agent],
      channels: [
        {
          id: 'c',
          kind: 'dm',
          name: 'c',
          topic: null,
          unread_count: 0,
          members: [{ type: 'agent', id: 'a' }],
        },
      ],
    });
    const sound = pcmToWav([new Uint8Array(2 * LIVE_RATE * SECONDS)]);
    // Hand out a fresh copy for each call, because decoding can detach the buffer it is given,
    // which would leave nothing for the next sentence.
    setApi({ speak: async () => sound.slice().buffer } as unknown as ApiClient);
    const call = new CallEngine({ kind: 'dm', channelId: 'c', agentId: 'a' }, 'en', {
      listen: async (options) => {
        microphone = options;
        return { level: () => 0, renew: async () => '', stop: async () => '' };
      },
      send: async () => {
        onSent(performance.now());
        return { id: 'mine' } as Message;
      },
      sound: () => {},
    });
    // Resolves with the time at which the view shows exactly this sentence. It looks only when the
    // call reports a change, so it must be called before the step that triggers the sentence.
    const speaks = (said: string) =>
      new Promise<number>((resolve) => {
        const end = call.subscribe(() => {
          if (call.view().said !== said) return;
          end();
          resolve(performance.now());
        });
      });
    const greeting = speaks('Hello, I am Ada.');
    call.start();
    await greeting;
    const heard = performance.now();
    microphone?.onText('How far are you with it?');
    // The engine waits for the pause on purpose, so it is taken off: a message sent 950 ms after
    // the text was heard counts as 50 ms.
    const toService = (await sent) - heard - PAUSE_MS;
    const first = speaks('I have just looked into it.');
    const answered = performance.now();
    tellNews('bolm-agent-step', {
      run_id: 'r',
      seq: 1,
      at: '',
      agent_id: 'a',
      channel_id: 'c',
      thread_root_id: null,
      kind: 'text',
      text: ANSWER,
    });
    const toEar = (await first) - answered;
    call.end();
    return toService + toEar;
  },
};

export type CallBench = typeof bench;

Object.assign(window, { call: bench });
