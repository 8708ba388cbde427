import { LiveStt } from '@shared/voice/live-stt';
import { closeMicrophone, isRefused } from '@/lib/audio/microphone';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { getApi } from '@/store/state';
import { mayUseMicrophone } from '../dictation-block';
import type { VoiceLanguage } from '../voice-languages';
import { createEchoGate } from './echo-gate';

/** The service may be behind with the last words, but the agents shouldn't wait for them for long. */
const LAST_WORDS_MS = 3000;

export class CallError extends Error {
  constructor(readonly code: 'unavailable' | 'not-allowed' | 'audio-capture' | 'connect') {
    super(code);
  }
}

/** What broke: the way to the service, or the microphone itself. */
export type Loss = 'line' | 'microphone';

export interface ListeningOptions {
  lang: VoiceLanguage;
  /** Whether the application makes a sound now, and how loud it is. */
  gated: () => boolean;
  playLevel: () => number;
  onText: (text: string) => void;
  /** A renewed line stands. */
  onBack: () => void;
  onLost: (what: Loss) => void;
}

export interface CallListening {
  /** From 0 to 1. */
  level: () => number;
  /**
   * The next words begin a new transcript; gives the whole of the one that ends. Also brings back a line that was
   * lost.
   */
  renew: () => Promise<string>;
  stop: () => void;
}

/** "all" also takes out what the page itself plays. Not every platform knows it. */
async function openCallMicrophone(): Promise<MediaStream> {
  const open = (echoCancellation: unknown) =>
    navigator.mediaDevices.getUserMedia({
      audio: {
        echoCancellation,
        noiseSuppression: true,
        autoGainControl: true,
        channelCount: 1,
      } as MediaTrackConstraints,
    });
  try {
    return await open({ exact: 'all' });
  } catch (failure) {
    const unknown = (failure as Error | null)?.name;
    if (unknown !== 'OverconstrainedError' && unknown !== 'TypeError') throw failure;
    return open(true);
  }
}

/** Streams the microphone to the service without a pause. Fails with a `CallError`, and nothing stays open then. */
export async function startCallListening(options: ListeningOptions): Promise<CallListening> {
  const line = await getApi()?.transcribeStream();
  if (!line) throw new CallError('unavailable');
  if (!(await mayUseMicrophone())) throw new CallError('not-allowed');
  let stopped = false;
  let current: LiveStt;
  const newStream = () => {
    const stream: LiveStt = new LiveStt({
      Socket: WebSocket,
      ...line,
      lang: options.lang,
      onPartial: (text) => isCurrent(stream) && options.onText(text),
      onError: () => isCurrent(stream) && options.onLost('line'),
    });
    return stream;
  };
  const isCurrent = (stream: LiveStt) => !stopped && stream === current;

  current = newStream();
  const [microphone, opened] = await Promise.allSettled([openCallMicrophone(), current.open()]);
  if (microphone.status === 'rejected') {
    current.cancel();
    throw new CallError(isRefused(microphone.reason) ? 'not-allowed' : 'audio-capture');
  }
  const stream = microphone.value;
  if (opened.status === 'rejected') {
    closeMicrophone(stream);
    throw new CallError('connect');
  }
  const gate = createEchoGate();
  const capture = await startPcmCapture(stream, (chunk) =>
    current.push(gate(chunk, options.gated(), options.playLevel())),
  ).catch(() => {
    closeMicrophone(stream);
    current.cancel();
    throw new CallError('audio-capture');
  });
  for (const track of stream.getTracks()) {
    const lost = () => stopped || options.onLost('microphone');
    track.addEventListener('ended', lost);
    // Pulled out while the line was being made.
    if (track.readyState === 'ended') lost();
  }
  return {
    level: capture.level,
    renew() {
      const before = current;
      const next = newStream();
      current = next;
      next.open().then(
        () => isCurrent(next) && options.onBack(),
        () => isCurrent(next) && options.onLost('line'),
      );
      return before.end(LAST_WORDS_MS).catch(() => before.text);
    },
    stop() {
      stopped = true;
      capture.stop();
      closeMicrophone(stream);
      current.cancel();
    },
  };
}
