import { useEffect, useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { loadRuntimeStatus, type RuntimeField, updateRuntime } from '@/store/agents/runtimes';
import { useStore } from '@/store/state';
import { errorText } from '@/ui/errors';

const STARTING_MS = 2000;

type RuntimeAction = 'start' | 'code' | 'token' | 'json' | 'off';

/** Provides the person's account for a runtime. Only one request can change it at a time. */
export function useRuntimeAccount(field: RuntimeField) {
  const status = useStore((state) => state[field]);
  const [busy, setBusy] = useState<RuntimeAction | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  const isStarting = status?.state === 'starting';

  useEffect(() => void loadRuntimeStatus(field), [field]);
  useEffect(() => {
    if (!isStarting) return;
    const timer = setInterval(() => void loadRuntimeStatus(field), STARTING_MS);
    return () => clearInterval(timer);
  }, [field, isStarting]);

  /** Returns the service's response, or null if the request failed. */
  const run = async (
    action: RuntimeAction,
    ask: (api: ApiClient) => Promise<RuntimeStatus | undefined>,
  ): Promise<{ status: RuntimeStatus | undefined } | null> => {
    if (busy) return null;
    setBusy(action);
    setFailure(null);
    try {
      return { status: await updateRuntime(field, ask) };
    } catch (error) {
      setFailure(errorText(error));
      // The service may have ended a sign-in by itself, or only its response may have got lost.
      if (field === 'codex' || !toApiError(error).refused) await loadRuntimeStatus(field);
      return null;
    } finally {
      setBusy(null);
    }
  };
  const forgive = () => setFailure(null);
  return { field, status, busy, failure, forgive, isStarting: isStarting || busy === 'start', run };
}

export type RuntimeAccount = ReturnType<typeof useRuntimeAccount>;
