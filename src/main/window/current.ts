import type { BrowserWindow } from 'electron';

let current: BrowserWindow | null = null;
let firstLoad: Promise<void> = Promise.resolve();

/** The main window; null when there is none or it has been destroyed. */
export function getBolmWindow(): BrowserWindow | null {
  return current && !current.isDestroyed() ? current : null;
}

export function adoptBolmWindow(window: BrowserWindow): void {
  current = window;
  firstLoad = new Promise((resolve) => window.webContents.once('did-finish-load', () => resolve()));
  window.once('closed', () => {
    if (current === window) current = null;
  });
}

/** Settles once the main window's page has finished loading for the first time. */
export const firstPageLoad = (): Promise<void> => firstLoad;
