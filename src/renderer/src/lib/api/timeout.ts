import { TIMED_OUT_TEXT } from './api-error';

/** How long a request waits for its response. A dead connection can otherwise stay unnoticed for many minutes. */
export const RESPONSE_TIMEOUT_MS = 60_000;
/** How long the rest of a response may take once it has begun. A large one takes long on a slow connection. */
const LONG_TIMEOUT_MS = 300_000;

export interface TimeoutOptions {
  signal?: AbortSignal;
  /** How long the request waits for its response, or for progress of its upload, in ms. */
  timeoutMs?: number;
}

/** For requests in which the service waits for something else: an agent, a machine, another server or a person. */
export const LONG_TIMEOUT: TimeoutOptions = { timeoutMs: LONG_TIMEOUT_MS };

/** The name of the abort reason after a timeout, the same as with `AbortSignal.timeout`. */
const TIMED_OUT = 'TimeoutError';

export const isTimeout = (signal: AbortSignal): boolean => signal.reason?.name === TIMED_OUT;

export interface TimeoutControl {
  /** Aborted on a timeout, or when the caller's signal is aborted. */
  signal: AbortSignal;
  /** Restarts the timeout, because the upload has progressed or the request is repeated. */
  heard: () => void;
  /** Extends the timeout, because the response has begun. */
  answering: () => void;
}

/** Runs `act` with a timeout that it can restart and extend. */
export async function withTimeout<Result>(
  { signal, timeoutMs = RESPONSE_TIMEOUT_MS }: TimeoutOptions,
  act: (hearing: TimeoutControl) => Promise<Result>,
): Promise<Result> {
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = (ms: number) => {
    clearTimeout(timer);
    timer = setTimeout(() => silence.abort(new DOMException(TIMED_OUT_TEXT, TIMED_OUT)), ms);
  };
  wait(timeoutMs);
  try {
    return await act({
      signal: signal ? AbortSignal.any([signal, silence.signal]) : silence.signal,
      heard: () => wait(timeoutMs),
      answering: () => wait(LONG_TIMEOUT_MS),
    });
  } finally {
    clearTimeout(timer);
  }
}
