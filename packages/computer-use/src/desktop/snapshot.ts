import { Refusal } from '../refusal';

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
