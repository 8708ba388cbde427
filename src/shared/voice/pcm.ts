/** Samples per second. The service expects speech as 16-bit little-endian PCM with one channel. */
export const LIVE_RATE = 16_000;

export function floatToPcm16(samples: Float32Array): Int16Array<ArrayBuffer> {
  const result = new Int16Array(samples.length);
  for (let i = 0; i < samples.length; i += 1) {
    // Louder samples are clamped first, because an Int16Array would wrap them around to the other
    // sign.
    const sample = Math.max(-1, Math.min(1, samples[i]!));
    // The 16-bit range is uneven: -1 becomes -32768, but 1 becomes 32767.
    result[i] = Math.round(sample * (sample < 0 ? 32_768 : 32_767));
  }
  return result;
}

const HEAD_BYTES = 44;

/** Returns a WAV file with the recorded chunks. */
export function pcmToWav(chunks: readonly Uint8Array[], rate = LIVE_RATE): Uint8Array<ArrayBuffer> {
  const size = chunks.reduce((sum, { byteLength }) => sum + byteLength, 0);
  const file = new Uint8Array(HEAD_BYTES + size);
  const head = new DataView(file.buffer);
  const write = (at: number, text: string) => file.set(new TextEncoder().encode(text), at);
  write(0, 'RIFF');
  // This size leaves out the first 8 bytes of the file, so 36 of the 44 header bytes count.
  head.setUint32(4, 36 + size, true);
  write(8, 'WAVEfmt ');
  head.setUint32(16, 16, true);
  // PCM, one channel.
  head.setUint16(20, 1, true);
  head.setUint16(22, 1, true);
  head.setUint32(24, rate, true);
  // Bytes per second, at two bytes a sample: a rate of 16000 gives 32000.
  head.setUint32(28, rate * 2, true);
  head.setUint16(32, 2, true);
  head.setUint16(34, 16, true);
  write(36, 'data');
  head.setUint32(40, size, true);
  let at = HEAD_BYTES;
  for (const chunk of chunks) {
    file.set(chunk, at);
    at += chunk.byteLength;
  }
  return file;
}
