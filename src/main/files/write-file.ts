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
/** Paths of unfinished downloads, stored for the next start in case this run crashes. */
const kept = settingsFile('unfinished-files', {
  paths: z.array(z.string().regex(/\.[\da-f-]{36}\.part$/)).catch([]),
});

/** Deletes the partial files of running downloads when the application quits. */
export function removeUnfinished(): void {
  for (const path of unfinished) {
    try {
      rmSync(path, { force: true });
    } catch {}
  }
}

/** Deletes the partial files that a crash left behind. */
export const removeLeftovers = (): Promise<unknown> =>
  Promise.allSettled(kept.get('paths').map((path) => rm(path, { force: true })));

/** Writes a temporary file in the same folder, so that no partial file has the final name. Returns its path. */
async function writeBeside(path: string, body: FileBody, mode?: number): Promise<string> {
  // Shortened, because the name may already be as long as the file system allows.
  const temporary = join(dirname(path), `.${basename(path).slice(0, 40)}.${randomUUID()}.part`);
  const file = await open(temporary, O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW, mode);
  unfinished.add(temporary);
  kept.set('paths', [...unfinished]);
  try {
    await writeFile(file, body);
    // Flushed to disk, because a power cut could otherwise leave an empty file under the final name.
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

/** Creates the file under its final name. Throws EEXIST if the name is taken, even by a broken link. */
async function placeNew(temporary: string, path: string): Promise<void> {
  try {
    await link(temporary, path);
  } catch (failure) {
    if ((failure as NodeJS.ErrnoException).code === 'EEXIST') throw failure;
    // Memory sticks and some network drives don't support hard links.
    await copyFile(temporary, path, constants.COPYFILE_EXCL);
  }
}

/** Writes a file under the first free name. Never overwrites a file or writes through a link. */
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

/** Saves a download under the first free name in a folder. The file isn't executable. */
export const writeUnique = (folder: string, name: string, body: FileBody): Promise<string> =>
  createUnderFreeName(folder, downloadNames(safeFileName(name, 'datei')), body, 0o644);

/** Replaces a file that the person chose. The old one stays intact until the new one is complete. */
export async function replaceFile(path: string, body: FileBody, mode?: number): Promise<void> {
  const temporary = await writeBeside(path, body, mode);
  try {
    await rename(temporary, path);
  } catch (failure) {
    await rm(temporary, { force: true });
    throw failure;
  }
}
