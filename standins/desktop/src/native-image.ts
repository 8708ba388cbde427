/*
 * Holds a picture as its encoded PNG or JPEG bytes and answers Electron's image calls from them.
 * Sizes are read straight from the header; pixels are decoded only when a conversion or change
 * needs them, and then kept. Changes go from pixels through a new encoding into a new image, so
 * the original stays as it was. The `nativeImage` functions at the end turn paths, buffers,
 * bitmaps and data URLs into such images.
 */
import { readFileSync } from 'node:fs';
import type { Electron } from './face';
import { encodeJpeg } from './jpeg';
import { cropPixels, decodePng, encodePng, isPng, type Pixels, resizePixels } from './png';

/** A PNG or JPEG picture. Only PNG pictures can be cropped, scaled or converted. */
export class NativeImage {
  #bytes: Buffer;
  #pixels: Pixels | undefined;
  #template = false;

  constructor(bytes: Buffer = Buffer.alloc(0), pixels?: Pixels) {
    // Bytes in neither format make an empty image instead of an error.
    this.#bytes = isPng(bytes) || isJpeg(bytes) ? bytes : Buffer.alloc(0);
    this.#pixels = pixels;
  }

  static fromPixels = (pixels: Pixels) => new NativeImage(encodePng(pixels), pixels);

  #read(): Pixels {
    if (!isPng(this.#bytes)) throw new Error('Only PNG pictures can be changed here');
    this.#pixels ??= decodePng(this.#bytes);
    return this.#pixels;
  }

  isEmpty = () => this.#bytes.length === 0;
  isTemplateImage = () => this.#template;
  setTemplateImage = (template: boolean) => {
    this.#template = template;
  };
  get isMacTemplateImage() {
    return this.#template;
  }
  getAspectRatio = () => this.getSize().width / this.getSize().height;
  getScaleFactors = () => [1];
  addRepresentation = () => {};

  getSize(): Electron.Size {
    if (isPng(this.#bytes)) {
      // The 8-byte PNG signature and the length and type of the first chunk, 4 bytes each, put the
      // width at byte 16 and the height at 20.
      return { width: this.#bytes.readUInt32BE(16), height: this.#bytes.readUInt32BE(20) };
    }
    return isJpeg(this.#bytes) ? jpegSize(this.#bytes) : { width: 0, height: 0 };
  }

  toPNG(): Buffer {
    return this.isEmpty() ? Buffer.alloc(0) : isPng(this.#bytes) ? this.#bytes : encodePng(this.#read());
  }

  toJPEG(quality: number): Buffer {
    if (isJpeg(this.#bytes)) return this.#bytes;
    return this.isEmpty() ? Buffer.alloc(0) : encodeJpeg(this.#read(), quality);
  }

  toDataURL(): string {
    const type = isJpeg(this.#bytes) ? 'image/jpeg' : 'image/png';
    return `data:${type};base64,${this.#bytes.toString('base64')}`;
  }

  /** Returns the pixels as blue, green, red, alpha, like Electron on little-endian machines. */
  toBitmap(): Buffer {
    return Buffer.from(swapRedAndBlue(this.#read().data));
  }

  resize(options: Electron.ResizeOptions): Electron.NativeImage {
    const size = this.getSize();
    // A side that isn't given follows from the other: for 200 by 100, a width of 50 gives a height
    // of 25. An empty image can divide 0 by 0 here, but it is returned below before the result is
    // used.
    const width = options.width ?? Math.round(size.width * ((options.height ?? size.height) / size.height));
    const height = options.height ?? Math.round(size.height * (width / size.width));
    if (this.isEmpty() || (width === size.width && height === size.height)) return asElectron(this);
    return asElectron(NativeImage.fromPixels(resizePixels(this.#read(), width, height)));
  }

  crop(area: Electron.Rectangle): Electron.NativeImage {
    return asElectron(NativeImage.fromPixels(cropPixels(this.#read(), area)));
  }
}

const asElectron = (image: NativeImage) => image as unknown as Electron.NativeImage;

function isJpeg(bytes: Buffer): boolean {
  return bytes[0] === 0xff && bytes[1] === 0xd8;
}

function jpegSize(bytes: Buffer): Electron.Size {
  // Starts after the two-byte start marker and hops from segment to segment. A segment's length
  // counts its own two bytes but not its marker's two, hence the 2 added: length 16 at 2 leads to
  // 20.
  for (let at = 2; at + 9 < bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    const marker = bytes[at + 1] as number;
    const holdsSize = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (holdsSize) return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) };
  }
  return { width: 0, height: 0 };
}

/**
 * Swapping twice restores the order, so this serves both directions. It writes to a copy, leaving
 * the caller's data unchanged.
 */
function swapRedAndBlue(data: Uint8Array): Uint8Array {
  const swapped = Uint8Array.from(data);
  for (let at = 0; at < data.length; at += 4) {
    swapped[at] = data[at + 2] as number;
    swapped[at + 2] = data[at] as number;
  }
  return swapped;
}

function fromPath(path: string): Electron.NativeImage {
  try {
    return asElectron(new NativeImage(readFileSync(path)));
  } catch {
    // As in Electron, a missing file results in an empty image, not in an error.
    return asElectron(new NativeImage());
  }
}

export const nativeImage = {
  createEmpty: () => asElectron(new NativeImage()),
  createFromPath: fromPath,
  createFromBuffer: (bytes: Buffer, size?: Electron.CreateFromBufferOptions) => {
    // Raw pixels have no header, so they are accepted only with a nonzero width and height.
    if (!isPng(bytes) && !isJpeg(bytes) && size?.width && size.height) {
      return nativeImage.createFromBitmap(bytes, { width: size.width, height: size.height });
    }
    return asElectron(new NativeImage(Buffer.from(bytes)));
  },
  createFromBitmap: (bytes: Buffer, { width, height }: Electron.CreateFromBitmapOptions) =>
    asElectron(NativeImage.fromPixels({ width, height, data: swapRedAndBlue(bytes) })),
  createFromDataURL: (url: string) =>
    asElectron(new NativeImage(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64'))),
  createThumbnailFromPath: async (path: string, size: Electron.Size) => fromPath(path).resize(size),
};
