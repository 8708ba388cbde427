import {
  attachmentIdFromUrl,
  fileExtension,
  previewKind,
  safeAttachmentId,
  safeFileName,
} from '@shared/attachment-rules';
import type { PreviewFileRequest, PreviewFileResult } from '@shared/bolm-bridge';
import { reasonOf } from './fetch-file';
import { isPdf, type PreviewCache, readPreviewText } from './preview-cache';

type PreviewHost = {
  platform: string;
  apiBase: string;
  cache: PreviewCache;
  /** Opens the system's own preview. Returns false if there is no window to show it on. */
  quickLook: (path: string, title: string) => boolean;
  openPdf: (path: string, title: string) => void;
};

/** Opens a preview or returns the text for one. Never rejects: the result reports a failure. */
export async function previewAttachment(
  request: Partial<PreviewFileRequest> | null | undefined,
  host: PreviewHost,
): Promise<PreviewFileResult> {
  const address = String(request?.url ?? '');
  const id = safeAttachmentId(String(request?.id ?? ''));
  if (!id || attachmentIdFromUrl(address, host.apiBase) !== id)
    return { ok: false, error: 'url not allowed' };
  const name = safeFileName(request?.name);
  const mime = typeof request?.mime === 'string' ? request.mime : null;
  const kind = previewKind({ name, mime }, host.platform);
  if (kind === 'download' || kind === 'image') return { ok: false, mode: kind };
  try {
    // Chromium goes by the file extension: without `.pdf`, a PDF named `scan.html` would open as a web page.
    const cachedName = kind === 'pdf' && fileExtension(name) !== 'pdf' ? `${name}.pdf` : name;
    const path = await host.cache.fill(id, address, cachedName);
    if (kind === 'quicklook') {
      return host.quickLook(path, name) ? { ok: true, mode: kind } : { ok: false, error: 'no window' };
    }
    if (kind === 'pdf') {
      if (!(await isPdf(path))) return { ok: false, mode: 'download' };
      host.openPdf(path, name);
      return { ok: true, mode: kind };
    }
    return { ok: true, mode: kind, ...(await readPreviewText(path)) };
  } catch (failure) {
    return { ok: false, error: reasonOf(failure) };
  }
}
