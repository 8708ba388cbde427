import { recordOf } from 'bolm-ui/fields';
import { useEffect, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentSshKey } from '@/lib/api/ssh-keys';
import { onNews } from '@/lib/live-news';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** An agent's key for git and ssh. While it is loaded again the old one stays. */
export function useAgentSshKey(agentId: string) {
  const [info, setInfo] = useState<AgentSshKey | null>(null);
  const [error, setError] = useState<ApiError | null>(null);
  const [loading, setLoading] = useState(true);

  const { load: reload, overtake } = useLoad(agentId, async (isLatest) => {
    setLoading(true);
    try {
      const answer = await getApi()!.getSshKey(agentId);
      if (isLatest()) learn(answer);
    } catch (failure) {
      if (!isLatest()) return;
      setLoading(false);
      setError(toApiError(failure));
    }
  });

  /** What a change has answered is newer than any load that is still under way. */
  const learn = (next: AgentSshKey) => {
    overtake();
    setLoading(false);
    setError(null);
    setInfo(next);
  };

  useEffect(
    () =>
      onNews('bolm-ssh-key', (key) => {
        if (!key || recordOf(key).agent_id === agentId) void reload();
      }),
    [agentId, reload],
  );

  /** The service knows no such keys. Of an agent that it doesn't know it speaks in other words. */
  const missing = error?.isMissing === true && error.message === 'Not Found';
  return { info, loading, error, missing, reload, setInfo: learn };
}
