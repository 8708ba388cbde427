import { execFile } from 'node:child_process';
import { writeFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { quarantineValue, ZONE_IDENTIFIER } from './download-rules';

const run = promisify(execFile);

/** Marks a file as downloaded, so that the system warns before it is opened. Some file systems can't store the mark. */
export async function markAsDownloaded(path: string, platform: string = process.platform): Promise<void> {
  try {
    if (platform === 'darwin') {
      await run('/usr/bin/xattr', ['-w', 'com.apple.quarantine', quarantineValue(Date.now()), path]);
    } else if (platform === 'win32') {
      await writeFile(`${path}:Zone.Identifier`, ZONE_IDENTIFIER);
    }
  } catch {
    // The file is usable without the mark.
  }
}
