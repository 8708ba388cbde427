import type { BrowserWindow } from 'electron';
import { windowOf } from '../ipc/windows';

let firstLoad: Promise<void> = Promise.resolve();

/** Returns the main window, or null. */
export const getBolmWindow = (): BrowserWindow | null => windowOf('main');

export function awaitFirstLoad(window: BrowserWindow): void {
  firstLoad = new Promise((resolve) => window.webContents.once('did-finish-load', () => resolve()));
}

/** Resolves once the main window's page has loaded after the window was opened, or after a crash. */
export const firstPageLoad = (): Promise<void> => firstLoad;
