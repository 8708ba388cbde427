import { useSyncExternalStore } from 'react';
import { Listeners } from '../listeners';
import type { PseudonymSpan } from './spans';

interface Load {
  work: Promise<void>;
  /** Terms removed while the list is loading. Its response may still contain them. */
  removed: Set<string>;
}

const NONE: ReadonlySet<string> = new Set();
const byOrg = new Map<string, ReadonlySet<string>>();
const loads = new Map<string, Load>();
const listeners = new Listeners('excluded terms');

/** Removes differences in spaces and letter case, so that terms can be compared. */
export const normalizeTerm = (term: string): string => term.replace(/\s+/g, ' ').trim().toLowerCase();

function write(org: string, terms: ReadonlySet<string>): void {
  byOrg.set(org, terms);
  listeners.notify();
}

const of = (org: string | null | undefined) => (org && byOrg.get(org)) || NONE;

/** Terms that an organisation doesn't want replaced, shared by all views of the page. */
export const excludedTermSet = {
  has: (org: string, term: string): boolean => of(org).has(normalizeTerm(term)),
  add(org: string, term: string): void {
    loads.get(org)?.removed.delete(normalizeTerm(term));
    write(org, new Set([...of(org), normalizeTerm(term)]));
  },
  remove(org: string, term: string): void {
    const normalized = normalizeTerm(term);
    loads.get(org)?.removed.add(normalized);
    if (of(org).has(normalized)) write(org, new Set([...of(org)].filter((each) => each !== normalized)));
  },
  /** Loads an organisation's list once. After a failure, the next call retries. */
  sync(org: string, load: () => Promise<readonly string[]>): Promise<void> {
    const running = loads.get(org);
    if (running) return running.work;
    const removed = new Set<string>();
    const work = load().then(
      (terms) => {
        if (loads.get(org)?.work !== work) return;
        write(org, new Set([...of(org), ...terms.map(normalizeTerm).filter((term) => !removed.has(term))]));
      },
      () => {
        if (loads.get(org)?.work === work) loads.delete(org);
      },
    );
    loads.set(org, { work, removed });
    return work;
  },
  /** Called when the person signs out, since the next person may belong to other organisations. */
  clear(): void {
    byOrg.clear();
    loads.clear();
    listeners.notify();
  },
};

export const useExcludedTerms = (org: string | null | undefined): ReadonlySet<string> =>
  useSyncExternalStore(listeners.subscribe, () => of(org));

export const dropExcludedSpans = (
  spans: readonly PseudonymSpan[],
  excluded: ReadonlySet<string>,
): readonly PseudonymSpan[] =>
  excluded.size === 0 ? spans : spans.filter(({ original }) => !excluded.has(normalizeTerm(original)));
