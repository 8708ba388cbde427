import { join } from 'node:path';
import { app, type BrowserWindow, net } from 'electron';
import { handle } from '../ipc/door';
import { openPdfWindow } from './pdf-window';
import { previewAttachment } from './preview-attachment';
import { openPreviewCache } from './preview-cache';

const SWEEP_MS = 60 * 60 * 1000;

export function registerAttachmentPreview({
  apiBase,
  getWindow,
}: {
  apiBase: string;
  getWindow: () => BrowserWindow | null;
}): void {
  const cache = openPreviewCache(join(app.getPath('userData'), 'attachment-cache'), (address, options) =>
    net.fetch(address, options),
  );
  handle('bolm:preview-file', (request) =>
    previewAttachment(request, {
      platform: process.platform,
      apiBase,
      cache,
      quickLook(path, title) {
        const window = getWindow();
        window?.previewFile(path, title);
        return window !== null;
      },
      openPdf: (path, title) => openPdfWindow(path, title, getWindow()),
    }),
  );
  void cache.sweep();
  setInterval(() => void cache.sweep(), SWEEP_MS).unref();
  app.on('will-quit', () => cache.removeSync());
}
