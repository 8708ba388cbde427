import { IS_WIN } from '../platform';
import { macActions } from './mac';
import type { ScreenSnapshot } from './snapshot';
import { windowsActions } from './windows';

/** The hands on this computer. */
export const system = IS_WIN ? windowsActions : macActions;

export async function screenSnapshot(): Promise<ScreenSnapshot> {
  try {
    return await system.snapshot();
  } catch (error) {
    throw new Error(`Bildschirm nicht prüfbar: ${(error as Error).message}`);
  }
}
