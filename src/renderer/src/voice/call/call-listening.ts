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
  /** Cancels the start of listening. */
  signal: AbortSignal;
  /** Returns whether the application is playing a sound. */
  gated: () => boolean;
  /** Returns how loud the application's sound is, from 0 to 1. */
  playLevel: () => number;
  /** Returns whether the person is speaking to another agent by push-to-talk. */
  deaf: () => boolean;
  /** Receives all that the microphone records, without gaps. The application's own sound is replaced by silence. */
  onSound: (chunk: Uint8Array) => void;
  /** Called when the microphone is disconnected. */
  onLost: () => void;
}

export interface CallListening {
  /** Returns the current loudness, from 0 to 1. */
  level: () => number;
  /** Closes the microphone. Resolves once `onSound` has received the whole recording. */
  stop: () => Promise<void>;
}

/** Opens the microphone, if possible with echo cancellation "all", which also removes what the page itself plays. */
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

/** Clients whose service is known to support streams, so that unmuting doesn't have to wait for this check. */
const streaming = new WeakSet<ApiClient>();

/** Opens the microphone for a call. If that fails, throws a `CallError` and leaves nothing open. */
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
    // The microphone was unplugged while it was being opened.
    if (track.readyState === 'ended') lost();
  }
  return {
    level: () => (options.deaf() ? 0 : capture.level()),
    stop() {
      // The last chunks were recorded before now, so a sound that the application plays from now on must not mute them.
      const now = options.gated();
      gated = () => now;
      const delivered = capture.stop();
      closeMicrophone(stream);
      return delivered;
    },
  };
}
