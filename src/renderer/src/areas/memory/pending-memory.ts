import { openSettings } from '@/ui/window-events';

let pending: string | null = null;

/** Opens an entry in the settings, where its earlier versions are listed. */
export function openMemoryInSettings(id: string): void {
  pending = id;
  openSettings('memory');
}

/** Call it in an effect, not while rendering: React may render twice, and the second call returns null. */
export function takePendingMemory(): string | null {
  const id = pending;
  pending = null;
  return id;
}
