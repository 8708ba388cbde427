import { AsyncLocalStorage } from 'node:async_hooks';
import type { Refusal } from './refusal';

const LOOK_MS = 200;
const ENDS_MS = 2000;

/**
 * Of the action that runs right now: aborted once it may no longer go on, as when the person presses Stop. Whoever is
 * about to act asks for the signal anew, which looks at once.
 */
export const interruption = new AsyncLocalStorage<() => AbortSignal>();

/** Runs an agent's action, or asks the person about it; `halted` is asked all the while and says why it has to end. */
export async function interruptible<T>(
  halted: () => Refusal | null,
  run: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const controller = new AbortController();
  const look = () => {
    const reason = halted();
    if (reason) controller.abort(reason);
    return controller.signal;
  };
  const timer = setInterval(look, LOOK_MS);
  try {
    return await interruption.run(look, run, controller.signal);
  } finally {
    clearInterval(timer);
  }
}

/** Gives up on work that hasn't ended soon after it was interrupted, as a read from a drive that is gone. */
export const orGiveUp = <T>(signal: AbortSignal, work: Promise<T>): Promise<T> =>
  Promise.race([
    work,
    new Promise<never>((_, fail) =>
      signal.addEventListener('abort', () => setTimeout(() => fail(signal.reason), ENDS_MS)),
    ),
  ]);
