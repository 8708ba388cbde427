import { AsyncLocalStorage } from 'node:async_hooks';
import type { Refusal } from './refusal';

const LOOK_MS = 200;
const ENDS_MS = 2000;

/**
 * Holds a function that returns the running action's signal, which aborts when the action must end, as after Stop.
 * Each call of the function first checks for a reason to end, so call it again before each step.
 */
export const interruption = new AsyncLocalStorage<() => AbortSignal>();

/** Runs an agent's action, or a question about it, and aborts it as soon as `halted` returns a reason. */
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
  } catch (error) {
    // Work that was interrupted may fail with an error of its own.
    controller.signal.throwIfAborted();
    throw error;
  } finally {
    clearInterval(timer);
  }
}

/** Rejects soon after an interruption, even if the work itself never ends, such as a read from a disconnected drive. */
export const rejectWhenInterrupted = <T>(signal: AbortSignal, work: Promise<T>): Promise<T> =>
  Promise.race([
    work,
    new Promise<never>((_, fail) =>
      signal.addEventListener('abort', () => setTimeout(() => fail(signal.reason), ENDS_MS)),
    ),
  ]);
