/*
 * Turns the tones of each call sound into a WAV file inside a data URL. This happens once, when
 * the module loads: `render` mixes the tones into samples, and `soundUrl` encodes them.
 */
import { floatToPcm16, pcmToWav } from '@shared/voice/pcm';
import { CALL_SOUNDS, FAINT, LOUDNESS, RISE, type Tone } from 'bolm-ui/voice/call-sounds';

const RATE = 48_000;

/** Calculates the samples of a sound as the kit plays it. */
function render(tones: readonly Tone[]): Float32Array {
  const seconds = Math.max(...tones.map(({ at, length }) => at + length));
  const samples = new Float32Array(Math.ceil(seconds * RATE));
  const loudness = LOUDNESS.sound;
  for (const { hertz, at, length } of tones) {
    const start = Math.round(at * RATE);
    for (let i = 0; i < length * RATE; i += 1) {
      const time = i / RATE;
      // The exponent runs from 0 at RISE to 1 at `length`, so the gain falls from `loudness` to
      // FAINT.
      const fading = loudness * (FAINT / loudness) ** ((time - RISE) / (length - RISE));
      const gain = time < RISE ? (loudness * time) / RISE : fading;
      // Added rather than assigned, so that tones that overlap are mixed.
      samples[start + i]! += gain * Math.sin(2 * Math.PI * hertz * time);
    }
  }
  return samples;
}

function soundUrl(tones: readonly Tone[]): string {
  const file = pcmToWav([new Uint8Array(floatToPcm16(render(tones)).buffer)], RATE);
  return `data:audio/wav;base64,${btoa(Array.from(file, (byte) => String.fromCharCode(byte)).join(''))}`;
}

/**
 * `open` is published as `join`, and stays the first entry.
 */
const { open, ...others } = CALL_SOUNDS;

/** The sounds of a call as data URLs, for players that need a URL. */
export const VOICE_SOUND_URLS: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries({ join: open, ...others }).map(([name, tones]) => [name, soundUrl(tones)]),
);
