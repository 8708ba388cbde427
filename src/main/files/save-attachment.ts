import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { safeFileName } from '@shared/attachment-rules';
import type { AttachmentRef, SaveFileResult, ShareFileResult } from '@shared/bolm-bridge';
import type { AttachmentSaves } from './attachment-saves';
import { type Fetch, fetchFile, reasonOf } from './fetch-file';
import { replaceFile } from './write-file';

// Shared files are deleted after this time. The program that received one has copied it by then.
const SHARE_KEPT_MS = 60_000;

export type SaveHost = {
  platform: string;
  apiBase: string;
  fetch: Fetch;
  saves: AttachmentSaves;
  downloadsFolder: () => string;
  /** Marks the file as downloaded, so that the system warns before it is opened. */
  mark: (path: string) => Promise<void>;
  askWhere: (suggested: string) => Promise<string | null>;
  /** The folder of downloaded previews. Shared files are stored in it too, because it is emptied at quit. */
  previewFolder: () => string;
  /** Resolves when the system's share menu has closed. */
  share: (path: string) => Promise<void>;
};

type Request = Partial<AttachmentRef> | null | undefined;

export async function saveAttachment(request: Request, host: SaveHost): Promise<SaveFileResult> {
  const address = String(request?.url ?? '');
  if (!address.startsWith(`${host.apiBase}/`)) return { saved: false, error: 'url not allowed' };
  try {
    const suggested = join(host.downloadsFolder(), safeFileName(request?.name, 'datei'));
    const path = await host.askWhere(suggested);
    if (!path) return { saved: false };
    await replaceFile(path, await fetchFile(host.fetch, address, { redirects: true }));
    await host.mark(path);
    host.saves.remember(address, path);
    return { saved: true, path };
  } catch (failure) {
    return { saved: false, error: reasonOf(failure) };
  }
}

export async function shareAttachment(request: Request, host: SaveHost): Promise<ShareFileResult> {
  const address = String(request?.url ?? '');
  if (!address.startsWith(`${host.apiBase}/`)) return { shared: false, error: 'url not allowed' };
  if (host.platform !== 'darwin') return { shared: false, error: 'unsupported' };
  let folder: string | undefined;
  try {
    const body = await fetchFile(host.fetch, address, { redirects: true });
    await mkdir(host.previewFolder(), { recursive: true, mode: 0o700 });
    folder = await mkdtemp(join(host.previewFolder(), 'zavi-bolm-share-'));
    const path = join(folder, safeFileName(request?.name, 'datei'));
    await writeFile(path, body);
    await host.mark(path);
    await host.share(path);
    return { shared: true };
  } catch (failure) {
    return { shared: false, error: reasonOf(failure) };
  } finally {
    if (folder) removeLater(folder);
  }
}

function removeLater(folder: string): void {
  setTimeout(() => {
    rm(folder, { recursive: true, force: true }).catch(() => undefined);
  }, SHARE_KEPT_MS).unref();
}
