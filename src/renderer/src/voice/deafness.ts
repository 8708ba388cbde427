/** How long the microphone is still ignored after push-to-talk, because recorded sound arrives with a delay. */
const TAIL_MS = 300;

/** Makes a dictation or call ignore the microphone while the person speaks to another agent by push-to-talk. */
export class Deafness {
  #until = 0;

  readonly set = (on: boolean): void => {
    this.#until = on ? Number.POSITIVE_INFINITY : Date.now() + TAIL_MS;
  };
  readonly holds = (): boolean => Date.now() < this.#until;
}
