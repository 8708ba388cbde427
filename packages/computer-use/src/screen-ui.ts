import type { SnapshotWindow } from './desktop/snapshot';
import type { ToolOutcome, ToolRequest } from './requests';

/** Agents' hints, questions and cards on the screen: none yet. */
export function registerScreenUiIPC(): void {}

export const screenUiCommand = async (_request: ToolRequest): Promise<ToolOutcome> => ({
  error: 'Hints on the screen are not available on this device. Do not retry.',
});

/** Moves the stage's controls away from where an agent is about to act. */
export async function screenUiDodge(_x: number, _y: number): Promise<void> {}

export function screenUiReset(): void {}

/** Whether the window is the stage and lets a click through at this point. */
export const screenUiPassThrough = (_window: SnapshotWindow, _x: number, _y: number): boolean => false;
