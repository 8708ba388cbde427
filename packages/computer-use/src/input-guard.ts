import type { SnapshotApp } from './desktop/snapshot';
import { PLATFORM } from './platform';

/** Whether what is typed into this app runs as a command. Until the rules are here, every app counts as one. */
export function isTerminal(_app: SnapshotApp | null, _platform = PLATFORM): boolean {
  return true;
}

/** Whether these keys paste the clipboard. */
export function isPasteCombo(_keys: unknown, _platform = PLATFORM): boolean {
  return true;
}
