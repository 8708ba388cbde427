/*
 * Decodes each data URL and checks its WAV header, its loudness and its silent end.
 */
import { expect, test } from 'vitest';
import { VOICE_SOUND_URLS } from './sound-urls';

test('each sound of a call is a complete WAV file that is audible and ends in silence', () => {
  expect(Object.keys(VOICE_SOUND_URLS)[0]).toBe('join');
  for (const url of Object.values(VOICE_SOUND_URLS)) {
    const file = Buffer.from(url.replace('data:audio/wav;base64,', ''), 'base64');
    expect(file.readUInt32LE(24)).toBe(48_000);
    expect(file.readUInt32LE(40)).toBe(file.length - 44);
    // Copied because a Buffer can be a view into a larger one, whose `.buffer` would include
    // foreign bytes.
    const samples = new Int16Array(Uint8Array.from(file.subarray(44)).buffer);
    const loudest = (part: Int16Array) => Math.max(...part.map(Math.abs)) / 32_767;
    expect(loudest(samples)).toBeGreaterThan(0.05);
    expect(loudest(samples)).toBeLessThan(0.2);
    // The last 48 samples are one millisecond.
    expect(loudest(samples.slice(-48))).toBeLessThan(0.001);
  }
});
