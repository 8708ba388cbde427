import { app, autoUpdater, type BrowserWindow, powerMonitor } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { getBolmWindow } from './current';
import { revealBolmWindow } from './main-window';

/** Time for the page to report whether it may be left. Without a response, it is closed or reloaded anyway. */
const LONGEST_MS = 2000;
/** If the application still runs this long after a shutdown began, another program has cancelled the shutdown. */
const SHUTDOWN_MS = 60_000;

let afterAnswer: (() => void) | null = null;
let answerTimer: NodeJS.Timeout | undefined;

/** The window that may close without asking: its page has agreed, the system shuts down, or an update is installed. */
let closableWindow: BrowserWindow | null = null;
let closableSince = 0;
function allowClosing(): void {
  closableWindow = getBolmWindow();
  closableSince = Date.now();
  // A late response from the page would quit a second time, and interrupt what the page is still sending.
  afterAnswer = null;
}

function proceed(): void {
  clearTimeout(answerTimer);
  const go = afterAnswer;
  afterAnswer = null;
  go?.();
}

/** Lets the page ask about unsaved edits before it is closed or reloaded. Calls `go` unless the person stays. */
export function askAboutEdits(go: () => void): void {
  const page = getBolmWindow()?.webContents;
  clearTimeout(answerTimer);
  afterAnswer = go;
  if (!page || page.isLoadingMainFrame() || page.isCrashed()) {
    proceed();
    return;
  }
  answerTimer = setTimeout(proceed, LONGEST_MS);
  sendTo('main', 'bolm:leaving');
}

export function askAboutEditsAtQuit(): void {
  listen('bolm:may-leave', (may) => {
    clearTimeout(answerTimer);
    if (may) proceed();
    else if (afterAnswer) revealBolmWindow();
  });
  // Runs before all other listeners, which may close what is still needed if the person stays.
  app.prependListener('before-quit', (event) => {
    const window = getBolmWindow();
    if (!window || (window === closableWindow && Date.now() - closableSince < SHUTDOWN_MS)) return;
    event.preventDefault();
    askAboutEdits(() => {
      allowClosing();
      // Deferred, because this may run within the `before-quit` event. Electron would then ignore the quit, and on
      // macOS only the window would close.
      setImmediate(() => app.quit());
    });
  });
  autoUpdater.on('before-quit-for-update', allowClosing);
  powerMonitor.on('shutdown', allowClosing);
  // Linux sends these signals at the end of a session.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) {
    process.on(signal, () => {
      allowClosing();
      app.quit();
    });
  }
}
