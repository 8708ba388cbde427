import { IS_WIN } from '../platform';
import { asRefusal, Refusal } from '../refusal';
import { macActions } from './mac';
import type { ScreenSnapshot } from './snapshot';
import { windowsActions } from './windows';

/** The actions that read and operate the screen, for this computer's operating system. */
export const system = IS_WIN ? windowsActions : macActions;

export async function screenSnapshot(): Promise<ScreenSnapshot> {
  try {
    return await system.snapshot();
  } catch (error) {
    const { message, english } = asRefusal(error);
    throw new Refusal(`Bildschirm nicht prüfbar: ${message}`, `The screen couldn't be checked: ${english}`);
  }
}
