import type { BrowserWindow } from 'electron';
import { awaitFirstLoad } from './current';

/** After another crash within this time, the page isn't reloaded automatically. Ctrl+R or Command+R still works. */
const AGAIN_AFTER_MS = 60_000;

/** Reloads a crashed page. Otherwise, its notifications would be missing, unnoticed while the window is hidden. */
export function reloadAfterCrash(window: BrowserWindow): void {
  let last = Number.NEGATIVE_INFINITY;
  window.webContents.on('render-process-gone', (_event, { reason }) => {
    console.warn(`[Bolm] The page has gone: ${reason}`);
    if (reason === 'clean-exit' || Date.now() - last < AGAIN_AFTER_MS) return;
    last = Date.now();
    awaitFirstLoad(window);
    // Deferred, because Electron is still handling the end of the old page.
    setImmediate(() => {
      if (!window.isDestroyed()) window.webContents.reload();
    });
  });
}
