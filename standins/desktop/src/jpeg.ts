/*
 * Cuts the pixels into blocks of 8 by 8 and writes the three colour channels of each block in
 * turn. A block is converted to colour values, transformed to frequencies, divided by the
 * quantisation steps and packed as Huffman codes. All channels share the same tables, but each
 * remembers its own previous mean. The header must carry exactly the steps and codes used for the
 * body, or decoders would read it wrongly.
 */
import type { Pixels } from './png';

/** Writes baseline JPEG files at full colour resolution, with the example tables of the JPEG standard. */

// biome-ignore format: the zigzag order in which a block's coefficients are written
const zigzag = [0,1,8,16,9,2,3,10,17,24,32,25,18,11,4,5,12,19,26,33,40,48,41,34,27,20,13,6,7,14,21,28,35,42,49,56,57,50,43,36,29,22,15,23,30,37,44,51,58,59,52,45,38,31,39,46,53,60,61,54,47,55,62,63];
// biome-ignore format: the quantisation table, 8 by 8
const coarseness = [16,11,10,16,24,40,51,61,12,12,14,19,26,58,60,55,14,13,16,24,40,57,69,56,14,17,22,29,51,87,80,62,18,22,37,56,68,109,103,77,24,35,55,64,81,104,113,92,49,64,78,87,103,121,120,101,72,92,95,98,112,100,103,99];
/** A Huffman table: the number of codes of each length from 1 to 16 bits, and the codes' values in that order. */
const meanCodes = { counts: [0, 1, 5, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0], values: range(12) };
const detailCodes = {
  counts: [0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125],
  values: Buffer.from(
    '01020300041105122131410613516107227114328191a1082342b1c11552d1f02433627282090a161718191a25262728292a3435363738393a434445464748494a535455565758595a636465666768696a737475767778797a838485868788898a92939495969798999aa2a3a4a5a6a7a8a9aab2b3b4b5b6b7b8b9bac2c3c4c5c6c7c8c9cad2d3d4d5d6d7d8d9dae1e2e3e4e5e6e7e8e9eaf1f2f3f4f5f6f7f8f9fa',
    'hex',
  ),
};
type Codes = { counts: number[]; values: ArrayLike<number> };

function range(count: number): number[] {
  return Array.from({ length: count }, (_, index) => index);
}

/**
 * Assigns consecutive codes within a length and doubles the next code when the length grows. For
 * meanCodes, value 0 gets 00, the values 1 to 5 get 010 to 110, and value 6 gets 1110. The table
 * is indexed by value.
 */
function codeTable({ counts, values }: Codes): [code: number, length: number][] {
  const table: [number, number][] = [];
  let code = 0;
  let at = 0;
  for (const [index, count] of counts.entries()) {
    for (let left = count; left > 0; left -= 1) table[values[at++] as number] = [code++, index + 1];
    code <<= 1;
  }
  return table;
}
const meanTable = codeTable(meanCodes);
const detailTable = codeTable(detailCodes);

/** The factors of the cosine transform, as `cosines[frequency * 8 + place]`. */
const cosines = Float64Array.from({ length: 64 }, (_, index) => {
  const [frequency, place] = [index >> 3, index & 7];
  // These factors keep the transform's scale uniform: a flat block of 10 becomes a mean of 80,
  // with zeros elsewhere.
  return Math.cos(((2 * place + 1) * frequency * Math.PI) / 16) * (frequency ? 0.5 : Math.SQRT1_2 / 2);
});

class Bits {
  #bytes: number[] = [];
  #held = 0;
  #count = 0;

  put(value: number, length: number): void {
    // Writes the highest bit first. A length of 0 writes nothing, which a zero change of the mean
    // relies on.
    for (let bit = length - 1; bit >= 0; bit -= 1) {
      this.#held = (this.#held << 1) | ((value >> bit) & 1);
      this.#count += 1;
      if (this.#count < 8) continue;
      this.#bytes.push(this.#held);
      // A byte 0xff would start a marker if no 0 followed.
      if (this.#held === 255) this.#bytes.push(0);
      this.#held = 0;
      this.#count = 0;
    }
  }
  end(): Buffer {
    // Fills the last byte with ones. With 3 bits held, it adds 5, and 127 has enough ones for the
    // maximum of 7.
    if (this.#count > 0) this.put(127, 8 - this.#count);
    return Buffer.from(this.#bytes);
  }
}

export function encodeJpeg({ width, height, data }: Pixels, quality: number): Buffer {
  const bounded = Math.min(100, Math.max(1, quality));
  // Quality 50 keeps the table as it is. Quality 80 gives a scale of 40, which turns a step of 16
  // into 6.
  const scale = bounded < 50 ? 5000 / bounded : 200 - bounded * 2;
  // A step must fit into one byte of the header and must not be 0, because coefficients are
  // divided by it.
  const steps = coarseness.map((step) => Math.min(255, Math.max(1, Math.floor((step * scale + 50) / 100))));
  const bits = new Bits();
  const means = [0, 0, 0];
  const block = new Float64Array(64);
  const half = new Float64Array(64);
  const numbers = new Int32Array(64);

  // Negative values are stored so that their first bit is 0: with length 2, -3 becomes 00 and -2
  // becomes 01, while 2 and 3 stay 10 and 11.
  const putNumber = (value: number, length: number) =>
    bits.put(value < 0 ? value + (1 << length) - 1 : value, length);
  // The number of bits in the magnitude: 0 for 0, and 3 for 5 or -5.
  const lengthOf = (value: number) => 32 - Math.clz32(Math.abs(value));

  const writeBlock = (channel: number) => {
    transform(block, half);
    for (let at = 0; at < 64; at += 1) {
      const from = zigzag[at] as number;
      numbers[at] = Math.round((block[from] as number) / (steps[from] as number));
    }
    // Only the difference from the same channel's previous block is written. Decoders add these
    // up, so the blocks must be written in order.
    const change = (numbers[0] as number) - (means[channel] as number);
    means[channel] = numbers[0] as number;
    bits.put(...(meanTable[lengthOf(change)] as [number, number]));
    putNumber(change, lengthOf(change));
    let zeros = 0;
    for (let at = 1; at < 64; at += 1) {
      const value = numbers[at] as number;
      if (value === 0) {
        zeros += 1;
        continue;
      }
      // A code can count at most 15 zeros before a value, so this one stands for 16 zeros. A run
      // of 20 takes it once and leaves 4.
      for (; zeros > 15; zeros -= 16) bits.put(...(detailTable[0xf0] as [number, number]));
      // Combines the run and the value's length: two zeros before a 3 give 0x22.
      bits.put(...(detailTable[(zeros << 4) | lengthOf(value)] as [number, number]));
      putNumber(value, lengthOf(value));
      zeros = 0;
    }
    // Ends the block early when only zeros remain. A block whose last coefficient isn't zero needs
    // no such code.
    if (zeros > 0) bits.put(...(detailTable[0] as [number, number]));
  };

  for (let top = 0; top < height; top += 8) {
    for (let left = 0; left < width; left += 8) {
      for (const channel of [0, 1, 2]) {
        for (let at = 0; at < 64; at += 1) {
          // Blocks that reach past the edge repeat the last column or row. With a width of 10, the
          // second block reads the columns 8, 9, 9 and so on.
          const x = Math.min(width - 1, left + (at & 7));
          const y = Math.min(height - 1, top + (at >> 3));
          block[at] = part(data, (y * width + x) * 4, channel);
        }
        writeBlock(channel);
      }
    }
  }
  const body = bits.end();
  return Buffer.concat([header(width, height, steps), body, Buffer.from([0xff, 0xd9])]);
}

/** Returns a pixel's Y, Cb or Cr value, centred on zero. As in Electron, transparent pixels become black. */
function part(data: Uint8Array, at: number, channel: number): number {
  const alpha = (data[at + 3] as number) / 255;
  const red = (data[at] as number) * alpha;
  const green = (data[at + 1] as number) * alpha;
  const blue = (data[at + 2] as number) * alpha;
  // Moves brightness from 0 to 255 down to -128 to 127. The two colour differences are centred
  // already.
  if (channel === 0) return 0.299 * red + 0.587 * green + 0.114 * blue - 128;
  return channel === 1
    ? -0.168736 * red - 0.331264 * green + 0.5 * blue
    : 0.5 * red - 0.418688 * green - 0.081312 * blue;
}

/**
 * Transforms the rows, then the columns. `half` holds the result in between, and the final result
 * replaces the contents of `block`.
 */
function transform(block: Float64Array, half: Float64Array): void {
  for (const [from, to] of [
    [block, half],
    [half, block],
  ] as const) {
    for (let row = 0; row < 8; row += 1) {
      for (let frequency = 0; frequency < 8; frequency += 1) {
        let sum = 0;
        for (let at = 0; at < 8; at += 1) {
          sum += (from[row * 8 + at] as number) * (cosines[frequency * 8 + at] as number);
        }
        // The result is transposed, so that the second pass transforms the columns.
        to[frequency * 8 + row] = sum;
      }
    }
  }
}

function header(width: number, height: number, steps: number[]): Buffer {
  // The length counts its own two bytes but not the marker, so a body of 3 bytes is announced as
  // 5.
  const segment = (marker: number, ...body: number[]) => [
    0xff,
    marker,
    (body.length + 2) >> 8,
    (body.length + 2) & 255,
    ...body,
  ];
  const codes = (name: number, { counts, values }: Codes) =>
    segment(0xc4, name, ...counts, ...Array.from(values));
  return Buffer.from([
    0xff,
    0xd8,
    ...segment(0xe0, 0x4a, 0x46, 0x49, 0x46, 0, 1, 1, 0, 0, 1, 0, 1, 0, 0),
    ...segment(0xdb, 0, ...zigzag.map((at) => steps[at] as number)),
    ...segment(
      0xc0,
      8,
      height >> 8,
      height & 255,
      width >> 8,
      width & 255,
      3,
      1,
      0x11,
      0,
      2,
      0x11,
      0,
      3,
      0x11,
      0,
    ),
    ...codes(0x00, meanCodes),
    ...codes(0x10, detailCodes),
    ...segment(0xda, 3, 1, 0, 2, 0, 3, 0, 0, 63, 0),
  ]);
}
