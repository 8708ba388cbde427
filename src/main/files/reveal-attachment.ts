import { lstat } from 'node:fs/promises';
import type { AttachmentRef, RevealAttachmentResult } from '@shared/bolm-bridge';
import type { AttachmentSaves } from './attachment-saves';
import { offeredName, revealNames } from './chosen-name';
import { type Fetch, fetchFile, reasonOf } from './fetch-file';
import { createUnderFreeName } from './write-file';

export type RevealHost = {
  platform: string;
  apiBase: string;
  fetch: Fetch;
  saves: AttachmentSaves;
  downloadsFolder: () => string;
  show: (path: string) => void;
};

/** Shows the saved copy in its folder; without one, the attachment is saved first. */
export async function revealAttachment(
  request: Partial<AttachmentRef> | null | undefined,
  { platform, apiBase, fetch, saves, downloadsFolder, show }: RevealHost,
): Promise<RevealAttachmentResult> {
  const address = String(request?.url ?? '');
  if (!address.startsWith(`${apiBase}/`)) return { ok: false, error: 'url not allowed' };
  try {
    const known = saves.find(address);
    if (known && (await lstat(known).catch(() => null))) {
      show(known);
      return { ok: true, path: known, saved: false };
    }
    const bytes = await fetchFile(fetch, address, { redirects: true });
    const names = revealNames(offeredName(request?.name, platform), Date.now);
    const path = await createUnderFreeName(downloadsFolder(), names, bytes);
    saves.remember(address, path);
    show(path);
    return { ok: true, path, saved: true };
  } catch (failure) {
    return { ok: false, error: reasonOf(failure) };
  }
}
