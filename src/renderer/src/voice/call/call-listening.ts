import type { ApiClient } from '@/lib/api/api-client';
import { closeMicrophone, isRefused } from '@/lib/audio/microphone';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { getApi } from '@/store/state';
import { mayUseMicrophone } from '../dictation-block';
import { createEchoGate } from './echo-gate';

export class CallError extends Error {
  constructor(readonly code: 'unavailable' | 'not-allowed' | 'audio-capture') {
    super(code);
  }
}

export interface ListeningOptions {
  /** Calls it off before it has begun. */
  signal: AbortSignal;
  /** Whether the application makes a sound now, and how loud it is. */
  gated: () => boolean;
  playLevel: () => number;
  /** The person speaks to somebody else now. */
  deaf: () => boolean;
  /** All that the microphone hears, without a pause; of the application itself, silence. */
  onSound: (chunk: Uint8Array) => void;
  /** The microphone has gone. */
  onLost: () => void;
}

export interface CallListening {
  /** From 0 to 1. */
  level: () => number;
  /** Closes the microphone. Settles when all that it has heard has been told. */
  stop: () => Promise<void>;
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

/** Services that are known to take streams: who unmutes is heard at once. */
const streaming = new WeakSet<ApiClient>();

/** Opens the microphone for a call. Fails with a `CallError`, and nothing stays open then. */
export async function startCallListening(options: ListeningOptions): Promise<CallListening> {
  const { signal } = options;
  const api = getApi();
  if (!api || !(streaming.has(api) || (await api.transcribeStream()))) throw new CallError('unavailable');
  streaming.add(api);
  if (!(await mayUseMicrophone())) throw new CallError('not-allowed');
  signal.throwIfAborted();
  const stream = await openCallMicrophone().catch((failure) => {
    throw new CallError(isRefused(failure) ? 'not-allowed' : 'audio-capture');
  });
  const callOff = () => closeMicrophone(stream);
  signal.addEventListener('abort', callOff);
  if (signal.aborted) callOff();
  const gate = createEchoGate();
  let { gated } = options;
  const capture = await startPcmCapture(stream, (chunk) =>
    options.onSound(
      options.deaf() ? new Uint8Array(chunk.byteLength) : gate(chunk, gated(), options.playLevel()),
    ),
  ).catch(() => {
    callOff();
    throw new CallError('audio-capture');
  });
  signal.removeEventListener('abort', callOff);
  for (const track of stream.getTracks()) {
    const lost = () => signal.aborted || options.onLost();
    track.addEventListener('ended', lost);
    // Pulled out while it was being opened.
    if (track.readyState === 'ended') lost();
  }
  return {
    level: () => (options.deaf() ? 0 : capture.level()),
    stop() {
      // What still comes was recorded before.
      const now = options.gated();
      gated = () => now;
      const delivered = capture.stop();
      closeMicrophone(stream);
      return delivered;
    },
  };
}
