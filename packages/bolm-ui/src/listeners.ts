/** A set of listeners. If one of them throws, the others are still called. */
export class Listeners<Args extends unknown[] = []> {
  private readonly all = new Set<(...args: Args) => void>();

  /** `name` identifies the listeners in the log when one of them fails. */
  constructor(private readonly name: string) {}

  /** Adds a listener. Returns the unsubscribe function. */
  readonly subscribe = (listener: (...args: Args) => void): (() => void) => {
    this.all.add(listener);
    return () => void this.all.delete(listener);
  };

  notify(...args: Args): void {
    for (const listener of [...this.all]) {
      try {
        listener(...args);
      } catch (error) {
        console.error(`[bolm] ${this.name} listener`, error);
      }
    }
  }
}
