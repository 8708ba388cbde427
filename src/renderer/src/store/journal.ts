import { getState, setState } from './state';
import type { AppState } from './types';

/** A change that can be repeated on another value. It returns the same object if it changes nothing. */
export type Change<T> = (value: T) => T;

/**
 * Changes one field of the state. Changes made during a request for this field are recorded and repeated on the
 * response, which may be older than they are.
 */
export class Journal<Key extends keyof AppState> {
  private readonly open = new Set<Change<AppState[Key]>[]>();

  constructor(private readonly key: Key) {}

  /** `again` repeats the change on a response, which may already include it. */
  change(change: Change<AppState[Key]>, again = change): void {
    for (const changes of this.open) changes.push(again);
    const value = getState()[this.key];
    const next = change(value);
    if (next !== value) setState({ [this.key]: next } as Pick<AppState, Key>);
  }

  /** Starts to record changes. The returned `over` repeats them on the response, and `end` must always be called. */
  begin() {
    const changes: Change<AppState[Key]>[] = [];
    this.open.add(changes);
    return {
      over: (answer: AppState[Key]) => changes.reduce((value, change) => change(value), answer),
      end: () => void this.open.delete(changes),
    };
  }
}
