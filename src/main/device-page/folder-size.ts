import { lstat, opendir } from 'node:fs/promises';
import { join } from 'node:path';

const MOST_FILES = 20_000;

/** Returns the bytes of all regular files below a folder, or a lower bound if there are very many. Skips links. */
export async function folderSize(folder: string): Promise<number> {
  let bytes = 0;
  let files = 0;
  const folders = [folder];
  for (let next = folders.pop(); next; next = folders.pop()) {
    try {
      for await (const entry of await opendir(next)) {
        if (files > MOST_FILES) return bytes;
        const path = join(next, entry.name);
        if (entry.isDirectory()) folders.push(path);
        if (!entry.isFile()) continue;
        files += 1;
        // The file may have been deleted in the meantime.
        bytes += await lstat(path).then(
          (file) => file.size,
          () => 0,
        );
      }
    } catch {}
  }
  return bytes;
}
