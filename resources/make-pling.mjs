// `node resources/make-pling.mjs` generates the soft notification sound `bolm-pling.wav`.
import { writeFile } from 'node:fs/promises';

const RATE = 44_100;
const SECONDS = 0.9;
// Two notes a fifth apart, the second a moment later, each with a quiet overtone.
const notes = [
  { at: 0, hertz: 880, loud: 0.2 },
  { at: 0.09, hertz: 1318.5, loud: 0.16 },
];

const samples = new Int16Array(RATE * SECONDS);
for (let i = 0; i < samples.length; i++) {
  let value = 0;
  for (const { at, hertz, loud } of notes) {
    const time = i / RATE - at;
    if (time < 0) continue;
    const swell = Math.min(1, time / 0.006) * Math.exp(-time * 7);
    const wave = Math.sin(2 * Math.PI * hertz * time) + 0.12 * Math.sin(6 * Math.PI * hertz * time);
    value += loud * swell * wave;
  }
  // Fades out, because an abrupt end would click.
  const end = Math.min(1, (samples.length - i) / (RATE * 0.1));
  samples[i] = Math.round(value * end * 32_767);
}

const header = Buffer.alloc(44);
header.write('RIFF', 0);
header.writeUInt32LE(36 + samples.byteLength, 4);
header.write('WAVEfmt ', 8);
header.writeUInt32LE(16, 16);
header.writeUInt16LE(1, 20);
header.writeUInt16LE(1, 22);
header.writeUInt32LE(RATE, 24);
header.writeUInt32LE(RATE * 2, 28);
header.writeUInt16LE(2, 32);
header.writeUInt16LE(16, 34);
header.write('data', 36);
header.writeUInt32LE(samples.byteLength, 40);
await writeFile(
  new URL('bolm-pling.wav', import.meta.url),
  Buffer.concat([header, Buffer.from(samples.buffer)]),
);
