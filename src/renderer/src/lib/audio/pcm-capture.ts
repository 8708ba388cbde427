import { floatToPcm16, LIVE_RATE } from '@shared/voice/pcm';
import workletUrl from './pcm-worklet?worker&url';

export interface PcmCapture {
  /** Returns the loudness of the latest chunk, from 0 to 1. */
  level: () => number;
  /** Stops recording. Resolves once `onChunk` has received everything, which takes longer while the page is busy. */
  stop: () => Promise<void>;
}

/** How long `stop` waits for the last chunk. */
const LAST_CHUNK_MS = 1000;

/** Records a microphone in chunks of 128 ms, in the format that the service expects. Leaves the microphone open. */
export async function startPcmCapture(
  stream: MediaStream,
  onChunk: (chunk: Uint8Array) => void,
): Promise<PcmCapture> {
  const context = new AudioContext({ sampleRate: LIVE_RATE });
  const close = () => void context.close().catch(() => {});
  try {
    await context.audioWorklet.addModule(workletUrl);
  } catch (failure) {
    close();
    throw failure;
  }
  const source = context.createMediaStreamSource(stream);
  const tap = new AudioWorkletNode(context, 'pcm-capture');
  let level = 0;
  let delivered = () => {};
  tap.port.onmessage = ({ data: samples }: MessageEvent<Float32Array | null>) => {
    if (!samples) return delivered();
    level = pcmLevel(samples);
    onChunk(new Uint8Array(floatToPcm16(samples).buffer));
  };
  // The browser only processes nodes that are connected to the output. This one is silent.
  source.connect(tap).connect(context.destination);
  return {
    level: () => level,
    async stop() {
      await new Promise<void>((settle) => {
        delivered = settle;
        setTimeout(settle, LAST_CHUNK_MS);
        tap.port.postMessage('end');
      });
      tap.port.onmessage = null;
      source.disconnect();
      tap.disconnect();
      close();
    },
  };
}

const QUIETEST_DB = -50;
const LOUDEST_DB = -5;

/** Returns the perceived loudness: 0 for a quiet room, 1 for a voice directly at the microphone. */
export function pcmLevel(samples: Float32Array): number {
  if (samples.length === 0) return 0;
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  const db = 20 * Math.log10(Math.max(Math.sqrt(sum / samples.length), 1e-7));
  return Math.max(0, Math.min(1, (db - QUIETEST_DB) / (LOUDEST_DB - QUIETEST_DB)));
}
