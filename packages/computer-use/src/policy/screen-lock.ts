import { IS_WIN } from '../platform';
import { Refusal } from '../refusal';
import { worksWhenLocked } from './tools';

let unlocked = new AbortController();

export const isScreenLocked = (): boolean => unlocked.signal.aborted;

/** Returns a signal that aborts when the screen is locked, to end questions that nobody can see any more. */
export const whileUnlocked = (): AbortSignal => unlocked.signal;

export function setScreenLocked(on: boolean): void {
  if (on) unlocked.abort();
  else if (isScreenLocked()) unlocked = new AbortController();
}

const LOCKED_SCREEN_ERROR = new Refusal(
  `Der Bildschirm des ${IS_WIN ? 'Computers' : 'Macs'} ist gesperrt: ` +
    'Klicken, Tippen, Bildschirm und Zwischenablage gehen erst nach dem Entsperren. ' +
    'Dateien lesen/schreiben und Shell-Befehle gehen weiter.',
  'The screen was locked.',
  'Der Bildschirm war gesperrt.',
);

export const lockedScreenBlock = (tool: string): Refusal | null =>
  isScreenLocked() && !worksWhenLocked(tool) ? LOCKED_SCREEN_ERROR : null;
