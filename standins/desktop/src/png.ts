/*
 * Converts between PNG files and plain pixels, and crops and scales those pixels. The functions
 * share one layout: rows from top to bottom without gaps, with pixel (x, y) starting at byte (y *
 * width + x) * 4. Decoding brings each supported colour form into that layout, so cropping,
 * scaling and encoding don't have to tell them apart. Results go into new arrays, and the input
 * stays as it was.
 */
import { crc32, deflateSync, inflateSync } from 'node:zlib';

/** A picture with four bytes for each pixel: red, green, blue, alpha. */
export interface Pixels {
  width: number;
  height: number;
  data: Uint8Array;
}

const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
/**
 * Input shorter than eight bytes gives a shorter slice, which isn't equal, so the answer is false.
 */
export const isPng = (bytes: Buffer) => bytes.subarray(0, 8).equals(signature);

export function encodePng({ width, height, data }: Pixels): Buffer {
  // Each row has one extra byte in front for its filter. `alloc` leaves it at 0, which means
  // unfiltered, so a row of 2 pixels takes 9 bytes.
  const rows = Buffer.alloc((width * 4 + 1) * height);
  for (let y = 0; y < height; y += 1) {
    rows.set(data.subarray(y * width * 4, (y + 1) * width * 4), y * (width * 4 + 1) + 1);
  }
  // The length counts the body alone, while the checksum covers type and body. Both are written
  // into one small buffer, whose halves then go before and after the chunk.
  const chunk = (type: string, body: Buffer) => {
    const typed = Buffer.concat([Buffer.from(type, 'latin1'), body]);
    const frame = Buffer.alloc(8);
    frame.writeUInt32BE(body.length, 0);
    frame.writeUInt32BE(crc32(typed), 4);
    return Buffer.concat([frame.subarray(0, 4), typed, frame.subarray(4)]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits per channel, colour type 6 (red, green, blue, alpha), the standard compression and
  // filter methods, and no interlacing.
  header.set([8, 6, 0, 0, 0], 8);
  return Buffer.concat([
    signature,
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** Reads PNG files with 8 bits per channel and no interlacing. Icons and screenshots use nothing else. */
export function decodePng(bytes: Buffer): Pixels {
  const parts: Buffer[] = [];
  let palette = Buffer.alloc(0);
  let clear = Buffer.alloc(0);
  for (let at = 8; at + 8 <= bytes.length; ) {
    const length = bytes.readUInt32BE(at);
    const type = bytes.toString('latin1', at + 4, at + 8);
    const body = bytes.subarray(at + 8, at + 8 + length);
    // The compressed data may be spread over several IDAT chunks. They form a single stream, so
    // they are joined before inflating.
    if (type === 'IDAT') parts.push(body);
    if (type === 'PLTE') palette = Buffer.from(body);
    if (type === 'tRNS') clear = Buffer.from(body);
    // Besides the body, a chunk has 4 bytes each for length, type and checksum.
    at += length + 12;
  }
  // IHDR has to be the first chunk, so its fields have fixed places: 8 bytes of signature and 8 of
  // length and type put the width at 16.
  const [width, height] = [bytes.readUInt32BE(16), bytes.readUInt32BE(20)];
  const [depth, kind, interlaced] = [bytes[24], bytes[25] as number, bytes[28]];
  const channels = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 }[kind];
  if (depth !== 8 || interlaced || !channels) throw new Error('This PNG form is not supported');

  const raw = inflateSync(Buffer.concat(parts));
  const stride = width * channels;
  const lines = new Uint8Array(stride * height);
  for (let y = 0; y < height; y += 1) {
    const filter = raw[y * (stride + 1)];
    for (let x = 0; x < stride; x += 1) {
      const at = y * stride + x;
      // Filters work on bytes of the same channel, so the left neighbour is `channels` bytes back.
      // Neighbours outside the picture count as 0.
      const left = x >= channels ? (lines[at - channels] as number) : 0;
      const up = y > 0 ? (lines[at - stride] as number) : 0;
      const corner = y > 0 && x >= channels ? (lines[at - stride - channels] as number) : 0;
      const guess = [0, left, up, (left + up) >> 1, paeth(left, up, corner)][filter ?? 0] ?? 0;
      // The byte array keeps the sum modulo 256, as the format requires: 250 + 10 is stored as 4.
      // The neighbours must already be decoded, so rows and bytes run in ascending order.
      lines[at] = (raw[y * (stride + 1) + 1 + x] as number) + guess;
    }
  }

  const data = new Uint8Array(width * height * 4);
  for (let pixel = 0; pixel < width * height; pixel += 1) {
    // The defaults fill in missing channels. Grey without alpha gets 255 as `second`, and RGB gets
    // 255 as `fourth`, so both become opaque.
    const [first = 0, second = 255, third = 0, fourth = 255] = lines.subarray(
      pixel * channels,
      (pixel + 1) * channels,
    );
    // For palette pictures `first` is an index. The transparency table may be shorter than the
    // palette, and colours beyond its end are opaque.
    const color =
      kind === 3
        ? [...palette.subarray(first * 3, first * 3 + 3), clear[first] ?? 255]
        : channels <= 2
          ? [first, first, first, second]
          : [first, second, third, fourth];
    data.set(color, pixel * 4);
  }
  return { width, height, data };
}

/**
 * Picks the neighbour closest to left + up - corner, with ties going to left, then up. For 10, 20
 * and 12 the guess is 18, the distances are 8, 2 and 6, and the result is 20.
 */
function paeth(left: number, up: number, corner: number): number {
  const guess = left + up - corner;
  const [a, b, c] = [Math.abs(guess - left), Math.abs(guess - up), Math.abs(guess - corner)];
  return a <= b && a <= c ? left : b <= c ? up : corner;
}

export function cropPixels(
  from: Pixels,
  area: { x: number; y: number; width: number; height: number },
): Pixels {
  // An area that reaches past the right or bottom edge is shortened: 20 columns from x = 90 of a
  // picture 100 wide become 10.
  const x = Math.max(0, Math.min(from.width, area.x));
  const y = Math.max(0, Math.min(from.height, area.y));
  const width = Math.min(area.width, from.width - x);
  const height = Math.min(area.height, from.height - y);
  const data = new Uint8Array(width * height * 4);
  for (let row = 0; row < height; row += 1) {
    const start = ((y + row) * from.width + x) * 4;
    data.set(from.data.subarray(start, start + width * 4), row * width * 4);
  }
  return { width, height, data };
}

/** Scales a picture. Each new pixel is the average of the old ones that it covers. */
export function resizePixels(from: Pixels, width: number, height: number): Pixels {
  const data = new Uint8Array(width * height * 4);
  for (let y = 0; y < height; y += 1) {
    const top = Math.floor((y * from.height) / height);
    // Covers at least one row, so enlarging repeats rows and `count` is never 0. From 60 rows to
    // 31, new row 0 takes old row 0, and new row 1 averages rows 1 and 2.
    const bottom = Math.max(top + 1, Math.floor(((y + 1) * from.height) / height));
    for (let x = 0; x < width; x += 1) {
      const left = Math.floor((x * from.width) / width);
      const right = Math.max(left + 1, Math.floor(((x + 1) * from.width) / width));
      const count = (bottom - top) * (right - left);
      const sum = [0, 0, 0, 0] as [number, number, number, number];
      for (let row = top; row < bottom; row += 1) {
        for (let column = left; column < right; column += 1) {
          const at = (row * from.width + column) * 4;
          for (const channel of [0, 1, 2, 3] as const) sum[channel] += from.data[at + channel] as number;
        }
      }
      data.set(
        sum.map((total) => Math.round(total / count)),
        (y * width + x) * 4,
      );
    }
  }
  return { width, height, data };
}
