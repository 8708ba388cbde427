import { useSyncExternalStore } from 'react';
import { Listeners } from '../listeners';

interface Entry {
  keys: readonly unknown[];
  at: number;
}

const entries = new Map<string, Entry>();
const loading = new Map<string, Promise<void>>();
const listeners = new Listeners('pseudonym key');

interface EnsureOptions {
  force?: boolean;
  minAgeMs?: number;
}

/** The organisations' pseudonym keys (personal details and their placeholders), loaded once for all views. */
export const pseudonymKeyCache = {
  ensure(org: string, load: () => Promise<readonly unknown[]>, options: EnsureOptions = {}): Promise<void> {
    const { force = false, minAgeMs = Number.POSITIVE_INFINITY } = options;
    const entry = entries.get(org);
    const running = loading.get(org);
    if (running && !force) return running;
    if (entry && !force && Date.now() - entry.at < minAgeMs) return Promise.resolve();
    const work = load()
      .then((keys) => {
        // A forced load may have replaced this one.
        if (loading.get(org) !== work) return;
        entries.set(org, { keys, at: Date.now() });
        listeners.notify();
      })
      .finally(() => {
        if (loading.get(org) === work) loading.delete(org);
      });
    loading.set(org, work);
    return work;
  },
  /** Called when the person signs out, since each person sees different pseudonym keys. */
  clear(): void {
    entries.clear();
    loading.clear();
    listeners.notify();
  },
};

/** Returns the organisation's pseudonym keys, or null until they have been loaded. */
export const usePseudonymKeys = <K>(org: string | null | undefined): readonly K[] | null =>
  useSyncExternalStore(listeners.subscribe, () => ((org && entries.get(org)?.keys) || null) as readonly K[]);
