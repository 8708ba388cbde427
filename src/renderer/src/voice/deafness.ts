/** Chunks still arrive that hold what was said before. */
const TAIL_MS = 300;

/** What the person says to another agent by push-to-talk is not meant for those who listen on the page. */
export class Deafness {
  #until = 0;

  readonly set = (on: boolean): void => {
    this.#until = on ? Number.POSITIVE_INFINITY : Date.now() + TAIL_MS;
  };
  readonly holds = (): boolean => Date.now() < this.#until;
}
