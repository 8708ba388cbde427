/** How many event streams in a row a server may end without a message before it has to wait. */
const PATIENCE = 3;
const FIRST_PAUSE_MS = 1000;
/** The longest pause that the server didn't request. The response to a call may have to wait for the next stream. */
const LONGEST_PAUSE_MS = 5000;
const LONGEST_WISH_MS = 60_000;

/**
 * Reopens the event streams of a connection after the pause that the server requests, which may be none. A server that
 * keeps ending them without a message has to wait longer.
 */
export class StreamPauses {
  #silent = 0;

  /** Called when the server has sent a message. */
  heard = (): void => {
    this.#silent = 0;
  };

  schedule = (reconnect: () => void, wished: number): (() => void) => {
    const pause = this.#silent < PATIENCE ? 0 : FIRST_PAUSE_MS * 2 ** (this.#silent - PATIENCE);
    this.#silent++;
    const own = Math.min(pause, LONGEST_PAUSE_MS);
    const timer = setTimeout(reconnect, Math.max(own, Math.min(wished, LONGEST_WISH_MS)));
    return () => clearTimeout(timer);
  };
}
