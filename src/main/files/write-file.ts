import { randomUUID } from 'node:crypto';
import { constants, rmSync } from 'node:fs';
import { copyFile, link, mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { safeFileName } from '@shared/attachment-rules';
import { z } from 'zod';
import { settingsFile } from '../settings/settings-file';
import { downloadNames } from './download-rules';

const { O_WRONLY, O_CREAT, O_EXCL, O_NOFOLLOW = 0 } = constants;

type FileBody = Uint8Array | AsyncIterable<Uint8Array>;

const unfinished = new Set<string>();
/** Kept for the next start, in case this run ends without a word. */
const kept = settingsFile('unfinished-files', {
  paths: z.array(z.string().regex(/\.[\da-f-]{36}\.part$/)).catch([]),
});

/** When the application ends in the middle of a download, nobody else would find what is there of it. */
export function removeUnfinished(): void {
  for (const path of unfinished) {
    try {
      rmSync(path, { force: true });
    } catch {}
  }
}

/** What a crash has left behind. */
export const removeLeftovers = (): Promise<unknown> =>
  Promise.allSettled(kept.get('paths').map((path) => rm(path, { force: true })));

/** Writes beside the place where the file will stand: nobody must find half of it under its own name. */
async function writeBeside(path: string, body: FileBody, mode?: number): Promise<string> {
  // Cut, because a name may already be as long as the file system takes.
  const temporary = join(dirname(path), `.${basename(path).slice(0, 40)}.${randomUUID()}.part`);
  const file = await open(temporary, O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW, mode);
  unfinished.add(temporary);
  kept.set('paths', [...unfinished]);
  try {
    await writeFile(file, body);
    // A power cut must not leave the final name on an empty file.
    await file.sync();
    await file.close();
  } catch (failure) {
    await file.close().catch(() => undefined);
    await rm(temporary, { force: true });
    throw failure;
  } finally {
    unfinished.delete(temporary);
  }
  return temporary;
}

/** Fails with EEXIST for whatever is there, also for a link to nowhere. */
async function placeNew(temporary: string, path: string): Promise<void> {
  try {
    await link(temporary, path);
  } catch (failure) {
    if ((failure as NodeJS.ErrnoException).code === 'EEXIST') throw failure;
    // Memory sticks and some network drives know no links.
    await copyFile(temporary, path, constants.COPYFILE_EXCL);
  }
}

/** Writes under the first name that is free. Nothing is overwritten, and no link is written through. */
export async function createUnderFreeName(
  folder: string,
  names: Iterable<string>,
  body: FileBody,
  mode?: number,
): Promise<string> {
  await mkdir(folder, { recursive: true });
  const temporary = await writeBeside(join(folder, 'download'), body, mode);
  try {
    for (const name of names) {
      const path = join(folder, name);
      try {
        await placeNew(temporary, path);
        return path;
      } catch (failure) {
        if ((failure as NodeJS.ErrnoException).code !== 'EEXIST') throw failure;
      }
    }
    throw new Error('no free file name');
  } finally {
    await rm(temporary, { force: true });
  }
}

/** Saved downloads are never executable. */
export const writeUnique = (folder: string, name: string, body: FileBody): Promise<string> =>
  createUnderFreeName(folder, downloadNames(safeFileName(name, 'datei')), body, 0o644);

/** Replaces a file that the person chose; the old one stays whole until the new one is. */
export async function replaceFile(path: string, body: FileBody, mode?: number): Promise<void> {
  const temporary = await writeBeside(path, body, mode);
  try {
    await rename(temporary, path);
  } catch (failure) {
    await rm(temporary, { force: true });
    throw failure;
  }
}
