import { TIMED_OUT_TEXT } from './api-error';

/** A line can be neither alive nor dead for many minutes: after such a silence it counts as broken. */
export const PATIENCE_MS = 60_000;
/** For the rest of an answer that has begun: a large one takes its time on a slow line. */
export const LONG_PATIENCE_MS = 300_000;

export interface Limit {
  signal?: AbortSignal;
  /** How long a silence may last. */
  patience?: number;
}

/** For what the service can't answer alone: an agent writes, a machine starts, another server or a person is asked. */
export const PATIENTLY: Limit = { patience: LONG_PATIENCE_MS };

/** What a signal names that fired for a silence, as `AbortSignal.timeout` does. */
const TIMED_OUT = 'TimeoutError';

export const isTimeout = (signal: AbortSignal): boolean => signal.reason?.name === TIMED_OUT;

export interface Hearing {
  /** Fires as the given one does, and after the silence. */
  signal: AbortSignal;
  /** A sign of life: the silence begins anew. */
  heard: () => void;
  /** The answer has begun. */
  answering: () => void;
}

export async function whileHeard<Result>(
  { signal, patience = PATIENCE_MS }: Limit,
  act: (hearing: Hearing) => Promise<Result>,
): Promise<Result> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new DOMException(TIMED_OUT_TEXT, TIMED_OUT)), ms);
  };
  wait(patience);
  try {
    return await act({
      signal: signal ? AbortSignal.any([signal, silence.signal]) : silence.signal,
      heard: () => wait(patience),
      answering: () => wait(LONG_PATIENCE_MS),
    });
  } finally {
    clearTimeout(timer);
  }
}
