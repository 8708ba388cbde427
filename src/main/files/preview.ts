/*
 * Connects previews to Electron: a request from the page goes through one cache in the user-data
 * folder and ends as text, in the system's preview or in a PDF window. `closePreviews` shares that
 * cache and has none to empty before the registration.
 */
import { join } from 'node:path';
import { app, type BrowserWindow, net } from 'electron';
import { handle } from '../ipc/door';
import { getAuthToken } from '../session/session';
import { getBolmWindow } from '../window/current';
import { closePdfWindows, openPdfWindow } from './pdf-window';
import { previewAttachment } from './preview-attachment';
import { openPreviewCache, type PreviewCache } from './preview-cache';

const SWEEP_MS = 60 * 60 * 1000;

let cache: PreviewCache | undefined;
/**
 * Asks for the path on each call, because the user-data folder may be set after this module was
 * loaded.
 */
export const previewFolder = (): string => join(app.getPath('userData'), 'attachment-cache');

/** Closes all previews and deletes their files, so that the next person doesn't see them. */
export function closePreviews(): void {
  closePdfWindows();
  if (process.platform === 'darwin') getBolmWindow()?.closeFilePreview();
  cache?.removeSync();
}

export function registerAttachmentPreview({
  apiBase,
  getWindow,
}: {
  apiBase: string;
  getWindow: () => BrowserWindow | null;
}): void {
  const files = openPreviewCache(previewFolder(), (address, options) => net.fetch(address, options));
  cache = files;
  handle('bolm:preview-file', (request) => {
    // Nothing is shown if the person has signed out during a long download.
    const person = getAuthToken();
    // Compares the tokens when a viewer is about to open. After a change this is null, so
    // `quickLook` returns false and the answer is `no window`.
    const windowOfPerson = () => (getAuthToken() === person ? getWindow() : null);
    return previewAttachment(request, {
      platform: process.platform,
      apiBase,
      cache: files,
      quickLook(path, title) {
        const window = windowOfPerson();
        window?.previewFile(path, title);
        return window !== null;
      },
      openPdf(path, title) {
        const window = windowOfPerson();
        if (window) openPdfWindow(path, title, window);
      },
    });
  });
  void files.sweep();
  // `unref` lets the process end although the timer is still running.
  setInterval(() => void files.sweep(), SWEEP_MS).unref();
  app.on('will-quit', () => files.removeSync());
}
