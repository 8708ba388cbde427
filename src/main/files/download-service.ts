/** Saves the files that agents send to this computer, and remembers where each message's file is. */
import { stat } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { attachmentIdFromUrl, safeFileName } from '@shared/attachment-rules';
import type {
  AuditEntry,
  DownloadSavedEvent,
  DownloadSaveRequest,
  DownloadSaveResult,
  SavedDownload,
} from '@shared/bolm-bridge';
import { MAX_BYTES, pruneSaved, safeMessageId } from './download-rules';
import { type Fetch, fetchFile, reasonOf } from './fetch-file';
import { replaceFile, writeUnique } from './write-file';

/** `user`: saved by a button or dialog; `auto`: saved without a click. */
export type SaveMethod = 'user' | 'auto';

/** Saved files by message id. Records without `userId` are from versions that didn't store whose file it was. */
export type DownloadRecords = Record<string, SavedDownload & { userId?: string }>;

type DownloadHost = {
  apiBase: string;
  fetch: Fetch;
  downloadsFolder: () => string;
  records: {
    read: () => DownloadRecords;
    change: (next: (all: DownloadRecords) => DownloadRecords) => void;
  };
  /** Returns the id of the person for whom the file is saved. */
  person: () => string;
  audit: (entry: Omit<AuditEntry, 'id' | 'timestamp'>) => unknown;
  mark: (path: string) => Promise<void>;
  announce: (saved: DownloadSavedEvent) => void;
  /** Asks the person where to save the file. Resolves to null if they cancel. */
  askWhere: (suggested: string) => Promise<string | null>;
};

type Request = Partial<DownloadSaveRequest> | null | undefined;

export type DownloadService = ReturnType<typeof createDownloadService>;

export function createDownloadService(host: DownloadHost) {
  async function savedFor(messageId: unknown): Promise<SavedDownload | null> {
    const id = safeMessageId(messageId);
    const records = host.records.read();
    const record = id && Object.hasOwn(records, id) ? records[id] : undefined;
    if (typeof record?.path !== 'string') return null;
    const found = await stat(record.path).catch(() => null);
    return found?.isFile() ? record : null;
  }

  function allowedAddress(request: Request): string {
    const address = String(request?.url ?? '');
    if (!attachmentIdFromUrl(address, host.apiBase)) throw new Error('url not allowed');
    return address;
  }

  const load = (address: string) => fetchFile(host.fetch, address, { maxBytes: MAX_BYTES });

  const auditEntry = (request: Request, method: SaveMethod) => ({
    tool: 'os_save_file',
    agentId: request?.agentId ?? null,
    agentName: request?.agentName ?? null,
    runId: null,
    approved: true,
    approvalMethod: method,
  });

  async function finish(id: string, request: Request, method: SaveMethod, path: string) {
    await host.mark(path);
    const { size: bytes } = await stat(path);
    const record = { path, at: new Date().toISOString(), name: basename(path), userId: host.person() };
    host.records.change((all) => {
      // If another message's file had this path, it has been replaced.
      const others = Object.entries(all).filter(([, saved]) => saved?.path !== path);
      return pruneSaved({ ...Object.fromEntries(others), [id]: record });
    });
    await host.audit({ ...auditEntry(request, method), args: { name: request?.name, path, bytes } });
    host.announce({ messageId: id, path });
    return { saved: true, path };
  }

  async function saveNew(id: string, request: Request, method: SaveMethod): Promise<DownloadSaveResult> {
    const before = await savedFor(id);
    if (before) return { saved: true, path: before.path, already: true };
    try {
      const body = await load(allowedAddress(request));
      const path = await writeUnique(host.downloadsFolder(), String(request?.name ?? ''), body);
      return await finish(id, request, method, path);
    } catch (failure) {
      const error = reasonOf(failure);
      try {
        const entry = auditEntry(request, method);
        await host.audit({ ...entry, args: { name: request?.name }, approved: method === 'user', error });
      } catch {
        // The result reports the failed download, which matters more than the failed log entry.
      }
      return { saved: false, error };
    }
  }

  /** The newest unfinished save of each message's file. */
  const running = new Map<string, Promise<DownloadSaveResult>>();

  return {
    savedFor,

    /** Never rejects: the result reports a failure. */
    async save(request: Request, method: SaveMethod): Promise<DownloadSaveResult> {
      const id = safeMessageId(request?.messageId);
      if (!id) return { saved: false, error: 'bad message id' };
      // The same file can be offered twice, and the person may click in the meantime. Each save of a file waits for the
      // previous one, so that it finds the saved file.
      const saving = Promise.resolve(running.get(id)).then(() => saveNew(id, request, method));
      running.set(id, saving);
      const result = await saving;
      if (running.get(id) === saving) running.delete(id);
      return result;
    },

    async saveAs(request: Request): Promise<DownloadSaveResult> {
      const id = safeMessageId(request?.messageId);
      if (!id) return { saved: false, error: 'bad message id' };
      try {
        // Checked first, so that the person isn't asked where to save a file that can't be downloaded.
        const address = allowedAddress(request);
        const suggested = join(host.downloadsFolder(), safeFileName(request?.name, 'datei'));
        const path = await host.askWhere(suggested);
        if (!path) return { saved: false };
        const body = await load(address);
        await replaceFile(path, body, 0o644);
        return await finish(id, request, 'user', path);
      } catch (failure) {
        return { saved: false, error: reasonOf(failure) };
      }
    },

    async lookup(ids: unknown): Promise<Record<string, SavedDownload>> {
      const asked = Array.isArray(ids) ? ids.slice(0, 200).map(String) : [];
      const found = await Promise.all(asked.map(async (id) => [id, await savedFor(id)] as const));
      return Object.fromEntries(found.filter((entry): entry is [string, SavedDownload] => entry[1] !== null));
    },
  };
}
