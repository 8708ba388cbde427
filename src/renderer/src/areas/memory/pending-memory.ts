import { openSettings } from '@/ui/window-events';

let pending: string | null = null;

/** Opens an entry in the settings, where its earlier versions are listed. */
export function openMemoryInSettings(id: string): void {
  pending = id;
  openSettings('memory');
}

/** Returns the id of the entry to open, but only once. Call it in an effect, because React may render twice. */
export function takePendingMemory(): string | null {
  const id = pending;
  pending = null;
  return id;
}
