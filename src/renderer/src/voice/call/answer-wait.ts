/** An agent that has stopped working without a word won't answer any more … */
const AFTER_WORK_MS = 4000;
/** … and neither will any if none has begun by then. */
const NOBODY_WORKS_MS = 12_000;

/** Whether the person waits for an answer, and how long that makes sense. */
export class AnswerWait {
  waiting = false;
  #posts = 0;
  #anyWorked = false;
  /** The wait is timed anew when this changes. */
  #state = '';
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly onGivenUp: () => void) {}

  /** Begins a wait; gives its number, by which a later one is told from it. */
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

  /** Hears whenever it may have changed whether any agent works. */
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
