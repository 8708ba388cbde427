import { useCallback, useEffect, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { RuntimeAck } from '@/lib/api/organisations';
import { getApi } from '@/store/state';

type Status = 'idle' | 'loading' | 'ready' | 'missing' | 'error';

interface Loaded {
  ack: RuntimeAck | null;
  status: Status;
  error: unknown;
}

/** Whether an organisation has confirmed that its agents may use outside runtimes. */
export function useRuntimeAck(orgId: string | null | undefined) {
  const [loaded, setLoaded] = useState<Loaded>({
    ack: null,
    status: orgId ? 'loading' : 'idle',
    error: null,
  });
  const load = useRef(0);

  const reload = useCallback(async (): Promise<RuntimeAck | null> => {
    load.current += 1;
    const mine = load.current;
    const settle = (next: (before: Loaded) => Loaded) => {
      if (mine === load.current) setLoaded(next);
    };
    if (!orgId) {
      settle(() => ({ ack: null, status: 'idle', error: null }));
      return null;
    }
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
  }, [orgId]);

  useEffect(() => {
    // What another organisation confirmed says nothing about this one.
    setLoaded({ ack: null, status: orgId ? 'loading' : 'idle', error: null });
    void reload();
    return () => {
      load.current += 1;
    };
  }, [orgId, reload]);

  const update = useCallback((ack: RuntimeAck) => {
    load.current += 1;
    setLoaded({ ack, status: 'ready', error: null });
  }, []);

  return { ...loaded, reload, update };
}
