import { canDraw } from 'bolm-ui/picture';
import type { Attachment } from '@/lib/records/messages';
import { resolveAssetUrl } from '@/store/sending/attachments';

const FULL_IMAGE_MAX_BYTES = 1_500_000;

/** Returns the URL to load. A message's only picture is shown large, so it is loaded in full size if small enough. */
export function tileSource(picture: Attachment, alone: boolean): string {
  const { preview_url, url, thumbnail_url, size = 0, width, height } = picture;
  if (preview_url) return preview_url;
  const small = size <= FULL_IMAGE_MAX_BYTES && canDraw(width ?? 0, height ?? 0);
  const full = !thumbnail_url || (alone && small);
  return resolveAssetUrl(full ? url : thumbnail_url);
}
