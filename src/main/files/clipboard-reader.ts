/*
 * Turns the clipboard's content into file data in two steps: first it collects absolute paths from
 * the formats offered, then it reads the files within the limits on number and size. The clipboard
 * and the platform are passed in, so both steps can run without Electron and for another system. A
 * format or file that fails doesn't stop the others; it is treated as missing or counted as
 * skipped.
 */
import { readFile, stat } from 'node:fs/promises';
import { posix, win32 } from 'node:path';
import type { ClipboardFile, ClipboardFilesResult } from '@shared/bolm-bridge';
import {
  mimeForName,
  PASTE_MAX_BYTES,
  PASTE_MAX_FILES,
  pathFromFileNameW,
  pathsFromFilenamesPlist,
  pathsFromUriList,
  uniquePaths,
} from './clipboard-formats';

/** Returns one clipboard item's content in a format, or null if the item doesn't have it. */
export type ClipboardEntry = (format: string) => Promise<Uint8Array | null>;
type ReadClipboard = () => Promise<ClipboardEntry[]>;

const raw = (format: string) => `electron application/osclipboard;format="${format}"`;

/**
 * Returns a new object each time, because `readClipboardFiles` fills it in.
 */
export const nothingCopied = (): ClipboardFilesResult => ({ files: [], skipped: 0, tooBig: [], more: 0 });

export async function clipboardFilePaths(read: ReadClipboard, platform: string): Promise<string[]> {
  const items = await read().catch(() => []);
  const paths: string[] = [];
  for (const item of items) {
    // An item may reject or return null for a format it lacks; both mean the same here.
    const offered = (format: string) => item(format).catch(() => null);
    const list = await offered('text/uri-list');
    if (list) paths.push(...pathsFromUriList(new TextDecoder().decode(list), platform === 'win32'));
    // The older formats below would only repeat the same files.
    if (paths.length) continue;
    if (platform === 'darwin') {
      const xml = await offered(raw('NSFilenamesPboardType'));
      if (xml) paths.push(...pathsFromFilenamesPlist(new TextDecoder().decode(xml)));
    } else if (platform === 'win32') {
      const name = await offered(raw('FileNameW'));
      const path = name && pathFromFileNameW(name);
      if (path) paths.push(path);
    }
  }
  // Uses the path rules of the given platform, not of the running one. Duplicates go first, so
  // they don't count towards the limit on files.
  return uniquePaths(paths).filter((platform === 'win32' ? win32 : posix).isAbsolute);
}

export async function readClipboardFiles(
  read: ReadClipboard,
  platform: string = process.platform,
): Promise<ClipboardFilesResult> {
  const paths = await clipboardFilePaths(read, platform);
  const result = nothingCopied();
  // With 12 paths, `more` is 2 and the last two are never looked at.
  result.more = Math.max(0, paths.length - PASTE_MAX_FILES);
  for (const path of paths.slice(0, PASTE_MAX_FILES)) {
    // A file that was deleted or can't be read becomes null and is counted like a folder.
    const file = await readCopied(path, platform).catch(() => null);
    if (!file) result.skipped++;
    else if (typeof file === 'string') result.tooBig.push(file);
    else result.files.push(file);
  }
  return result;
}

/** Returns the file, only its name if it is too big, or null for a folder. */
async function readCopied(path: string, platform: string): Promise<ClipboardFile | string | null> {
  const name = (platform === 'win32' ? win32 : posix).basename(path);
  const found = await stat(path);
  if (!found.isFile()) return null;
  // The size is checked before reading, so that a huge file isn't loaded into memory.
  if (found.size > PASTE_MAX_BYTES) return name;
  return { name, mime: mimeForName(name), data: await readFile(path) };
}
