const OPEN_MS = 20_000;
const OUTSIDE_MS = 1500;

/** Opens and closes the list of agents. It closes by itself after a while, or soon if the pointer is elsewhere. */
export class Picker {
  isOpen = false;
  #late: NodeJS.Timeout | undefined;
  #outside: NodeJS.Timeout | undefined;

  constructor(private readonly changed: () => void) {}

  open(isHovered: boolean): void {
    this.#rest();
    this.isOpen = true;
    this.#late = setTimeout(() => this.close(), OPEN_MS);
    this.hovered(isHovered);
    this.changed();
  }

  /** Returns whether the list was open. */
  close(): boolean {
    if (!this.isOpen) return false;
    this.#rest();
    this.isOpen = false;
    this.changed();
    return true;
  }

  hovered(over: boolean): void {
    clearTimeout(this.#outside);
    if (this.isOpen && !over) this.#outside = setTimeout(() => this.close(), OUTSIDE_MS);
  }

  #rest(): void {
    clearTimeout(this.#late);
    clearTimeout(this.#outside);
  }
}
