import type { BrowserWindow } from 'electron';
import { windowOf } from '../ipc/windows';

let firstLoad: Promise<void> = Promise.resolve();

/** The main window; null when there is none or it has been destroyed. */
export const getBolmWindow = (): BrowserWindow | null => windowOf('main');

export function awaitFirstLoad(window: BrowserWindow): void {
  firstLoad = new Promise((resolve) => window.webContents.once('did-finish-load', () => resolve()));
}

/** Settles once the main window's page has finished loading for the first time. */
export const firstPageLoad = (): Promise<void> => firstLoad;
