import type { IslandPageNote } from '@shared/ipc/kinds/island';

const SHOWN_MS = 4000;
/** A note under the pointer is being read. */
const AGAIN_MS = 1000;
/** More in a row would keep telling of what is long over. */
const MOST_WAITING = 3;

export interface PlacedNote extends IslandPageNote {
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
}

/** Short notes, one after the other. Each has its time in sight, however long something else covers it. */
export class Notes {
  #waiting: PlacedNote[] = [];
  #timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly changed: () => void,
    private readonly isRead: () => boolean,
  ) {}

  get current(): PlacedNote | undefined {
    return this.#waiting[0];
  }

  /** False when there is no room. */
  add(note: PlacedNote): boolean {
    if (this.#waiting.length >= MOST_WAITING) return false;
    this.#waiting.push(note);
    return true;
  }

  /** Told after every drawing. */
  seen(inSight: boolean): void {
    if (inSight) this.#timer ??= setTimeout(() => this.#end(), SHOWN_MS);
    else this.#stop();
  }

  /** Takes the note away because the person follows it. */
  take(id: string): PlacedNote | undefined {
    const note = this.#waiting.find((each) => each.id === id);
    this.#waiting = this.#waiting.filter((each) => each !== note);
    this.#stop();
    return note;
  }

  clear(): void {
    this.#waiting = [];
    this.#stop();
  }

  #end(): void {
    this.#stop();
    if (this.isRead()) {
      this.#timer = setTimeout(() => this.#end(), AGAIN_MS);
      return;
    }
    this.#waiting.shift();
    this.changed();
  }

  #stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}
