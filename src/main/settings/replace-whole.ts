import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/**
 * Through a neighbouring file, so that a crash leaves the old file or the new one, never half of it. `flush`, because
 * after a power cut the new name could otherwise stand on the disk before the text does.
 */
export function replaceWhole(path: string, text: string, mode?: number): void {
  const fresh = `${path}.new`;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(fresh, text, { mode, flush: true });
  renameSync(fresh, path);
}
