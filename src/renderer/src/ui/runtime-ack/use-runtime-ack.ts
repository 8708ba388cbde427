/*
 * Keeps one organisation's confirmation record together with its load status. Loads and reloads
 * pass through `settle`, while `update` puts in a record that the caller already has. A missing
 * record gets its own status, so callers can tell it from a failed request.
 */
import { useCallback, useEffect, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { RuntimeAck } from '@/lib/api/organisations';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

type Status = 'idle' | 'loading' | 'ready' | 'missing' | 'error';

interface Loaded {
  ack: RuntimeAck | null;
  status: Status;
  error: unknown;
}

/** Loads whether an organisation has confirmed that its agents may use external runtimes. */
export function useRuntimeAck(orgId: string | null | undefined) {
  const [loaded, setLoaded] = useState<Loaded>({
    ack: null,
    status: orgId ? 'loading' : 'idle',
    error: null,
  });
  // Reset immediately, because another organisation's confirmation doesn't apply to this one.
  useEffect(() => setLoaded({ ack: null, status: orgId ? 'loading' : 'idle', error: null }), [orgId]);

  const { load: reload, overtake } = useLoad(orgId, async (isLatest): Promise<RuntimeAck | null> => {
    // Drops the outcome of a load that is no longer the latest, so a slow answer can't replace
    // newer state.
    const settle = (next: (before: Loaded) => Loaded) => {
      if (isLatest()) setLoaded(next);
    };
    if (!orgId) {
      settle(() => ({ ack: null, status: 'idle', error: null }));
      return null;
    }
    // A reload from `ready` stays `ready`, so the shown text doesn't give way to a placeholder.
    settle((before) => ({ ...before, status: before.status === 'ready' ? 'ready' : 'loading', error: null }));
    try {
      const ack = await getApi()!.getRuntimeAck(orgId);
      settle(() => ({ ack, status: 'ready', error: null }));
      return ack;
    } catch (failure) {
      const error = toApiError(failure);
      if (error.isMissing) settle(() => ({ ack: null, status: 'missing', error: null }));
      else settle((before) => ({ ...before, status: 'error', error }));
      return null;
    }
  });

  const update = useCallback(
    (ack: RuntimeAck) => {
      overtake();
      setLoaded({ ack, status: 'ready', error: null });
    },
    [overtake],
  );

  return { ...loaded, reload, update };
}
