import { useSyncExternalStore } from 'react';
import { Listeners } from './listeners';

let count = 0;
const listeners = new Listeners('refresh');

/** Rings when what the page shows may have grown old: after an absence or a new connection. */
export const signal = {
  bump(): void {
    count += 1;
    listeners.tell();
  },
  subscribe: listeners.subscribe,
};

/** A number that changes with every bump, for pieces that load or tell times by themselves. */
export const useRefreshCount = (): number =>
  useSyncExternalStore(
    signal.subscribe,
    () => count,
    () => count,
  );
