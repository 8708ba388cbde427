/** How long to wait for an answer once the agents have stopped working. */
const AFTER_WORK_MS = 4000;
/** How long to wait for an agent to begin working. */
const NOBODY_WORKS_MS = 12_000;

/** Tracks whether the person is waiting for an answer, and gives up once none can be expected. */
export class AnswerWait {
  waiting = false;
  #posts = 0;
  #anyWorked = false;
  /** Combines the latest wait's number with whether an agent is working. The timeout restarts when this changes. */
  #state = '';
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly onGivenUp: () => void) {}

  /** Begins to wait. Returns a number with which `isLatest` can check whether a later wait has begun. */
  begin(): number {
    this.waiting = true;
    this.#anyWorked = false;
    this.#posts += 1;
    return this.#posts;
  }

  isLatest = (post: number): boolean => post === this.#posts;

  end(): void {
    this.waiting = false;
    clearTimeout(this.#timer);
  }

  /** Must be called whenever an agent may have started or stopped working. */
  watch(working: boolean): void {
    this.#anyWorked ||= working;
    const state = `${this.#posts} ${working}`;
    if (state === this.#state) return;
    this.#state = state;
    clearTimeout(this.#timer);
    if (!this.waiting || working) return;
    const patience = this.#anyWorked ? AFTER_WORK_MS : NOBODY_WORKS_MS;
    this.#timer = setTimeout(() => {
      this.waiting = false;
      this.onGivenUp();
    }, patience);
  }
}
