import { useRef, useState } from 'react';
import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { getApi } from '@/store/state';
import { toastFailure } from '@/ui/use-request';

/** The result of searching the whole organisation for a value: its pseudonym, or `none`. Null before a search. */
type FoundKey = PseudonymKey | 'none' | null;

export function useKeyLookup(orgId: string) {
  const [found, setFound] = useState<FoundKey>(null);
  const [busy, setBusy] = useState(false);
  const last = useRef(0);

  const settle = (next: FoundKey) => {
    last.current += 1;
    setBusy(false);
    setFound(next);
  };
  const ask = async (value: string): Promise<FoundKey> =>
    (await getApi()!.lookupPseudoKey(orgId, value)) ?? 'none';
  return {
    found,
    busy,
    /** Sets the result, and ignores the response to a search that is still running. */
    set: settle,
    search: async (value: string) => {
      const number = ++last.current;
      setBusy(true);
      try {
        const next = await ask(value);
        if (number === last.current) settle(next);
      } catch (failure) {
        if (number !== last.current) return;
        settle(null);
        toastFailure('privacy.keysSearchFailed', failure);
      }
    },
    /** Repeats the search after the pseudonym that it found was changed. */
    refresh: async (value: string) => settle(await ask(value).catch(() => 'none' as const)),
  };
}
