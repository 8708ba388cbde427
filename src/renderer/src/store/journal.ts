/** A change, ready to be made again: hands back the very same value where it changes nothing. */
export type Change<T> = (value: T) => T;

/**
 * Notes what happens to a value while the service is asked for it. The answer may be older than all of that, or
 * than none: done again on top of it, nothing is lost, and a count that went from 0 to 1 and back stays at 0.
 */
export class Journal<T> {
  private readonly open = new Set<Change<T>[]>();

  note(change: Change<T>): void {
    for (const changes of this.open) changes.push(change);
  }

  /** From now on; `end` must follow. */
  begin() {
    const changes: Change<T>[] = [];
    this.open.add(changes);
    return {
      over: (answer: T): T => changes.reduce((value, change) => change(value), answer),
      end: () => void this.open.delete(changes),
    };
  }
}
