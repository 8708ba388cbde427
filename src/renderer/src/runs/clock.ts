import { clockAhead } from '@shared/service-clock';
import { onBump } from 'bolm-ui/bump';
import { useSyncExternalStore } from 'react';

/** One timer for everything that follows the same beat, running only while something does. */
function beat(ms: number) {
  let now = Date.now();
  let timer: ReturnType<typeof setInterval> | undefined;
  let endBump = () => {};
  const listeners = new Set<() => void>();
  const read = () => {
    now = Date.now();
    for (const listener of [...listeners]) listener();
  };
  return {
    now(): number {
      // Nobody follows it, so it stands still.
      if (listeners.size === 0 && Date.now() - now >= ms) now = Date.now();
      return now;
    },
    subscribe(listener: () => void): () => void {
      if (listeners.size === 0) {
        now = Date.now();
        timer = setInterval(read, ms);
        // A timer rests while the computer sleeps, and comes late in a hidden window.
        endBump = onBump(read);
      }
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
        if (listeners.size > 0) return;
        clearInterval(timer);
        endBump();
      };
    },
  };
}

const second = beat(1000);
const tenSeconds = beat(10_000);
const minute = beat(60_000);
const never = () => () => {};

/** The time, read every second while `on`. */
export const useTickingNow = (on: boolean): number =>
  useSyncExternalStore(on ? second.subscribe : never, second.now);

/** The same by the service's clock, for what it has dated. */
export const useServiceTime = (on: boolean): number => useTickingNow(on) - clockAhead();

export const useServiceTime10s = (): number =>
  useSyncExternalStore(tenSeconds.subscribe, tenSeconds.now) - clockAhead();

/** What the service ends at a time of its own goes by itself. */
export function useStillValid<T extends { expires_at?: string | null }>(all: readonly T[]): T[] {
  const now = useServiceTime10s();
  return all.filter(({ expires_at }) => !expires_at || Date.parse(expires_at) > now);
}

/** What is said of a time grows old where nothing else changes: "today" is yesterday the next morning. */
export const useTimeText = (text: () => string): string => useSyncExternalStore(minute.subscribe, text);
