import { useSyncExternalStore } from 'react';
import type { PseudonymSpan } from './spans';

const NONE: ReadonlySet<string> = new Set();
const byOrg = new Map<string, ReadonlySet<string>>();
const loading = new Map<string, Promise<void>>();
const listeners = new Set<() => void>();

const normal = (term: string) => term.trim().toLowerCase();

function write(org: string, terms: ReadonlySet<string>): void {
  byOrg.set(org, terms);
  for (const listener of listeners) listener();
}

const of = (org: string | null | undefined) => (org && byOrg.get(org)) || NONE;

/** Values that an organisation keeps as they are, known to every view of the page at once. */
export const excludedTermSet = {
  add(org: string, term: string): void {
    write(org, new Set([...of(org), normal(term)]));
  },
  remove(org: string, term: string): void {
    const gone = normal(term);
    write(org, new Set([...of(org)].filter((each) => each !== gone)));
  },
  /** Loads the list once per organisation; a failed load is tried again at the next call. */
  sync(org: string, load: () => Promise<readonly string[]>): Promise<void> {
    const running = loading.get(org);
    if (running) return running;
    const work = load().then(
      (terms) => write(org, new Set([...of(org), ...terms.map(normal)])),
      () => void loading.delete(org),
    );
    loading.set(org, work);
    return work;
  },
};

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const useExcludedTerms = (org: string | null | undefined): ReadonlySet<string> =>
  useSyncExternalStore(subscribe, () => of(org));

export const dropExcludedSpans = (
  spans: readonly PseudonymSpan[],
  excluded: ReadonlySet<string>,
): PseudonymSpan[] => spans.filter(({ original }) => !excluded.has(normal(original)));
