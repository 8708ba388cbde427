/** Keeps attachments that were downloaded for a preview for a day, each in a private folder of its own. */
import { rmSync } from 'node:fs';
import { lstat, mkdir, open, readdir, rm, stat } from 'node:fs/promises';
import { dirname, join, relative, sep } from 'node:path';
import { writeAtomically } from '@shared/application/write-atomically';
import {
  cacheFresh,
  cacheRelPath,
  PREVIEW_MAX_BYTES,
  PREVIEW_MAX_TEXT_BYTES,
} from '@shared/attachment-rules';
import { decodeText } from './decode-text';
import { type Fetch, fetchFile } from './fetch-file';

export type PreviewCache = {
  /** Returns the path of the cached file. Downloads it first if it is missing or a day old. */
  fill: (id: string, address: string, name: string) => Promise<string>;
  sweep: (now?: number) => Promise<void>;
  /** Deletes all files and discards running downloads. Synchronous, because a promise would not finish at quit. */
  removeSync: () => void;
};

/** File times have fractions of a millisecond, `Date.now()` has none: a new file would seem to be from the future. */
const wholeMs = Math.floor;

export function openPreviewCache(folder: string, fetch: Fetch): PreviewCache {
  const running = new Map<string, Promise<string>>();
  let removals = 0;

  async function load(path: string, address: string): Promise<string> {
    const found = await lstat(path).catch(() => null);
    if (found?.isFile() && found.size > 0 && cacheFresh(wholeMs(found.mtimeMs), Date.now())) return path;
    const before = removals;
    const body = await fetchFile(fetch, address, { maxBytes: PREVIEW_MAX_BYTES });
    await mkdir(dirname(path), { recursive: true, mode: 0o700 });
    await writeAtomically(path, body, 0o600);
    if (removals === before) return path;
    await rm(dirname(path), { recursive: true, force: true });
    throw new Error('removed');
  }

  return {
    async fill(id, address, name) {
      const inside = cacheRelPath(id, name);
      if (!inside) throw new Error('bad id');
      const path = join(folder, inside);
      const fromFolder = relative(folder, path);
      if (!fromFolder || fromFolder === '..' || fromFolder.startsWith(`..${sep}`))
        throw new Error('bad path');
      const same = running.get(path);
      if (same) return same;
      const download = load(path, address).finally(() => running.delete(path));
      running.set(path, download);
      return download;
    },
    async sweep(now = Date.now()) {
      const entries = await readdir(folder).catch(() => []);
      await Promise.all(
        entries.map(async (entry) => {
          const path = join(folder, entry);
          const found = await stat(path).catch(() => null);
          if (found && !cacheFresh(wholeMs(found.mtimeMs), now))
            await rm(path, { recursive: true, force: true });
        }),
      ).catch(() => undefined);
    },
    removeSync() {
      removals++;
      try {
        rmSync(folder, { recursive: true, force: true });
      } catch {
        // A file may still be open in another program. A later sweep deletes it.
      }
    },
  };
}

/** Returns the beginning of a file as text. Never throws on invalid bytes. */
export async function readPreviewText(path: string): Promise<{ text: string; truncated: boolean }> {
  const file = await open(path);
  try {
    const { size } = await file.stat();
    const bytes = await readStart(file, Math.min(size, PREVIEW_MAX_TEXT_BYTES));
    return { text: decodeText(bytes), truncated: size > bytes.length };
  } finally {
    await file.close();
  }
}

/** Some programs write a few bytes before `%PDF-`. Viewers search for it within this many bytes. */
const PDF_MARK_WITHIN = 1024;

/** Checks by its content whether a file is a PDF, so that the PDF window opens nothing else. */
export async function isPdf(path: string): Promise<boolean> {
  const file = await open(path);
  try {
    return Buffer.from(await readStart(file, PDF_MARK_WITHIN)).includes('%PDF-');
  } finally {
    await file.close();
  }
}

async function readStart(file: Awaited<ReturnType<typeof open>>, length: number): Promise<Uint8Array> {
  const bytes = new Uint8Array(length);
  let filled = 0;
  while (filled < length) {
    const { bytesRead } = await file.read(bytes, filled, length - filled, filled);
    if (!bytesRead) break;
    filled += bytesRead;
  }
  return bytes.subarray(0, filled);
}
