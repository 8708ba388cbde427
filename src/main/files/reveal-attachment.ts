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
  /** Lets the system warn before the file is opened. */
  mark: (path: string) => Promise<void>;
  show: (path: string) => void;
};

type Request = Partial<AttachmentRef> | null | undefined;

const running = new Map<string, Promise<RevealAttachmentResult>>();

/** Shows the saved copy in its folder; without one, the attachment is saved first. */
export function revealAttachment(request: Request, host: RevealHost): Promise<RevealAttachmentResult> {
  const address = String(request?.url ?? '');
  // Who sees nothing come on a slow line asks again, and wants one copy all the same.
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
