import { useCallback, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentDetail } from '@/lib/records/agents';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** The agent's whole record. While it is loaded again the old one stays. */
export function useAgentDetail(agentId: string) {
  const [detail, setDetail] = useState<AgentDetail | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);

  const { load: reload } = useLoad(agentId, async (isLatest) => {
    setLoadError(null);
    try {
      const answer = await getApi()!.getAgent(agentId);
      if (isLatest()) setDetail(answer);
    } catch (failure) {
      if (isLatest()) setLoadError(toApiError(failure));
    }
  });

  const merge = useCallback(
    (fields: Partial<AgentDetail>) => setDetail((record) => record && { ...record, ...fields }),
    [],
  );
  return { detail, loadError, reload, merge };
}
