import { setTimeout as wait } from 'node:timers/promises';
import { IS_WIN } from '../platform';
import { asRefusal, Refusal } from '../refusal';
import { macActions } from './mac';
import type { ScreenSnapshot } from './snapshot';
import { windowsActions } from './windows';

/** How often and how soon to look again if no app is in front. */
const MORE_LOOKS = 4;
const LOOK_AGAIN_MS = 50;

/** The actions that read and operate the screen, for this computer's operating system. */
export const system = IS_WIN ? windowsActions : macActions;

/** Takes a snapshot. Looks again if no app is in front: while the person switches apps, there is none for a moment. */
export async function screenSnapshot(): Promise<ScreenSnapshot> {
  try {
    let snapshot = await system.snapshot();
    for (let more = MORE_LOOKS; !snapshot.front && more > 0; more--) {
      await wait(LOOK_AGAIN_MS);
      snapshot = await system.snapshot();
    }
    return snapshot;
  } catch (error) {
    const { message, english } = asRefusal(error);
    throw new Refusal(`Bildschirm nicht prüfbar: ${message}`, `The screen couldn't be checked: ${english}`);
  }
}
