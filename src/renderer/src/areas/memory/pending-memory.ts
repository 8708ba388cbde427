import { openSettings } from '@/ui/window-events';

let pending: string | null = null;

/** Opens the settings on one entry, with its earlier versions. */
export function openMemoryInSettings(id: string): void {
  pending = id;
  openSettings('memory');
}

/** For an effect: a page that is drawn twice before it stands would find nothing the second time. */
export function takePendingMemory(): string | null {
  const id = pending;
  pending = null;
  return id;
}
