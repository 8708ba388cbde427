import { clockAhead } from '@shared/service-clock';
import { onBump } from 'bolm-ui/bump';
import { useSyncExternalStore } from 'react';

/**
 * Creates a clock that updates every `ms` milliseconds. All its listeners share one timer, which stops without them.
 */
function createClock(ms: number) {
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
      // Without listeners, no timer updates the time.
      if (listeners.size === 0 && Date.now() - now >= ms) now = Date.now();
      return now;
    },
    subscribe(listener: () => void): () => void {
      if (listeners.size === 0) {
        now = Date.now();
        timer = setInterval(read, ms);
        // Timers stop while the computer sleeps and are late in a hidden window, so the time is also updated when the
        // person returns.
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

const second = createClock(1000);
const tenSeconds = createClock(10_000);
const minute = createClock(60_000);
const never = () => () => {};

/** Returns the current time, updated every second while `on` is true. */
export const useTickingNow = (on: boolean): number =>
  useSyncExternalStore(on ? second.subscribe : never, second.now);

/** Returns the current time by the service's clock, for comparisons with times that the service sent. */
export const useServiceTime = (on: boolean): number => useTickingNow(on) - clockAhead();

export const useServiceTime10s = (): number =>
  useSyncExternalStore(tenSeconds.subscribe, tenSeconds.now) - clockAhead();

/** Leaves out expired items. They disappear within ten seconds, without an event from the service. */
export function useStillValid<T extends { expires_at?: string | null }>(all: readonly T[]): T[] {
  const now = useServiceTime10s();
  return all.filter(({ expires_at }) => !expires_at || Date.parse(expires_at) > now);
}

/**
 * Returns a text about a time and updates it every minute: "today" becomes "yesterday" although nothing else changes.
 */
export const useTimeText = (text: () => string): string => useSyncExternalStore(minute.subscribe, text);
