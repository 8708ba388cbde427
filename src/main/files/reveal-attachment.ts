import { lstat } from 'node:fs/promises';
import { safeFileName } from '@shared/attachment-rules';
import type { AttachmentRef, RevealAttachmentResult } from '@shared/bolm-bridge';
import type { AttachmentSaves } from './attachment-saves';
import { type Fetch, fetchFile, reasonOf } from './fetch-file';
import { revealNames } from './reveal-names';
import { createUnderFreeName } from './write-file';

type RevealHost = {
  apiBase: string;
  fetch: Fetch;
  saves: AttachmentSaves;
  downloadsFolder: () => string;
  /** Marks the file as downloaded, so that the system warns before it is opened. */
  mark: (path: string) => Promise<void>;
  show: (path: string) => void;
};

type Request = Partial<AttachmentRef> | null | undefined;

const running = new Map<string, Promise<RevealAttachmentResult>>();

/** Shows the saved copy of an attachment in its folder. Saves one first if there is none. */
export function revealAttachment(request: Request, host: RevealHost): Promise<RevealAttachmentResult> {
  const address = String(request?.url ?? '');
  // Further clicks during a slow download must not save further copies.
  const same = running.get(address);
  if (same) return same;
  const revealing = reveal(address, request, host).finally(() => running.delete(address));
  running.set(address, revealing);
  return revealing;
}

async function reveal(
  address: string,
  request: Request,
  { apiBase, fetch, saves, downloadsFolder, mark, show }: RevealHost,
): Promise<RevealAttachmentResult> {
  if (!address.startsWith(`${apiBase}/`)) return { ok: false, error: 'url not allowed' };
  try {
    const known = saves.find(address);
    if (known && (await lstat(known).catch(() => null))) {
      show(known);
      return { ok: true, path: known, saved: false };
    }
    const body = await fetchFile(fetch, address, { redirects: true });
    const names = revealNames(safeFileName(request?.name, 'datei'), Date.now);
    const path = await createUnderFreeName(downloadsFolder(), names, body);
    await mark(path);
    saves.remember(address, path);
    show(path);
    return { ok: true, path, saved: true };
  } catch (failure) {
    return { ok: false, error: reasonOf(failure) };
  }
}
