import { AsyncLocalStorage } from 'node:async_hooks';
import type { Refusal } from '../refusal';
import type { ScreenSnapshot } from './snapshot';

/** The facts checked before an input. The tools check them again when they act. */
interface InputCheck {
  /** The clipboard text that the input may paste. */
  clipboard?: string;
  /** The input was checked as a command for a terminal or a file manager. */
  forTerminal?: boolean;
  /** Set if the person was asked. Returns why the input would now reach something else, or null. */
  elsewhere?(snapshot: ScreenSnapshot): Refusal | null;
}

/** The check for the current input. */
export const inputCheck = new AsyncLocalStorage<InputCheck>();
