import { AsyncLocalStorage } from 'node:async_hooks';

const LOOK_MS = 200;

/** Aborts once the action that runs right now may no longer go on, as when the person presses Stop. */
export const interruption = new AsyncLocalStorage<AbortSignal>();

/** Runs an agent's action, or asks the person about it; `halted` is asked all the while and says why it has to end. */
export async function interruptible<T>(
  halted: () => string | null,
  run: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const controller = new AbortController();
  const timer = setInterval(() => {
    const reason = halted();
    if (reason) controller.abort(new Error(reason));
  }, LOOK_MS);
  try {
    return await interruption.run(controller.signal, run, controller.signal);
  } finally {
    clearInterval(timer);
  }
}
