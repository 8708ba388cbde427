import { getState, setState } from './state';
import type { AppState } from './types';

/** A change, ready to be made again: hands back the very same value where it changes nothing. */
export type Change<T> = (value: T) => T;

/**
 * Makes every change of a part of the state, and notes those made while the service is asked for it. The answer may be
 * older than all of them, or than none: made again on top of it, nothing is lost, and a count that went from 0 to 1 and
 * back stays at 0.
 */
export class Journal<Key extends keyof AppState> {
  private readonly open = new Set<Change<AppState[Key]>[]>();

  constructor(private readonly key: Key) {}

  /** `again` makes the change on top of an answer, which may hold it already. */
  change(change: Change<AppState[Key]>, again = change): void {
    for (const changes of this.open) changes.push(again);
    const value = getState()[this.key];
    const next = change(value);
    if (next !== value) setState({ [this.key]: next } as Pick<AppState, Key>);
  }

  /** From now on; `end` must follow. */
  begin() {
    const changes: Change<AppState[Key]>[] = [];
    this.open.add(changes);
    return {
      over: (answer: AppState[Key]) => changes.reduce((value, change) => change(value), answer),
      end: () => void this.open.delete(changes),
    };
  }
}
