import { Refusal } from '../refusal';

export interface SnapshotApp {
  pid: number;
  name: string | null;
  /** On Windows the program's file name. */
  bundle: string | null;
  /** Windows only. */
  cls?: string;
  /** Windows only. */
  title?: string;
}

export interface SnapshotWindow extends SnapshotApp {
  /** 0 for ordinary windows. */
  layer: number;
  /** From 0 to 1; missing when the system gives none. */
  alpha?: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** What is on the screen right now, front to back, in screen points. */
export interface ScreenSnapshot {
  front: SnapshotApp | null;
  windows: SnapshotWindow[];
}

/** What a program has read of the screen; input is refused when that is nothing. */
export function snapshotOf(answer: unknown): ScreenSnapshot {
  const { front, windows } = (answer ?? {}) as Partial<ScreenSnapshot>;
  if (!Array.isArray(windows)) throw new Refusal('leer', 'empty');
  return { front: front ?? null, windows };
}
