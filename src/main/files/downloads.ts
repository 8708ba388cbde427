import type { DownloadSaveRequest, DownloadSaveResult } from '@shared/bolm-bridge';
import { addAuditEntry } from 'computer-use/audit-log';
import { NOBODY, ownerOf, ownerOfWork, runForCurrentOwner } from 'computer-use/device/owner';
import { app, net, shell } from 'electron';
import { z } from 'zod';
import { handle } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { settingsFile } from '../settings/settings-file';
import { getBolmWindow } from '../window/current';
import { pruneSaved } from './download-rules';
import {
  createDownloadService,
  type DownloadRecords,
  type DownloadService,
  type SaveMethod,
} from './download-service';
import { markAsDownloaded } from './mark-download';
import { askWhereToSave } from './save-dialog';
import { attachmentSaves } from './saves';
import { removeLeftovers, removeUnfinished } from './write-file';

// Read as unknown values, so that one invalid record doesn't discard the others.
const savedDownloads = z
  .record(z.string(), z.unknown())
  .catch({})
  .transform((records) => pruneSaved(records as DownloadRecords));

const file = settingsFile('downloads', { saved: savedDownloads });
let service: DownloadService | undefined;

/** Saves a file from an agent to the downloads folder. Never rejects: the result reports a failure. */
export async function saveToDownloads(
  request: DownloadSaveRequest,
  method: SaveMethod,
): Promise<DownloadSaveResult> {
  const downloads = service;
  if (!downloads) return { saved: false, error: 'not ready' };
  return runForCurrentOwner(() => downloads.save(request, method));
}

/** Deletes the records of where the current person's files were saved. The files themselves stay. */
export function forgetDownloads(): void {
  // Records without an owner may belong to the current person too.
  const gone = [ownerOfWork(), NOBODY];
  file.set('saved', (all) =>
    Object.fromEntries(Object.entries(all).filter(([, { userId }]) => !gone.includes(ownerOf(userId)))),
  );
  attachmentSaves().forget();
}

export function registerDownloads({ apiBase }: { apiBase: string }): void {
  const downloads = createDownloadService({
    apiBase,
    fetch: (address, options) => net.fetch(address, options),
    downloadsFolder: () => app.getPath('downloads'),
    records: { read: () => file.get('saved'), change: (next) => file.set('saved', next) },
    person: ownerOfWork,
    audit: addAuditEntry,
    mark: markAsDownloaded,
    announce: (saved) => sendTo('main', 'bolm:download-saved', saved),
    askWhere: (suggested) => askWhereToSave(suggested, getBolmWindow()),
  });
  service = downloads;
  void removeLeftovers();
  app.on('quit', removeUnfinished);
  handle('bolm:download-save', (request) => saveToDownloads(request, 'user'));
  handle('bolm:download-save-as', (request) => runForCurrentOwner(() => downloads.saveAs(request)));
  handle('bolm:download-lookup', (ids) => downloads.lookup(ids));
  // The page sends a message id instead of a path, so that only saved files can be shown.
  handle('bolm:download-reveal', async (messageId) => {
    const saved = await downloads.savedFor(messageId);
    if (saved) shell.showItemInFolder(saved.path);
    return { ok: saved !== null };
  });
}
