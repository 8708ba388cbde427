import { useCallback } from 'react';
import type { AgentDetail } from '@/lib/records/agents';
import { getApi } from '@/store/state';
import { useLatestLoad } from '@/ui/use-latest-load';

/** Loads the agent's complete record. The old record stays while it is reloaded. */
export function useAgentDetail(agentId: string) {
  const {
    data: detail,
    setData: setDetail,
    failure: loadError,
    load: reload,
  } = useLatestLoad(agentId, () => getApi()!.getAgent(agentId));
  const merge = useCallback(
    (fields: Partial<AgentDetail>) => setDetail((record) => record && { ...record, ...fields }),
    [setDetail],
  );
  return { detail, loadError, reload, merge };
}
