/** So often in a row a server may end a stream of events without having said anything. */
const PATIENCE = 3;
const FIRST_PAUSE_MS = 1000;
/** A call's answer may come with the next stream. */
const LONGEST_PAUSE_MS = 5000;
const LONGEST_WISH_MS = 60_000;

/**
 * Opens a connection's streams of events again when the server wants it, which may be at once. One that keeps ending
 * them without a message has to wait.
 */
export class StreamPauses {
  #silent = 0;

  /** The server has said something. */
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
