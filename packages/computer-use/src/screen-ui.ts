import type { ToolOutcome, ToolRequest } from './requests';

/** Agents' hints, questions and cards on the screen: none yet. */
export function registerScreenUiIPC(): void {}

export const screenUiCommand = async (_request: ToolRequest): Promise<ToolOutcome> => ({
  error: 'Hints on the screen are not available on this device. Do not retry.',
});

/** Moves the stage's controls away from where an agent is about to act. */
export async function screenUiDodge(_x: number, _y: number): Promise<void> {}

export function screenUiReset(): void {}
