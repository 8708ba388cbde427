import type { SnapshotWindow } from './desktop/snapshot';

/** Agents' hints, questions and cards on the screen: none yet. */
export function registerScreenUiIPC(): void {}

/** The same for the stage on which agents place hints. */
export async function screenUiDodge(_x: number, _y: number): Promise<void> {}

/** Whether the window is the stage and lets a click through at this point. */
export const screenUiPassThrough = (_window: SnapshotWindow, _x: number, _y: number): boolean => false;
