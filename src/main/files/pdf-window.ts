/*
 * Shows PDF files in windows of their own and keeps these in one shared set until they have
 * closed, so that they can be closed together.
 */
import { app, BrowserWindow } from 'electron';
import { restrictNavigation } from '../window/restrict-navigation';

const open = new Set<BrowserWindow>();

export function closePdfWindows(): void {
  // `destroy` still emits `closed`, so a window leaves the set during this loop, which a `Set`
  // permits.
  for (const window of open) window.destroy();
}

/** Opens a PDF in Chromium's own viewer. The window has no bridge and can't navigate to another page. */
export function openPdfWindow(path: string, title: string, parent: BrowserWindow | null): void {
  const window = new BrowserWindow({
    width: 900,
    height: 1000,
    title,
    autoHideMenuBar: true,
    ...(parent && { parent }),
    webPreferences: {
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      plugins: true,
      devTools: !app.isPackaged,
    },
  });
  open.add(window);
  window.once('closed', () => open.delete(window));
  restrictNavigation(window.webContents, () => false);
  // Keeps the given title, which the loaded document's own title would otherwise replace.
  window.on('page-title-updated', (event) => event.preventDefault());
  window.loadFile(path).catch((failure) => console.warn('[Bolm] PDF:', failure));
}
