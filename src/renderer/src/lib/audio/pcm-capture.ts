import { floatToPcm16, LIVE_RATE } from '@shared/voice/pcm';

const CHUNK_SAMPLES = 2048;

export interface PcmCapture {
  /** Of the latest chunk, from 0 to 1. */
  level: () => number;
  stop: () => void;
}

/**
 * Turns a microphone into chunks of 128 ms as the service takes them. The microphone itself stays open. A worklet
 * would need a script of its own on every page, for nothing that can be heard.
 */
export function startPcmCapture(
  stream: MediaStream,
  onChunk: (chunk: Uint8Array) => void,
  levelOf: (samples: Float32Array) => number = pcmLevel,
): PcmCapture {
  const context = new AudioContext({ sampleRate: LIVE_RATE });
  const source = context.createMediaStreamSource(stream);
  const tap = context.createScriptProcessor(CHUNK_SAMPLES, 1, 1);
  // Only what leads to the output is processed, and nobody should hear themselves.
  const silence = context.createGain();
  silence.gain.value = 0;
  let level = 0;
  tap.onaudioprocess = ({ inputBuffer }) => {
    const samples = inputBuffer.getChannelData(0);
    level = levelOf(samples);
    onChunk(new Uint8Array(floatToPcm16(samples).buffer));
  };
  source.connect(tap).connect(silence).connect(context.destination);
  return {
    level: () => level,
    stop() {
      tap.onaudioprocess = null;
      for (const node of [source, tap, silence]) node.disconnect();
      void context.close().catch(() => {});
    },
  };
}

const QUIETEST_DB = -50;
const LOUDEST_DB = -5;

/** How loud it sounds: 0 for a quiet room, 1 for a voice right at the microphone. */
export function pcmLevel(samples: Float32Array): number {
  if (samples.length === 0) return 0;
  let sum = 0;
  for (const sample of samples) sum += sample * sample;
  const db = 20 * Math.log10(Math.max(Math.sqrt(sum / samples.length), 1e-7));
  return Math.max(0, Math.min(1, (db - QUIETEST_DB) / (LOUDEST_DB - QUIETEST_DB)));
}
