import { useState, useSyncExternalStore } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { onPseudoTermsChanged, pseudoTermsVersion } from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

type Terms = readonly CustomTerm[];

/** An organisation's own terms, null while they load or when they could not be loaded. */
export function useCustomTerms(orgId: string) {
  const [items, setItems] = useState<Terms | null>(null);
  const [error, setError] = useState<unknown>();

  // Other places add terms too, and after a lost answer only the service knows.
  const version = useSyncExternalStore(onPseudoTermsChanged, pseudoTermsVersion);
  const { load, overtake } = useLoad(`${orgId} ${version}`, async (isLatest) => {
    setError(undefined);
    try {
      const loaded = (await getApi()?.listPrivacyEntities(orgId)) ?? [];
      if (isLatest()) setItems(loaded);
    } catch (failure) {
      if (!isLatest()) return;
      // An older service has no such list, and so no terms.
      if (toApiError(failure).isMissing) setItems([]);
      else setError(failure);
    }
  });

  return {
    items,
    error,
    load,
    change: (next: (terms: Terms) => Terms) => {
      // A list that was asked for before would take it back.
      overtake();
      setItems((now) => now && next(now));
    },
  };
}

export type CustomTerms = ReturnType<typeof useCustomTerms>;
