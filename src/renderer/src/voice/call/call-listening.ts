import { closeMicrophone, isRefused } from '@/lib/audio/microphone';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { getApi } from '@/store/state';
import { mayUseMicrophone } from '../dictation-block';
import type { VoiceLanguage } from '../voice-languages';
import { CallLine } from './call-line';
import { createEchoGate, quietAtEnd } from './echo-gate';

export class CallError extends Error {
  constructor(readonly code: 'unavailable' | 'not-allowed' | 'audio-capture' | 'connect') {
    super(code);
  }
}

/** What broke: the way to the service, its hearing, or the microphone itself. A transcript may also just end. */
export type Loss = 'line' | 'hearing' | 'microphone' | 'transcript';

export interface ListeningOptions {
  lang: VoiceLanguage;
  /** Calls it off before it has begun. */
  signal: AbortSignal;
  /** Whether the application makes a sound now, and how loud it is. */
  gated: () => boolean;
  playLevel: () => number;
  /** The person speaks to somebody else now. */
  deaf: () => boolean;
  /**
   * Something loud was heard that may hold words: the person, or what the application says. `quietMs`: it was over
   * so long ago.
   */
  onSound: (quietMs: number) => void;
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
  /**
   * Closes the microphone. Where its last words are wanted, or nothing is known yet of what was said, it gives the whole
   * transcript once it is there.
   */
  stop: (wanted?: boolean) => Promise<string>;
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
  if (options.signal.aborted) throw new CallError('connect');
  let stopped = false;
  let current: CallLine;
  const newLine = (before?: CallLine) => {
    const made: CallLine = new CallLine(
      {
        Socket: WebSocket,
        ...line,
        lang: options.lang,
        onPartial: (text) => isCurrent(made) && options.onText(text),
        // After silence, the next one might end as soon.
        onFinal: (text) => isCurrent(made) && options.onLost(text.trim() ? 'transcript' : 'line'),
        onError: () => isCurrent(made) && options.onLost('line'),
        onDeaf: () => isCurrent(made) && options.onLost('hearing'),
      },
      before,
    );
    return made;
  };
  const isCurrent = (one: CallLine) => !stopped && one === current;

  current = newLine();
  const opened = current.open().then(
    () => true,
    () => false,
  );
  const stream = await openCallMicrophone().catch((failure) => {
    current.cancel();
    throw new CallError(isRefused(failure) ? 'not-allowed' : 'audio-capture');
  });
  const callOff = () => {
    closeMicrophone(stream);
    current.cancel();
  };
  options.signal.addEventListener('abort', callOff);
  if (options.signal.aborted) callOff();
  const gate = createEchoGate();
  let { gated } = options;
  // What is said before the line stands waits for it.
  const capture = await startPcmCapture(stream, (chunk) => {
    const sound = options.deaf()
      ? new Uint8Array(chunk.byteLength)
      : gate(chunk, gated(), options.playLevel());
    const quietMs = quietAtEnd(sound);
    if (quietMs !== null) options.onSound(quietMs);
    current.push(sound);
  }).catch(() => {
    callOff();
    throw new CallError('audio-capture');
  });
  const close = () => {
    // What still comes was recorded before.
    const now = options.gated();
    gated = () => now;
    const delivered = capture.stop();
    closeMicrophone(stream);
    return delivered;
  };
  if (!(await opened)) {
    void close();
    throw new CallError('connect');
  }
  options.signal.removeEventListener('abort', callOff);
  for (const track of stream.getTracks()) {
    const lost = () => stopped || options.onLost('microphone');
    track.addEventListener('ended', lost);
    // Pulled out while the line was being made.
    if (track.readyState === 'ended') lost();
  }
  return {
    level: () => (options.deaf() ? 0 : capture.level()),
    renew() {
      const before = current;
      const next = newLine(before);
      current = next;
      next.open().then(
        () => isCurrent(next) && options.onBack(),
        () => isCurrent(next) && options.onLost('line'),
      );
      return before.whole();
    },
    async stop(wanted = false) {
      stopped = true;
      await close();
      if (wanted || current.mayHoldWord) return current.whole(wanted);
      current.cancel();
      return '';
    },
  };
}
