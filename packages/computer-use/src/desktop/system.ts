import { IS_WIN } from '../platform';
import { asRefusal, Refusal } from '../refusal';
import { macActions } from './mac';
import type { ScreenSnapshot } from './snapshot';
import { windowsActions } from './windows';

/** Reads and operates the screen of this computer, in the way that its system needs. */
export const system = IS_WIN ? windowsActions : macActions;

export async function screenSnapshot(): Promise<ScreenSnapshot> {
  try {
    return await system.snapshot();
  } catch (error) {
    const { message, english } = asRefusal(error);
    throw new Refusal(`Bildschirm nicht prüfbar: ${message}`, `The screen couldn't be checked: ${english}`);
  }
}
