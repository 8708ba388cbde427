import { app, autoUpdater, type BrowserWindow, powerMonitor } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { getBolmWindow } from './current';
import { revealBolmWindow } from './main-window';

/** A page that hangs keeps nobody. */
const LONGEST_MS = 2000;
/** A shutdown that took longer was called off by another program. */
const FREE_MS = 60_000;

let wish: (() => void) | null = null;
let patience: NodeJS.Timeout | undefined;

/** Its page has let the person go, or isn't asked: the system shuts down, or an update is being installed. */
let free: BrowserWindow | null = null;
let freeSince = 0;
function letGo(): void {
  free = getBolmWindow();
  freeSince = Date.now();
  // A late answer would quit a second time, and cut off what the page is just sending.
  wish = null;
}

function follow(): void {
  clearTimeout(patience);
  const go = wish;
  wish = null;
  go?.();
}

/** For what ends the page or starts it anew: goes on once the person has decided about what is half written there. */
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
  // Before anybody closes what is still needed when the person stays.
  app.prependListener('before-quit', (event) => {
    const window = getBolmWindow();
    if (!window || (window === free && Date.now() - freeSince < FREE_MS)) return;
    event.preventDefault();
    askPage(() => {
      letGo();
      // Perhaps still within this event: then the host would forget it, and on macOS only the window would go.
      setImmediate(() => app.quit());
    });
  });
  autoUpdater.on('before-quit-for-update', letGo);
  powerMonitor.on('shutdown', letGo);
  // So ends a session on Linux.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) {
    process.on(signal, () => {
      letGo();
      app.quit();
    });
  }
}
