import { useSyncExternalStore } from 'react';
import type { FileItem } from '@/lib/records/files';
import { fileKey } from './file-facts';

/** Files that the page has loaded, shared with the side panel. */

const cache = new Map<string, FileItem>();

export function cacheFiles(files: FileItem[]): void {
  for (const file of files) cache.set(fileKey(file), file);
}

export const cachedFile = (key: string): FileItem | undefined => cache.get(key);

/** The pictures in the list, which the side panel steps through. */
interface ImageGroup {
  keys: string[];
  /** Whether further pages can be loaded. */
  more: boolean;
  loadMore: () => void;
}

const CHANGED = 'bolm-files-group';
export const NO_IMAGES: ImageGroup = { keys: [], more: false, loadMore: () => {} };
let group = NO_IMAGES;

export function publishImageGroup(next: ImageGroup): void {
  group = next;
  window.dispatchEvent(new CustomEvent(CHANGED));
}

function onGroupChanged(callback: () => void): () => void {
  window.addEventListener(CHANGED, callback);
  return () => window.removeEventListener(CHANGED, callback);
}

export const useImageGroup = (): ImageGroup => useSyncExternalStore(onGroupChanged, () => group);
