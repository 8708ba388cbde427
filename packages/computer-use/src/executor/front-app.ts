import type { SnapshotApp } from '../desktop/snapshot';
import { isTerminal } from '../guards/input-guard';
import { PLATFORM } from '../platform';
import { desktopTools } from '../tools/all-tools';

/** The terminal in front, by name: what goes there runs as a command. The input tools refuse an unreadable screen. */
export async function terminalInFront(): Promise<string | null> {
  const front = await desktopTools.screenSnapshot().then(
    (snapshot) => snapshot.front,
    () => null,
  );
  return isTerminal(front, PLATFORM) ? nameOf(front) : null;
}

const nameOf = (app: SnapshotApp | null): string => app?.name || app?.bundle || 'Terminal';
