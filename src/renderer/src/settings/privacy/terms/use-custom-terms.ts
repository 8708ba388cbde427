import { useState, useSyncExternalStore } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { onPseudoTermsChanged, pseudoTermsVersion } from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

type Terms = readonly CustomTerm[];

/** Loads an organisation's own terms. They are null while loading and after a failure. */
export function useCustomTerms(orgId: string) {
  const [items, setItems] = useState<Terms | null>(null);
  const [error, setError] = useState<unknown>();

  // Reloads after every change to terms: other views add some too, and after a lost response only the service knows the
  // result.
  const version = useSyncExternalStore(onPseudoTermsChanged, pseudoTermsVersion);
  const { load, overtake } = useLoad(`${orgId} ${version}`, async (isLatest) => {
    setError(undefined);
    try {
      const loaded = (await getApi()?.listPrivacyEntities(orgId)) ?? [];
      if (isLatest()) setItems(loaded);
    } catch (failure) {
      if (!isLatest()) return;
      // An older service has no such list, and therefore no terms.
      if (toApiError(failure).isMissing) setItems([]);
      else setError(failure);
    }
  });

  return {
    items,
    error,
    load,
    change: (next: (terms: Terms) => Terms) => {
      // A request that is still running may return a list without this change, so its result is ignored.
      overtake();
      setItems((now) => now && next(now));
    },
  };
}

export type CustomTerms = ReturnType<typeof useCustomTerms>;
