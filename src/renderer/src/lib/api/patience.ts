import { TIMED_OUT_TEXT } from './api-error';

/** A line can be neither alive nor dead for many minutes: after such a silence it counts as broken. */
export const PATIENCE_MS = 60_000;
/** For what the service can't answer alone: an agent writes, a machine starts, another server or a person is asked. */
export const LONG_PATIENCE_MS = 300_000;

/**
 * Whoever asks because of a silence has waited already, such as to learn whether a change has happened after all. They
 * do so at once: what begins a moment later is another matter.
 */
let justSilent = false;

/** What a signal names that fired for a silence, as `AbortSignal.timeout` does. */
const TIMED_OUT = 'TimeoutError';

export const isTimeout = (signal: AbortSignal): boolean => signal.reason?.name === TIMED_OUT;

/** Its signal fires as the given one does, and when nothing has been heard for so long. */
export async function whileHeard<Result>(
  patience: number,
  signal: AbortSignal | undefined,
  act: (signal: AbortSignal, heard: () => void) => Promise<Result>,
): Promise<Result> {
  // Who brings a signal has a limit of their own.
  const limit = justSilent && !signal ? patience / 4 : patience;
  const silence = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const heard = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      justSilent = true;
      setTimeout(() => {
        justSilent = false;
      });
      silence.abort(new DOMException(TIMED_OUT_TEXT, TIMED_OUT));
    }, limit);
  };
  heard();
  try {
    return await act(signal ? AbortSignal.any([signal, silence.signal]) : silence.signal, heard);
  } finally {
    clearTimeout(timer);
  }
}

/** The whole text of an answer; each piece is a sign of life, as a large one takes its time on a slow line. */
export async function readText(response: Response, heard: () => void): Promise<string> {
  const pieces = response.body?.getReader();
  const decoder = new TextDecoder();
  let text = '';
  for (let piece = await pieces?.read(); piece && !piece.done; piece = await pieces?.read()) {
    heard();
    text += decoder.decode(piece.value, { stream: true });
  }
  return text + decoder.decode();
}
