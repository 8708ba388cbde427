import { useSyncExternalStore } from 'react';

let count = 0;
const listeners = new Set<() => void>();

/** Rings when what the page shows may have grown old: after an absence or a new connection. */
export const signal = {
  bump(): void {
    count += 1;
    for (const listener of listeners) listener();
  },
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

/** A number that changes with every bump, for pieces that load or tell times by themselves. */
export const useRefreshCount = (): number =>
  useSyncExternalStore(
    signal.subscribe,
    () => count,
    () => count,
  );
