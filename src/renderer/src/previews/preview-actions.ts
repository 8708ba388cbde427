import { onPageEvent } from '@/lib/page-events';
import { openUrlExternally } from '@/rich-text/links';
import { getApi } from '@/store/state';

const CHANGED = 'bolm-preview-asked';
/** The ids of previews whose agent was asked to start them again. */
const asked = new Set<string>();

export const isRestartAsked = (previewId: string): boolean => asked.has(previewId);

export function setPreviewRestartAsked(previewId: string, on: boolean): void {
  if (asked.has(previewId) === on) return;
  if (on) asked.add(previewId);
  else asked.delete(previewId);
  window.dispatchEvent(new CustomEvent(CHANGED, { detail: previewId }));
}

export function onRestartAsked(callback: () => void): () => void {
  window.addEventListener(CHANGED, callback);
  return () => window.removeEventListener(CHANGED, callback);
}

/**
 * Restarts a preview. Returns true if the service did so itself. Otherwise its agent has been asked, and the request
 * stays pending until the preview is live or the service reports why not.
 */
export async function requestPreviewRestart(previewId: string): Promise<boolean> {
  let over = false;
  const endNews = onPageEvent('bolm-preview', (told) => {
    const { id, status, status_detail } = told?.data ?? {};
    // After a disconnect, an event without a preview arrives. The restart may have ended in the meantime, so it no
    // longer counts as pending.
    if (told && (id !== previewId || !(status === 'live' || status_detail))) return;
    over = true;
    endNews();
    setPreviewRestartAsked(previewId, false);
  });
  let restored = true;
  try {
    ({ restored } = await getApi()!.restartPreview(previewId));
  } finally {
    if (restored) endNews();
  }
  if (!restored && !over) setPreviewRestartAsked(previewId, true);
  return restored;
}

export async function openPreviewExternally(previewId: string): Promise<void> {
  openUrlExternally(await getApi()!.openPreview(previewId));
}
