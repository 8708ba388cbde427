/*
 * Keeps page pictures in a map and in `localStorage`. Reads try the map first and fill it from
 * storage; writes go to both and limit how many stay stored.
 */
import { isRecord, isText } from 'bolm-ui/fields';
import { PICTURE_PREFIX, readStored, writeStored } from '@/lib/page-storage';

const MOST_KEPT = 40;
/**
 * Ten minutes in milliseconds.
 */
const FRESH_MS = 600_000;

interface PreviewPicture {
  /** A `data:` URL. */
  data: string;
  at: number;
}

const pictures = new Map<string, PreviewPicture>();

/**
 * Missing or broken text gives null. A picture without a numeric time gets 0, so it can be shown
 * but counts as stale.
 */
function parsed(text: string | null): PreviewPicture | null {
  try {
    const value: unknown = JSON.parse(text ?? 'null');
    if (!isRecord(value) || !isText(value.data)) return null;
    return { data: value.data, at: typeof value.at === 'number' ? value.at : 0 };
  } catch {
    return null;
  }
}

export function readPreviewShot(previewId: string): PreviewPicture | null {
  const known = pictures.get(previewId) ?? parsed(readStored(PICTURE_PREFIX + previewId));
  if (known) pictures.set(previewId, known);
  return known;
}

export const isShotFresh = (previewId: string): boolean =>
  Date.now() - (readPreviewShot(previewId)?.at ?? 0) < FRESH_MS;

function storedKeys(): string[] {
  try {
    return Object.keys(localStorage).filter((key) => key.startsWith(PICTURE_PREFIX));
  } catch {
    return [];
  }
}

/** Deletes all pictures, so that the next person who signs in doesn't see them. */
export function forgetPreviewShots(): void {
  // Both places must be emptied, since a picture left in the map would still be returned.
  pictures.clear();
  for (const key of storedKeys()) writeStored(key, null);
}

export function storePreviewShot(previewId: string, data: string): void {
  const picture = { data, at: Date.now() };
  pictures.set(previewId, picture);
  // Removes the own entry first, so replacing a picture doesn't push out another.
  writeStored(PICTURE_PREFIX + previewId, null);
  const keys = storedKeys();
  // Makes room for one more: with 40 others stored, one goes; with 39, none.
  for (const key of keys.slice(0, Math.max(0, keys.length - MOST_KEPT + 1))) writeStored(key, null);
  writeStored(PICTURE_PREFIX + previewId, JSON.stringify(picture));
}
