import { randomUUID } from 'node:crypto';
import { constants } from 'node:fs';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { safeFileName } from '@shared/attachment-rules';
import { downloadNames } from './download-rules';

const { O_WRONLY, O_CREAT, O_EXCL, O_NOFOLLOW = 0 } = constants;

async function createFile(path: string, bytes: Uint8Array, mode?: number): Promise<void> {
  const file = await open(path, O_WRONLY | O_CREAT | O_EXCL | O_NOFOLLOW, mode);
  try {
    await file.writeFile(bytes);
  } catch (failure) {
    await file.close().catch(() => undefined);
    // Half a file under the new name would pass for the whole one.
    await rm(path, { force: true });
    throw failure;
  }
  await file.close();
}

/**
 * Writes under the first name that is free. Whatever exists counts as taken, a link to nowhere too: the file
 * is created exclusively, so nothing is overwritten and no link is written through.
 */
export async function createUnderFreeName(
  folder: string,
  names: Iterable<string>,
  bytes: Uint8Array,
  mode?: number,
): Promise<string> {
  await mkdir(folder, { recursive: true });
  for (const name of names) {
    const path = join(folder, name);
    try {
      await createFile(path, bytes, mode);
      return path;
    } catch (failure) {
      if ((failure as NodeJS.ErrnoException).code !== 'EEXIST') throw failure;
    }
  }
  throw new Error('no free file name');
}

/** Saved downloads are never executable. */
export const writeUnique = (folder: string, name: string, bytes: Uint8Array): Promise<string> =>
  createUnderFreeName(folder, downloadNames(safeFileName(name, 'datei')), bytes, 0o644);

/** Replaces a file that the person chose; the old one stays whole until the new one is. */
export async function replaceFile(path: string, bytes: Uint8Array, mode?: number): Promise<void> {
  // Cut, because a name may already be as long as the file system takes.
  const temporary = join(dirname(path), `.${basename(path).slice(0, 40)}.${randomUUID()}.part`);
  await createFile(temporary, bytes, mode);
  try {
    await rename(temporary, path);
  } catch (failure) {
    await rm(temporary, { force: true });
    throw failure;
  }
}
