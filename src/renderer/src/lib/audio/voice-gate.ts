import { pcmLevel } from './pcm-capture';

/** The loudness, from 0 to 1, above which a sound counts as speech into the microphone. */
export const SPEECH_LEVEL = 0.38;
/** How many loud level readings count as speech. A knock on the table causes fewer. */
const SPEECH_HITS = 3;
/** How many loud chunks count as speech. A chunk is as long as two level readings. */
const SPEECH_CHUNKS = 2;

/** When to cut a recording into parts, in seconds. */
const TUNING = {
  /** A pause of this many seconds ends a part of the recording. */
  pause: 1.8,
  /** The shortest part that a pause can end. */
  minLength: 3,
  /** From this length of a part on, `shortPause` is enough. */
  softLength: 25,
  shortPause: 0.5,
  /** A part of this many seconds ends even without a pause. */
  maxLength: 55,
};

/** The state for finding a pause at which a recording can be cut. Each part of the recording gets a new gate. */
interface VoiceGate {
  startedAt: number;
  lastLoud: number;
  hits: number;
  heard: boolean;
}

export const newVoiceGate = (now: number): VoiceGate => ({
  startedAt: now,
  lastLoud: now,
  hits: 0,
  heard: false,
});

export function isSpeechLevel({ buffer, byteOffset, byteLength }: Uint8Array): boolean {
  const samples = new Int16Array(buffer, byteOffset, byteLength >> 1);
  return pcmLevel(Float32Array.from(samples, (one) => one / 32_768)) > SPEECH_LEVEL;
}

/** Returns whether a recording contains speech. Also works if the page was too busy to read the level. */
export const holdsSpeech = (chunks: readonly Uint8Array[]): boolean =>
  chunks.filter(isSpeechLevel).length >= SPEECH_CHUNKS;

export function voiceGateStep(gate: VoiceGate, level: number, now: number): 'cut' | 'continue' {
  if (level > SPEECH_LEVEL) {
    gate.hits += 1;
    gate.lastLoud = now;
    gate.heard ||= gate.hits >= SPEECH_HITS;
  }
  const length = (now - gate.startedAt) / 1000;
  const quiet = (now - gate.lastLoud) / 1000;
  const isPause =
    (quiet >= TUNING.pause && length >= TUNING.minLength) ||
    (quiet >= TUNING.shortPause && length >= TUNING.softLength);
  return length >= TUNING.maxLength || (gate.heard && isPause) ? 'cut' : 'continue';
}
