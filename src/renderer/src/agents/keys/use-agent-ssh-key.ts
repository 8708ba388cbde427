import { recordOf } from 'bolm-ui/fields';
import { useEffect, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentSshKey } from '@/lib/api/ssh-keys';
import { onPageEvent } from '@/lib/page-events';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** Loads an agent's key for Git and SSH. The old key stays while it is reloaded. */
export function useAgentSshKey(agentId: string) {
  const [info, setInfo] = useState<AgentSshKey | null>(null);
  const [error, setError] = useState<ApiError | null>(null);
  const [loading, setLoading] = useState(true);

  const { load: reload, overtake } = useLoad(agentId, async (isLatest) => {
    setLoading(true);
    try {
      const answer = await getApi()!.getSshKey(agentId);
      if (isLatest()) storeInfo(answer);
    } catch (failure) {
      if (!isLatest()) return;
      setLoading(false);
      setError(toApiError(failure));
    }
  });

  /** Stores a loaded or changed key. Loads that are still running are ignored, because they are older. */
  const storeInfo = (next: AgentSshKey) => {
    overtake();
    setLoading(false);
    setError(null);
    setInfo(next);
  };

  useEffect(
    () =>
      onPageEvent('bolm-ssh-key', (key) => {
        if (!key || recordOf(key).agent_id === agentId) void reload();
      }),
    [agentId, reload],
  );

  /** Whether the service doesn't support SSH keys. If only the agent is unknown, the error has another message. */
  const missing = error?.isMissing === true && error.message === 'Not Found';
  return { info, loading, error, missing, reload, setInfo: storeInfo };
}
