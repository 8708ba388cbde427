/*
 * Keeps the account's newest data export in React state. It loads the list once, polls while that
 * export is pending or running, and lets the caller request another. The load, the polling and the
 * request all write the same record, so guards keep late answers from replacing newer ones.
 */
import { useEffect, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { DataExport } from '@/lib/records/account';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

const POLL_MS = 3000;

const isUnderWay = (record: DataExport | null) =>
  record?.status === 'pending' || record?.status === 'running';

/** Loads the latest export of the account's data, and can request a new one. */
export function useDataExport() {
  const [latest, setLatest] = useState<DataExport | null>(null);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const [unavailable, setUnavailable] = useState(false);
  const underWay = isUnderWay(latest);

  const { overtake } = useLoad(null, async (isLatest) => {
    try {
      const [first] = await getApi()!.listExports();
      if (isLatest()) setLatest(first ?? null);
    } catch (failure) {
      if (isLatest()) setUnavailable(toApiError(failure).isMissing);
    }
  });

  // Depends on the boolean, not on the record, so a change from pending to running keeps the same
  // interval. Once the export is finished or gone, the cleanup stops it.
  useEffect(() => {
    if (!underWay) return;
    // Clearing the interval can't recall a request that is already running; this flag makes its
    // answer count for nothing.
    let ended = false;
    const look = async () => {
      const list = await getApi()
        ?.listExports()
        .catch(() => null);
      // After a failed request, the last known state stays until the next request.
      if (list && !ended) setLatest(list[0] ?? null);
    };
    const timer = setInterval(() => void look(), POLL_MS);
    return () => {
      ended = true;
      clearInterval(timer);
    };
  }, [underWay]);

  /** Requests a new export. Resolves to whether that worked. */
  const request = async (): Promise<boolean> => {
    setBusy(true);
    setError('');
    try {
      const made = await getApi()!.createExport();
      // Comes before the new record is stored, so that a first load still under way can't
      // overwrite it with an older list.
      overtake();
      setLatest(made);
      return true;
    } catch (reason) {
      const failure = toApiError(reason);
      if (failure.isMissing) setUnavailable(true);
      // The limit has its own text; other failures are told apart by whether the server lacks the
      // feature.
      if (failure.code === 'too_many_exports') setError(translate('data.tooMany'));
      else setError(translate(failure.isMissing ? 'data.unavailable' : 'data.error'));
      return false;
    } finally {
      setBusy(false);
    }
  };

  return { latest, underWay, busy, error, unavailable, request };
}

export type DataExportState = ReturnType<typeof useDataExport>;
