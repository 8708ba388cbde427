import type { BrowserWindow } from 'electron';
import { awaitFirstLoad } from './current';

/** A page that keeps crashing is left alone; the person can still reload it by key. */
const AGAIN_AFTER_MS = 60_000;

/** A page that crashed shows nothing and tells nobody what is new, which goes unnoticed while its window is hidden. */
export function startAnewAfterCrash(window: BrowserWindow): void {
  let last = Number.NEGATIVE_INFINITY;
  window.webContents.on('render-process-gone', (_event, { reason }) => {
    console.warn(`[Bolm] The page has gone: ${reason}`);
    if (reason === 'clean-exit' || Date.now() - last < AGAIN_AFTER_MS) return;
    last = Date.now();
    awaitFirstLoad(window);
    // The host is still busy with the end of the old one.
    setImmediate(() => {
      if (!window.isDestroyed()) window.webContents.reload();
    });
  });
}
