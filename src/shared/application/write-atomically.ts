import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { mkdir, rename, rm, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

const beside = (path: string) => `${path}.new`;
/** Writes the content to disk before the rename. Otherwise, a power cut could leave a renamed but empty file. */
const flush = true;

/**
 * Replaces one of the application's own files by renaming a temporary file: a crash leaves the old or the new content,
 * never half of it. Calls for the same path must not overlap, because they share the temporary file.
 */
export async function writeAtomically(
  path: string,
  body: string | AsyncIterable<Uint8Array>,
  mode?: number,
): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  try {
    await writeFile(beside(path), body, { mode, flush });
    await rename(beside(path), path);
  } catch (error) {
    // Delete the unfinished temporary file, which may be what fills the disk.
    await rm(beside(path), { force: true }).catch(() => {});
    throw error;
  }
}

/** Synchronous version of `writeAtomically`, for data that must be stored before the application ends. */
export function writeAtomicallySync(path: string, text: string, mode?: number): void {
  mkdirSync(dirname(path), { recursive: true });
  try {
    writeFileSync(beside(path), text, { mode, flush });
    renameSync(beside(path), path);
  } catch (error) {
    try {
      rmSync(beside(path), { force: true });
    } catch {}
    throw error;
  }
}
