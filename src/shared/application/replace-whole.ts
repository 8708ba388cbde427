import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { mkdir, rename, rm, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

const beside = (path: string) => `${path}.new`;
/** After a power cut the new name could otherwise stand on the disk before what belongs there does. */
const flush = true;

/**
 * For the application's own files, through a neighbouring one: a crash leaves the old file or the new one, never half of
 * it. Two at a time for one path would meet there.
 */
export async function replaceWhole(
  path: string,
  body: string | AsyncIterable<Uint8Array>,
  mode?: number,
): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  try {
    await writeFile(beside(path), body, { mode, flush });
    await rename(beside(path), path);
  } catch (error) {
    // On a full disk, half a file would keep it full.
    await rm(beside(path), { force: true }).catch(() => {});
    throw error;
  }
}

/** The same at once, for what must be stored by the end. */
export function replaceWholeSync(path: string, text: string, mode?: number): void {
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
