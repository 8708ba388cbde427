/*
 * Answers the page's requests to save an attachment under a chosen path or to hand it to the
 * system's share menu.
 */
import { app, net, ShareMenu } from 'electron';
import { handle } from '../ipc/door';
import { getBolmWindow } from '../window/current';
import { markAsDownloaded } from './mark-download';
import { previewFolder } from './preview';
import { type SaveHost, saveAttachment, shareAttachment } from './save-attachment';
import { askWhereToSave } from './save-dialog';
import { attachmentSaves } from './saves';

/**
 * Resolves when the menu calls back, because `shareAttachment` starts the countdown to deleting
 * the file after that.
 */
const share = (path: string) =>
  new Promise<void>((closed) => {
    const window = getBolmWindow();
    new ShareMenu({ filePaths: [path] }).popup({ ...(window && { window }), callback: closed });
  });

export function registerSaveAndShare({ apiBase }: { apiBase: string }): void {
  // A function, so that the record of saves is opened by a request and not at registration, and
  // the platform's paths are read when needed.
  const host = (): SaveHost => ({
    platform: process.platform,
    apiBase,
    fetch: (address, options) => net.fetch(address, options),
    saves: attachmentSaves(),
    downloadsFolder: () => app.getPath('downloads'),
    mark: markAsDownloaded,
    askWhere: (suggested) => askWhereToSave(suggested, getBolmWindow()),
    previewFolder,
    share,
  });
  handle('bolm:save-file', (request) => saveAttachment(request, host()));
  handle('bolm:share-file', (request) => shareAttachment(request, host()));
}
