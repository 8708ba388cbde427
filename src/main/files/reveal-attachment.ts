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

/** Shows the saved copy in its folder; without one, the attachment is saved first. */
export async function revealAttachment(
  request: Partial<AttachmentRef> | null | undefined,
  { apiBase, fetch, saves, downloadsFolder, mark, show }: RevealHost,
): Promise<RevealAttachmentResult> {
  const address = String(request?.url ?? '');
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
