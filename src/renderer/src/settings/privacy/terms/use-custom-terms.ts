import { useCallback, useEffect, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { getApi } from '@/store/state';

type Terms = readonly CustomTerm[];

/** An organisation's own terms, null while they load or when they could not be loaded. */
export function useCustomTerms(orgId: string) {
  const [items, setItems] = useState<Terms | null>(null);
  const [error, setError] = useState<unknown>();
  const lastLoad = useRef(0);

  const load = useCallback(async (): Promise<void> => {
    const number = ++lastLoad.current;
    setError(undefined);
    try {
      const loaded = (await getApi()?.listPrivacyEntities(orgId)) ?? [];
      if (number === lastLoad.current) setItems(loaded);
    } catch (failure) {
      if (number !== lastLoad.current) return;
      // An older service has no such list, and so no terms.
      if (toApiError(failure).isMissing) setItems([]);
      else setError(failure);
    }
  }, [orgId]);
  useEffect(() => {
    void load();
    return () => {
      lastLoad.current += 1;
    };
  }, [load]);

  return {
    items,
    error,
    load,
    change: (next: (terms: Terms) => Terms) => {
      // A list that was asked for before would take it back.
      lastLoad.current += 1;
      setItems((now) => now && next(now));
    },
  };
}

export type CustomTerms = ReturnType<typeof useCustomTerms>;
