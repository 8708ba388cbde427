/*
 * Answers a window's request for the copied files by handing Electron's clipboard to the reader as
 * functions that fetch one format at a time.
 */
import { BrowserWindow, clipboard } from 'electron';
import { handle } from '../ipc/door';
import { type ClipboardEntry, nothingCopied, readClipboardFiles } from './clipboard-reader';

async function readClipboard(): Promise<ClipboardEntry[]> {
  const items = await clipboard.read();
  return items.map((item) => async (format) => {
    const content = await item.getType(format);
    // Content that isn't a Blob counts as a missing format.
    return content instanceof Blob ? new Uint8Array(await content.arrayBuffer()) : null;
  });
}

export function registerClipboardFiles(): void {
  handle('bolm:clipboard-files', async (_, event) => {
    // Only the focused window may read what was copied.
    const window = BrowserWindow.fromWebContents(event.sender);
    // An unfocused or unknown window gets the same answer as for an empty clipboard.
    return window?.isFocused() ? readClipboardFiles(readClipboard) : nothingCopied();
  });
}
