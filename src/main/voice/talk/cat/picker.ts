const OPEN_MS = 20_000;
const OUTSIDE_MS = 1500;

/** Whether the list of agents is open. It closes by itself when the person turns away from it. */
export class Picker {
  isOpen = false;
  #late: NodeJS.Timeout | undefined;
  #outside: NodeJS.Timeout | undefined;

  constructor(private readonly changed: () => void) {}

  open(): void {
    this.#rest();
    this.isOpen = true;
    this.#late = setTimeout(() => this.close(), OPEN_MS);
    this.changed();
  }

  /** Answers whether it was open. */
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
