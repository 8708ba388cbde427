/** Who wants to hear of something. One that fails keeps nothing from the others. */
export class Listeners<Args extends unknown[] = []> {
  private readonly all = new Set<(...args: Args) => void>();

  /** `name` tells in the log whose listener failed. */
  constructor(private readonly name: string) {}

  /** Gives what ends it. */
  readonly subscribe = (listener: (...args: Args) => void): (() => void) => {
    this.all.add(listener);
    return () => void this.all.delete(listener);
  };

  tell(...args: Args): void {
    for (const listener of [...this.all]) {
      try {
        listener(...args);
      } catch (error) {
        console.error(`[bolm] ${this.name} listener`, error);
      }
    }
  }
}
