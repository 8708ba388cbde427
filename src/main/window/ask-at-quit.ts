import { app, autoUpdater, type BrowserWindow, powerMonitor } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { getBolmWindow } from './current';
import { revealBolmWindow } from './main-window';

/** If the page doesn't respond within this time, it can't keep the person from quitting. */
const LONGEST_MS = 2000;
/** If the application still runs this long after a shutdown began, another program has cancelled the shutdown. */
const FREE_MS = 60_000;

let wish: (() => void) | null = null;
let patience: NodeJS.Timeout | undefined;

/** The window that may close without asking: its page has agreed, the system shuts down, or an update is installed. */
let free: BrowserWindow | null = null;
let freeSince = 0;
function letGo(): void {
  free = getBolmWindow();
  freeSince = Date.now();
  // A late answer of the page would quit a second time, and interrupt what the page is still sending.
  wish = null;
}

function follow(): void {
  clearTimeout(patience);
  const go = wish;
  wish = null;
  go?.();
}

/** Asks the person about unsaved edits before the page is closed or reloaded. Calls `go` if they agree. */
export function askPage(go: () => void): void {
  const page = getBolmWindow()?.webContents;
  clearTimeout(patience);
  wish = go;
  if (!page || page.isLoadingMainFrame() || page.isCrashed()) {
    follow();
    return;
  }
  patience = setTimeout(follow, LONGEST_MS);
  sendTo('main', 'bolm:leaving');
}

export function askAtQuit(): void {
  listen('bolm:may-leave', (may) => {
    clearTimeout(patience);
    if (may) follow();
    else if (wish) revealBolmWindow();
  });
  // Runs before all other listeners, which may close what is still needed if the person stays.
  app.prependListener('before-quit', (event) => {
    const window = getBolmWindow();
    if (!window || (window === free && Date.now() - freeSince < FREE_MS)) return;
    event.preventDefault();
    askPage(() => {
      letGo();
      // Deferred, because this may still be within the event. Electron would then ignore the quit, and on macOS only
      // the window would close.
      setImmediate(() => app.quit());
    });
  });
  autoUpdater.on('before-quit-for-update', letGo);
  powerMonitor.on('shutdown', letGo);
  // Linux sends these signals at the end of a session.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) {
    process.on(signal, () => {
      letGo();
      app.quit();
    });
  }
}
