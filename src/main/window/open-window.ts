import type { WindowKind } from '@shared/ipc/window-kinds';
import { app, BrowserWindow, type BrowserWindowConstructorOptions, type WebPreferences } from 'electron';
import { bridgePath, isPageOf, pageUrl } from '../ipc/page-address';
import { adoptWindow } from '../ipc/windows';
import { guardPermissions } from './permissions';
import { restrictNavigation } from './restrict-navigation';

const MISSING_FILE = -6;
const LOAD_AGAIN_MS = 500;

/** Returns the preferences for a page with a bridge. `others` can't override those that are required. */
export const pagePreferences = (kind: WindowKind, others: WebPreferences = {}): WebPreferences => ({
  ...others,
  preload: bridgePath(kind),
  contextIsolation: true,
  nodeIntegration: false,
  sandbox: true,
  devTools: !app.isPackaged,
});

/** Opens a window of that kind. Its page has its own bridge script, and can't navigate away or open other windows. */
export function openWindow(kind: WindowKind, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    webPreferences: pagePreferences(kind, options.webPreferences),
  });
  adoptWindow(kind, window);
  guardPermissions(window.webContents.session);
  restrictNavigation(window.webContents, (address) => isPageOf(kind, address));
  load(window, pageUrl(kind));
  return window;
}

function load(window: BrowserWindow, address: string): void {
  // The `did-fail-load` listener handles failures.
  const open = () => void window.loadURL(address).catch(() => {});
  window.webContents.on('did-fail-load', (_event, code, _description, _url, isMainFrame) => {
    // In a run from the sources, the page may not have been built yet.
    if (app.isPackaged || code !== MISSING_FILE || !isMainFrame) return;
    setTimeout(() => {
      if (!window.isDestroyed()) open();
    }, LOAD_AGAIN_MS);
  });
  open();
}
