import { recordOf } from 'bolm-ui/fields';
import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { AgentSshKey } from '@/lib/api/ssh-keys';
import { getApi } from '@/store/state';

/** An agent's key for git and ssh. While it is loaded again the old one stays. */
export function useAgentSshKey(agentId: string) {
  const [info, setInfo] = useState<AgentSshKey | null>(null);
  const [error, setError] = useState<ApiError | null>(null);
  const [loading, setLoading] = useState(true);
  /** What a change has answered is newer than any load that is still under way. */
  const version = useRef(0);

  const learn = useCallback((next: AgentSshKey) => {
    version.current += 1;
    setLoading(false);
    setError(null);
    setInfo(next);
  }, []);

  const reload = useCallback(async () => {
    version.current += 1;
    const mine = version.current;
    setLoading(true);
    try {
      const answer = await getApi()!.getSshKey(agentId);
      if (mine === version.current) learn(answer);
    } catch (failure) {
      if (mine !== version.current) return;
      setLoading(false);
      setError(toApiError(failure));
    }
  }, [agentId, learn]);

  useEffect(() => {
    void reload();
    const hear = (event: Event) => {
      if (recordOf((event as CustomEvent).detail).agent_id === agentId) void reload();
    };
    window.addEventListener('bolm-ssh-key', hear);
    return () => {
      window.removeEventListener('bolm-ssh-key', hear);
      version.current += 1;
    };
  }, [agentId, reload]);

  /** The service knows no such keys. Of an agent that it doesn't know it speaks in other words. */
  const missing = error?.isMissing === true && error.message === 'Not Found';
  return { info, loading, error, missing, reload, setInfo: learn };
}
