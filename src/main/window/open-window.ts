import type { WindowKind } from '@shared/ipc/window-kinds';
import { app, BrowserWindow, type BrowserWindowConstructorOptions, type WebPreferences } from 'electron';
import { bridgePath, isPageOf, pageUrl } from '../ipc/page-address';
import { adoptWindow } from '../ipc/windows';
import { keepTo } from './keep-to';
import { guardPermissions } from './permissions';

const MISSING_FILE = -6;
const LOAD_AGAIN_MS = 500;

/** What every page with a bridge runs under, whatever else its window asks for. */
export const pagePreferences = (kind: WindowKind, others: WebPreferences = {}): WebPreferences => ({
  ...others,
  preload: bridgePath(kind),
  contextIsolation: true,
  nodeIntegration: false,
  sandbox: true,
  devTools: !app.isPackaged,
});

/** Opens a window of that kind: its page has its own bridge script and can't leave itself or open others. */
export function openWindow(kind: WindowKind, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    webPreferences: pagePreferences(kind, options.webPreferences),
  });
  adoptWindow(kind, window);
  guardPermissions(window.webContents.session);
  keepTo(window.webContents, (address) => isPageOf(kind, address));
  load(window, pageUrl(kind));
  return window;
}

function load(window: BrowserWindow, address: string): void {
  // Failures are told by the event below.
  const open = () => void window.loadURL(address).catch(() => {});
  window.webContents.on('did-fail-load', (_event, code, _description, _url, isMainFrame) => {
    // From the sources the page may still be being built.
    if (app.isPackaged || code !== MISSING_FILE || !isMainFrame) return;
    setTimeout(() => {
      if (!window.isDestroyed()) open();
    }, LOAD_AGAIN_MS);
  });
  open();
}
