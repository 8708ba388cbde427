/*
 * Lets the page show an attachment in its folder, with Electron's network, downloads folder and
 * file manager behind `revealAttachment`.
 */
import { app, net, shell } from 'electron';
import { handle } from '../ipc/door';
import { markAsDownloaded } from './mark-download';
import { revealAttachment } from './reveal-attachment';
import { attachmentSaves } from './saves';

export function registerAttachmentReveal({ apiBase }: { apiBase: string }): void {
  // Builds the host for each request, so registering doesn't open the record of saves yet.
  handle('bolm:attachment-reveal', (request) =>
    revealAttachment(request, {
      apiBase,
      fetch: (address, options) => net.fetch(address, options),
      saves: attachmentSaves(),
      downloadsFolder: () => app.getPath('downloads'),
      mark: markAsDownloaded,
      show: (path) => shell.showItemInFolder(path),
    }),
  );
}
