import { TIMED_OUT_TEXT } from './api-error';

/** A line can be neither alive nor dead for many minutes: after such a silence it counts as broken. */
export const PATIENCE_MS = 60_000;
/**
 * For what the service can't answer alone: an agent writes, a machine starts, another server or a person is asked. And
 * for the rest of an answer that has begun, as a large one takes its time on a slow line.
 */
export const LONG_PATIENCE_MS = 300_000;

/** What a signal names that fired for a silence, as `AbortSignal.timeout` does. */
const TIMED_OUT = 'TimeoutError';

export const isTimeout = (signal: AbortSignal): boolean => signal.reason?.name === TIMED_OUT;

/** Its signal fires as the given one does, and when no answer has begun for so long. */
export async function whileHeard<Result>(
  patience: number,
  signal: AbortSignal | undefined,
  act: (signal: AbortSignal, begun: () => void) => Promise<Result>,
): Promise<Result> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = (limit: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new DOMException(TIMED_OUT_TEXT, TIMED_OUT)), limit);
  };
  wait(patience);
  try {
    return await act(signal ? AbortSignal.any([signal, silence.signal]) : silence.signal, () =>
      wait(LONG_PATIENCE_MS),
    );
  } finally {
    clearTimeout(timer);
  }
}
