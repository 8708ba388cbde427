import { useCallback, useEffect, useState } from 'react';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { getApi } from '@/store/state';

type Terms = readonly CustomTerm[];
export type ChangeTerms = (change: (terms: Terms) => Terms) => void;

/** An organisation's own terms, null while they load. Without an answer the list is empty. */
export function useCustomTerms(orgId: string) {
  const [terms, setTerms] = useState<Terms | null>(null);
  useEffect(() => {
    let current = true;
    const show = (loaded: Terms) => {
      if (current) setTerms(loaded);
    };
    const asked = getApi()?.listPrivacyEntities(orgId) ?? Promise.resolve([]);
    asked.then(show, () => show([]));
    return () => {
      current = false;
    };
  }, [orgId]);
  const change = useCallback((next: (terms: Terms) => Terms) => setTerms((now) => next(now ?? [])), []);
  return [terms, change] as const;
}
