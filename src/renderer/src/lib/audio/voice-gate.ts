import { pcmLevel } from './pcm-capture';

/** As loud as somebody who speaks to this computer. */
export const SPEECH_LEVEL = 0.38;
/** So many loud readings are speech, not a knock on the table. */
const SPEECH_HITS = 3;
/** A chunk is as long as two readings. */
const SPEECH_CHUNKS = 2;

/** In seconds. */
const TUNING = {
  /** A pause this long ends a stretch … */
  pause: 1.8,
  /** … that has lasted at least this long. */
  minLength: 3,
  /** From here on … */
  softLength: 25,
  /** … a short pause is enough. */
  shortPause: 0.5,
  maxLength: 55,
};

/** Finds the pauses at which what is being said can be cut. One gate belongs to one stretch of speech. */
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

export function isClear({ buffer, byteOffset, byteLength }: Uint8Array): boolean {
  const samples = new Int16Array(buffer, byteOffset, byteLength >> 1);
  return pcmLevel(Float32Array.from(samples, (one) => one / 32_768)) > SPEECH_LEVEL;
}

/** Whether speech was recorded, also while a busy page read no level. */
export const holdsSpeech = (chunks: readonly Uint8Array[]): boolean =>
  chunks.filter(isClear).length >= SPEECH_CHUNKS;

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
