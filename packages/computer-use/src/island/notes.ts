import type { IslandPageNote } from '@shared/ipc/kinds/island';

const SHOWN_MS = 4000;
/** How often to check whether the pointer has left a note. While it is there, the note stays, as it is being read. */
const AGAIN_MS = 1000;
/** The maximum number of notes in the queue. With more, the last ones would be shown long after their event. */
const MOST_WAITING = 3;

export interface PlacedNote extends IslandPageNote {
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
}

/** A queue of short notes. Each is visible for its full time, however long something else is shown in between. */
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

  /** Returns false if too many notes are waiting already. */
  add(note: PlacedNote): boolean {
    if (this.#waiting.length >= MOST_WAITING) return false;
    this.#waiting.push(note);
    return true;
  }

  /** Called after each rendering with whether the current note is visible. */
  seen(inSight: boolean): void {
    if (inSight) this.#timer ??= setTimeout(() => this.#end(), SHOWN_MS);
    else this.#stop();
  }

  /** Removes and returns a note that the person has clicked. */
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
