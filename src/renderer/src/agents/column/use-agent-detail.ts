import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentDetail } from '@/lib/records/agents';
import { getApi } from '@/store/state';

/** The agent's whole record. While it is loaded again the old one stays. */
export function useAgentDetail(agentId: string) {
  const [detail, setDetail] = useState<AgentDetail | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const load = useRef(0);

  const reload = useCallback(async () => {
    load.current += 1;
    const mine = load.current;
    setLoadError(null);
    try {
      const answer = await getApi()!.getAgent(agentId);
      if (mine === load.current) setDetail(answer);
    } catch (failure) {
      if (mine === load.current) setLoadError(toApiError(failure));
    }
  }, [agentId]);

  useEffect(() => {
    void reload();
    return () => {
      load.current += 1;
    };
  }, [reload]);

  const merge = useCallback(
    (fields: Partial<AgentDetail>) => setDetail((record) => record && { ...record, ...fields }),
    [],
  );
  return { detail, loadError, reload, merge };
}
