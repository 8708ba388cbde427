// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Limit } from '@/lib/api/patience';
import { tellNews } from '@/lib/live-news';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { getApi, INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { type CallTarget, leaveCall } from '../call-target';
import { CallEngine } from './call-engine';
import { CallError, type ListeningOptions } from './call-listening';

vi.mock('bolm-ui/voice/call-sounds', () => ({
  playSound: () => {},
  uiSoundLevel: () => 0,
  startThinkingLoop: () => {},
  stopThinkingLoop: () => {},
}));

const agent = (id: string, name: string) =>
  ({ id, name, slug: id, is_active: true, status: { state: 'idle' }, voice_effective: id }) as Agent;

/** What was sent, and all that was asked of the speech service. */
let sent: { text: string; meta: unknown }[];
let spoken: string[];
/** Ends the sentence that plays. */
let endSentence: () => void;
let open: number;
let microphone: ListeningOptions;
/** Settles the next start of listening. */
let listening: () => Promise<void>;
let sends: boolean;
/** All that the service understands of a turn that is over. */
let whole: () => Promise<string>;
let line: Line;
let refuses: boolean;

/** The service's speech recognition, which stands at once. */
class Line {
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: (() => void) | null = null;
  constructor() {
    line = this;
    queueMicrotask(() => (refuses ? this.onclose?.() : this.onopen?.()));
  }
  say = (message: object) => this.onmessage?.({ data: JSON.stringify(message) });
  send = (data: string | Uint8Array) => {
    if (typeof data !== 'string') return;
    const { type } = JSON.parse(data);
    if (type === 'start') this.say({ type: 'ready' });
    if (type === 'end') void whole().then((text) => this.say({ type: 'final', text }));
  };
  close() {}
}

/** What the microphone tells at a time; the rest of it is quiet. */
const loud = (sample: number, samples = 2048) =>
  new Uint8Array(new Int16Array(2048).fill(sample, 0, samples).buffer);
const silence = () => microphone.onSound(loud(0));
const sound = () => microphone.onSound(loud(600));

/** The service has understood so much of what is being said. */
function hear(text: string): void {
  silence();
  line.say({ type: 'partial', text });
}
let call: CallEngine;
const hold = vi.fn();

function start(target: CallTarget = { kind: 'dm', channelId: 'c', agentId: 'ada' }): CallEngine {
  call = new CallEngine(target, 'en', {
    listen: async (options) => {
      microphone = options;
      await listening();
      open += 1;
      const hears = setInterval(silence, 128);
      const stop = async () => {
        open -= 1;
        clearInterval(hears);
      };
      return { level: () => 0, stop };
    },
    send: async (channelId, text, _root, _temp, _files, meta, orgId) => {
      expect(orgId).toBe('here');
      sent.push({ text, meta });
      return sends ? ({ id: `mine-${sent.length}`, channel_id: channelId } as Message) : null;
    },
    sound: () => {},
    player: {
      async play(_bytes, _current, onEnd) {
        endSentence = onEnd;
      },
      stop: () => {},
      close: () => {},
      hold,
      loudness: () => 0,
      level: () => 0,
    },
  });
  call.start();
  return call;
}

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

async function finishSpeech(): Promise<void> {
  while (call.view().phase === 'speaking') {
    endSentence();
    await pass();
  }
}

/** The greeting is over, and the echo of it has faded. */
async function greeted(target?: CallTarget): Promise<void> {
  start(target);
  await pass();
  await finishSpeech();
  await pass(3000);
  spoken.length = 0;
}

async function say(text: string): Promise<void> {
  hear(text);
  await pass(900);
}

const answer = (content: string, runId = 'r1', id = `m-${content}`) =>
  tellNews('bolm-message', {
    id,
    channel_id: 'c',
    author: { type: 'agent', id: 'ada' },
    content,
    created_at: '',
    meta: { run_id: runId },
  });

const step = (kind: string, text = '', runId = 'r1', agentId = 'ada') =>
  tellNews('bolm-agent-step', {
    run_id: runId,
    seq: 1,
    at: '',
    agent_id: agentId,
    channel_id: 'c',
    thread_root_id: null,
    kind,
    text,
  });

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  spoken = [];
  open = 0;
  sends = true;
  refuses = false;
  whole = async () => '';
  listening = async () => {};
  setState({
    ...INITIAL_APP_STATE,
    loading: false,
    contextOrgId: 'here',
    agents: [agent('ada', 'Ada'), agent('bob', 'Bob')],
    channels: [
      {
        id: 'c',
        kind: 'dm',
        name: 'c',
        topic: null,
        unread_count: 0,
        members: ['ada', 'bob'].map((id) => ({ type: 'agent', id })),
      },
    ],
  });
  const speak = async (text: string) => {
    spoken.push(text);
    return new ArrayBuffer(0);
  };
  setApi({ speak, apiBase: '' } as unknown as ApiClient);
  vi.stubGlobal('WebSocket', Line);
});
afterEach(async () => {
  call.end();
  expect(open).toBe(0);
  // Until nobody waits for its last words any more.
  await pass(5000);
  setApi(undefined);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the first sentence is said while the answer is written, then only the rest', async () => {
  await greeted();
  await say('How far are you?');
  expect(sent).toEqual([{ text: 'How far are you?', meta: { via: 'voice' } }]);
  step('text', '<müde> I have just looked into it. ');
  step('text', 'Two');
  await pass();
  expect([call.view().phase, call.view().said]).toEqual(['speaking', 'I have just looked into it.']);
  answer('<müde> I have just looked into it. Two pages are left.');
  await pass();
  await finishSpeech();
  expect(spoken).toEqual(['I have just looked into it.', 'Two pages are left.']);
  expect(call.view()).toMatchObject({ phase: 'listening', transcript: { length: 3 } });
});

test('words that the service understands late belong to their turn', async () => {
  await greeted();
  const late: ((text: string) => void)[] = [];
  whole = () => new Promise((resolve) => late.push(resolve));
  await say('Can you check the lamp');
  expect(sent).toEqual([]);
  late[0]!('Can you check the lamp for me please?');
  await pass();
  expect(sent.map(({ text }) => text)).toEqual(['Can you check the lamp for me please?']);
  expect(call.view().phase).toBe('working');
  // Whoever goes on doesn't lose what they have said, nor its order.
  await say('And the large one');
  await say('And the blue one');
  late[2]!('And the blue one too');
  await pass();
  expect(sent).toHaveLength(1);
  late[1]!('And the large one if it fits');
  await pass();
  expect(sent.slice(1).map(({ text }) => text)).toEqual([
    'And the large one if it fits',
    'And the blue one too',
  ]);
});

test.each<[string, string, string | null, string[]]>([
  ['a word still to come', 'Please do', 'Please do not', ['Please do not']],
  ['none that is known yet', '', 'Yes', ['Yes']],
  ['nothing but a noise', '', '', []],
  ['words that never come', 'Please do', null, ['Please do']],
])('who hangs up with %s has said it once, wherever they go', async (_, heard, all, said) => {
  await greeted();
  sound();
  if (heard) hear(heard);
  let understand = (_text: string) => {};
  whole = () => new Promise((settle) => (understand = settle));
  call.end();
  const left = leaveCall();
  setState({ contextOrgId: 'elsewhere', channels: [] });
  await pass(900);
  expect(sent).toEqual([]);
  if (all === null) await pass(3100);
  else understand(all);
  // Whoever ends the session waits for it: nothing is left for the next person.
  await left;
  understand('much too late');
  await pass(5000);
  expect(sent.map(({ text }) => text)).toEqual(said);
});

test.each([
  ['is part of what follows at once', 500, 'Never send the invoice'],
  ['is none of what follows later', 3000, 'send the invoice'],
])('a word that an agent was still speaking over %s', async (_, pause, text) => {
  await greeted();
  await say('Is it done?');
  answer('It will be done by Friday.');
  await pass();
  sound();
  hear('Never');
  await finishSpeech();
  await pass(pause);
  expect(sent).toHaveLength(1);
  await say('Never send the invoice');
  expect(sent.at(-1)?.text).toBe(text);
});

test.each(['Yes.', 'It will take until Friday.'])(
  '"%s" swallows nothing that the person said just before',
  async (text) => {
    await greeted();
    await say('How far are you?');
    hear('And the blue lamp');
    await pass(500);
    answer(text);
    await pass(200);
    // It waits until they have finished.
    expect(call.view()).toMatchObject({ phase: 'hearing', heard: 'And the blue lamp' });
    await pass(200);
    expect(sent.at(-1)?.text).toBe('And the blue lamp');
    expect(call.view()).toMatchObject({ phase: 'speaking', said: text });
    await finishSpeech();
    expect(call.view().phase).toBe('working');
  },
);

test('one word changes nothing, two new ones interrupt: what comes late of the answer is not heard', async () => {
  await greeted();
  await say('How far are you?');
  answer('It will take until Friday. I can send you the first part.');
  await pass();
  sound();
  hear('yes');
  expect(call.view().phase).toBe('speaking');
  hear('yes but wait');
  expect(call.view()).toMatchObject({ phase: 'hearing', said: '' });
  await pass(900);
  answer('And one more thing.', 'r1');
  await pass();
  expect(call.view().phase).toBe('working');
  expect(sent.at(-1)?.meta).toEqual({
    via: 'voice',
    voice_interrupted: { message_id: expect.any(String), heard: 'It will take until Friday.' },
  });
  answer('Sure.', 'r2');
  await pass();
  await finishSpeech();
  await pass(3000);
  await say('thanks a lot');
  expect(sent.at(-1)?.meta).toEqual({ via: 'voice' });
});

const nothing = () => {};

test.each([
  ['the microphone heard the answer', sound, nothing, 1000, 'listening'],
  ['the microphone heard it long ago', sound, nothing, 3000, 'working'],
  ['somebody spoke after it', sound, sound, 1000, 'working'],
  ['the microphone heard nothing of it', nothing, nothing, 100, 'working'],
])(
  'the words of an answer are an echo only where they can be one: %s',
  async (_, during, after, ms, phase) => {
    await greeted();
    await say('How far are you?');
    answer('It will take until Friday.');
    await pass();
    during();
    await finishSpeech();
    await pass(ms);
    after();
    await say('until Friday');
    expect(call.view().phase).toBe(phase);
    expect(sent).toHaveLength(phase === 'working' ? 2 : 1);
  },
);

test('while an answer is only being fetched, a single word counts; one that never comes is given up', async () => {
  await greeted();
  await say('How far are you?');
  const fetched = (_text: string, _voice: unknown, _lang: string, { patience }: Limit) =>
    new Promise<ArrayBuffer>((_settle, fail) => setTimeout(fail, patience));
  Object.assign(getApi()!, { speak: fetched });
  answer('It will take until Friday. Is that soon enough, yes or no?');
  await pass();
  await say('yes');
  expect(sent.at(-1)?.text).toBe('yes');
  await pass(10_000);
  expect(call.view().notice).toBe(translate('voiceChat.voiceFailed'));
});

test('the pause that ends a question begins with its last sound, not when that has arrived', async () => {
  await greeted();
  // Its last 100 ms are quiet.
  microphone.onSound(loud(600, 448));
  hear('How far are you?');
  await pass(799);
  expect(sent).toHaveLength(0);
  await pass(1);
  expect(sent).toHaveLength(1);
});

test('who mutes has said what they said, up to the last word', async () => {
  await greeted();
  hear('Please do not');
  whole = async () => 'Please do not send it';
  call.toggleMute();
  await pass();
  expect([call.view().phase, sent.map(({ text }) => text)]).toEqual(['muted', ['Please do not send it']]);
});

test('of several starts of listening only the newest stays, and none while muted', async () => {
  const starts: (() => void)[] = [];
  listening = () => new Promise((resolve) => starts.push(resolve));
  start();
  call.toggleMute();
  call.toggleMute();
  expect(call.view().phase).toBe('connecting');
  starts[1]?.();
  await pass();
  starts[0]?.();
  await pass();
  await finishSpeech();
  expect([open, call.view().phase]).toEqual([1, 'listening']);
  call.toggleMute();
  expect([open, call.view().phase]).toEqual([0, 'muted']);
});

test('a failure can be tried again, muted too', async () => {
  listening = () => Promise.reject(new CallError('audio-capture'));
  start();
  await pass();
  expect(call.view()).toMatchObject({ phase: 'error', fault: 'noMic' });
  call.toggleMute();
  expect(call.view().phase).toBe('error');
  call.retry();
  expect(call.view()).toMatchObject({ phase: 'muted', fault: null, notice: '' });
  listening = async () => {};
  call.toggleMute();
  await pass();
  expect(call.view().phase).toBe('listening');
});

test.each([
  ['line', 6000, 'listening', null],
  ['line', 4000, 'error', 'connect'],
  ['microphone', 4000, 'error', 'noMic'],
] as const)('a %s that is lost twice within %i ms leaves it %s', async (what, ms, phase, fault) => {
  await greeted();
  const lose = () => (what === 'line' ? line.onclose!() : microphone.onLost());
  lose();
  await pass(ms);
  lose();
  await pass(200);
  expect(call.view()).toMatchObject({ phase, fault });
});

test.each([
  [4600, 'listening'],
  [5200, 'error'],
])('a line that is refused for %i ms leaves it %s', async (ms, phase) => {
  await greeted();
  refuses = true;
  line.onclose!();
  await pass(ms);
  expect(call.view().weak).toBe(phase === 'listening');
  refuses = false;
  await pass(400);
  expect(call.view()).toMatchObject({ phase, weak: false });
});

test('a line that hears no words is made anew, and the person is told until it does', async () => {
  await greeted();
  const answers = whole;
  whole = () => new Promise(() => {});
  for (let times = 0; times < 3; times++) {
    const deaf = line;
    for (let chunks = 0; chunks < 32; chunks++) microphone.onSound(loud(3000));
    await pass(1500);
    expect(line).not.toBe(deaf);
    expect(call.view()).toMatchObject({ phase: 'listening', weak: true });
  }
  whole = answers;
  await say('How far are you?');
  expect(call.view().weak).toBe(false);
  expect(sent.at(-1)?.text).toBe('How far are you?');
});

test('the call is silent while the person speaks to another agent, who would hear it', () => {
  start();
  call.deafen(true);
  call.deafen(false);
  expect(hold.mock.calls).toEqual([[true], [false]]);
});

test('what could not be sent is asked for again', async () => {
  await greeted();
  sends = false;
  await say('How far are you?');
  await pass();
  expect(call.view()).toMatchObject({
    phase: 'listening',
    notice: translate('voiceChat.sendFailed'),
  });
});

test('an agent at work says so once, and a group hears who it is', async () => {
  await greeted({ kind: 'meeting', channelId: 'c' });
  await say('Who has the list?');
  step('text', 'Bob is', 'r1', 'bob');
  await pass(3000);
  expect(spoken).toHaveLength(1);
  expect(spoken[0]).toMatch(/^Bob here\. ./);
  await finishSpeech();
  expect(call.view().phase).toBe('working');
  await pass(12_000);
  expect([spoken.length, call.view().phase]).toEqual([1, 'listening']);
});

test('an answer that came while the connection was away is heard, in a thread that nobody has open too', async () => {
  const entry = (id: string, at: number, author: Message['author'], root: string | null = 'root') =>
    ({
      id,
      channel_id: 'c',
      thread_root_id: root,
      author,
      content: id,
      created_at: `2026-01-0${at}`,
    }) as Message;
  const root = entry('root', 1, { type: 'agent', id: 'ada' }, null);
  const late = entry('Done by noon.', 3, { type: 'agent', id: 'ada' });
  const listMessages = async () => [root, entry('mine-1', 2, { type: 'user', id: 'me' }), late];
  setApi(Object.assign(getApi()!, { listMessages }));
  const thread = { items: [root], loading: false, hasMore: false, error: null };
  setState({ threads: { root: thread } });
  await greeted({ kind: 'thread', channelId: 'c', rootId: 'root' });
  await say('How far are you?');
  setState({ conn: 'live', threads: { root: { ...thread, stale: true } } });
  await pass();
  expect(spoken.at(-1)).toContain('Done by noon.');
});
