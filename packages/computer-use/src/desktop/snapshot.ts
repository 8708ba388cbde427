import { setTimeout as wait } from 'node:timers/promises';
import { Refusal } from '../refusal';

/** How often and how soon to look again if no app is in front. */
const MORE_LOOKS = 4;
const LOOK_AGAIN_MS = 50;

export interface SnapshotApp {
  pid: number;
  name: string | null;
  /** The bundle identifier; on Windows, the program's file name. */
  bundle: string | null;
  /** The window's class, on Windows only. */
  cls?: string;
  /** The window's title, on Windows only. */
  title?: string;
}

export interface SnapshotWindow extends SnapshotApp {
  /** The system's own number for the window. */
  id?: number;
  /** 0 for ordinary windows. */
  layer: number;
  /** Opacity from 0 to 1; missing if the system doesn't report it. */
  alpha?: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The windows that are now on the screen, front to back, in screen points. */
export interface ScreenSnapshot {
  front: SnapshotApp | null;
  windows: SnapshotWindow[];
}

/** Validates a snapshot of the screen. Throws if it has no list of windows, so that input is refused. */
export function snapshotOf(answer: unknown): ScreenSnapshot {
  const { front, windows } = (answer ?? {}) as Partial<ScreenSnapshot>;
  if (!Array.isArray(windows)) throw new Refusal('leer', 'empty');
  return { front: front ?? null, windows };
}

/** Takes a snapshot. Looks again if no app is in front: while the person switches apps, there is none for a moment. */
export async function withFrontApp(look: () => Promise<ScreenSnapshot>): Promise<ScreenSnapshot> {
  let snapshot = await look();
  for (let more = MORE_LOOKS; !snapshot.front && more > 0; more--) {
    await wait(LOOK_AGAIN_MS);
    snapshot = await look();
  }
  return snapshot;
}
