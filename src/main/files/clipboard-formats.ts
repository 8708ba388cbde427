/** Parses the formats in which file managers put copied files on the clipboard. */
import { fileURLToPath } from 'node:url';

/**
 * Counts paths, not files read: a folder or a missing file among the first ten uses up a place.
 */
export const PASTE_MAX_FILES = 10;
export const PASTE_MAX_BYTES = 20 * 1024 * 1024;

export function pathsFromUriList(list: string, windows = process.platform === 'win32'): string[] {
  return list.split(/\r\n|\n|\r/).flatMap((line) => {
    const address = line.trim();
    if (!/^file:/i.test(address)) return [];
    try {
      const path = fileURLToPath(address, { windows });
      return [path];
    } catch {
      // An address with another host or an encoded separator is no file on this computer.
      return [];
    }
  });
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

/**
 * Anything that can't be decoded stays as written. For `&#x2013;` the name is `#x2013`, so the
 * digits after `#x` are read as hexadecimal and give an en dash.
 */
function decodeEntity(written: string, name: string): string {
  // The own-property check matters because a name such as `constructor` also fits the caller's
  // pattern and would find an inherited value.
  if (!name.startsWith('#')) return Object.hasOwn(ENTITIES, name) ? ENTITIES[name]! : written;
  const code = /^#x/i.test(name) ? Number.parseInt(name.slice(2), 16) : Number(name.slice(1));
  const surrogate = code >= 0xd800 && code <= 0xdfff;
  // `String.fromCodePoint` throws above 0x10ffff, and a lone surrogate is no character.
  return code > 0 && code <= 0x10ffff && !surrogate ? String.fromCodePoint(code) : written;
}

/**
 * Entities are decoded in a single pass, so `&amp;lt;` becomes `&lt;` and not `<`. Relative paths
 * are dropped.
 */
export function pathsFromFilenamesPlist(xml: string): string[] {
  return [...xml.matchAll(/<string>([^<]*)<\/string>/g)]
    .map((match) => match[1]!.replace(/&(#[xX][0-9a-fA-F]+|#\d+|[a-z]+);/g, decodeEntity))
    .filter((path) => path.startsWith('/'));
}

export function pathFromFileNameW(bytes: Uint8Array): string | null {
  let end = 0;
  // Moves in steps of two bytes and stops at the first pair of zeros, since one zero byte is
  // normal in UTF-16: `C` is 43 00. An odd last byte is left out.
  while (end + 1 < bytes.length && (bytes[end] || bytes[end + 1])) end += 2;
  return new TextDecoder('utf-16le').decode(bytes.subarray(0, end)).trim() || null;
}

export const uniquePaths = (paths: readonly string[]): string[] => [...new Set(paths)];

const OFFICE = 'application/vnd.openxmlformats-officedocument';
const TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  heic: 'image/heic',
  heif: 'image/heif',
  avif: 'image/avif',
  bmp: 'image/bmp',
  tif: 'image/tiff',
  tiff: 'image/tiff',
  svg: 'image/svg+xml',
  pdf: 'application/pdf',
  txt: 'text/plain',
  log: 'text/plain',
  md: 'text/markdown',
  csv: 'text/csv',
  json: 'application/json',
  xml: 'application/xml',
  html: 'text/html',
  htm: 'text/html',
  zip: 'application/zip',
  doc: 'application/msword',
  docx: `${OFFICE}.wordprocessingml.document`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${OFFICE}.spreadsheetml.sheet`,
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${OFFICE}.presentationml.presentation`,
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  m4a: 'audio/mp4',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
};

/**
 * A name without a dot has no extension, so a file called `pdf` gets an empty type.
 */
export function mimeForName(name: string): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
  return Object.hasOwn(TYPES, extension) ? TYPES[extension]! : '';
}
