/** Half a second of a soft tone, in place of a voice. */
export function tone(hertz: number): Uint8Array {
  const rate = 16_000;
  const samples = rate / 2;
  // 44 bytes of header and 8,000 samples of two bytes each, so 16,044 bytes.
  const file = Buffer.alloc(44 + samples * 2);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + samples * 2, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * 2, 28);
  file.writeUInt16LE(2, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(samples * 2, 40);
  for (let n = 0; n < samples; n += 1) {
    // Rises from 0 to 1 and falls again, so the tone starts and ends without a click. The peak of
    // 9000 stays well within 16 bits, beyond which `writeInt16LE` would throw.
    const swell = Math.sin((Math.PI * n) / samples);
    file.writeInt16LE(Math.round(9000 * swell * Math.sin((2 * Math.PI * hertz * n) / rate)), 44 + n * 2);
  }
  return file;
}
