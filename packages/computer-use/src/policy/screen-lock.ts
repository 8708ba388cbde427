import { IS_WIN } from '../platform';
import { Refusal } from '../refusal';
import { worksWhenLocked } from './tools';

let locked = false;

export const isScreenLocked = (): boolean => locked;

export function setScreenLocked(on: boolean): void {
  locked = on;
}

const LOCKED_SCREEN_ERROR = new Refusal(
  `Der Bildschirm des ${IS_WIN ? 'Computers' : 'Macs'} ist gesperrt: ` +
    'Klicken, Tippen, Bildschirm und Zwischenablage gehen erst nach dem Entsperren. ' +
    'Dateien lesen/schreiben und Shell-Befehle gehen weiter.',
  'The screen was locked.',
);

export const lockedScreenBlock = (tool: string): Refusal | null =>
  locked && !worksWhenLocked(tool) ? LOCKED_SCREEN_ERROR : null;
