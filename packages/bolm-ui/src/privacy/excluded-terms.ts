import { useSyncExternalStore } from 'react';
import { Listeners } from '../listeners';
import type { PseudonymSpan } from './spans';

const NONE: ReadonlySet<string> = new Set();
const byOrg = new Map<string, ReadonlySet<string>>();
const loading = new Map<string, Promise<void>>();
const listeners = new Listeners('excluded terms');

const normal = (term: string) => term.trim().toLowerCase();

function write(org: string, terms: ReadonlySet<string>): void {
  byOrg.set(org, terms);
  listeners.tell();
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

export const useExcludedTerms = (org: string | null | undefined): ReadonlySet<string> =>
  useSyncExternalStore(listeners.subscribe, () => of(org));

export const dropExcludedSpans = (
  spans: readonly PseudonymSpan[],
  excluded: ReadonlySet<string>,
): PseudonymSpan[] => spans.filter(({ original }) => !excluded.has(normal(original)));
