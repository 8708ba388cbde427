import { useRef } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { SshKey } from '@/lib/api/ssh-keys';
import { getApi } from '@/store/state';

/** Returns a function that changes an agent's key. After a lost response, it first checks if the change was made. */
export function useKeyChange(agentId: string) {
  const lost = useRef(false);
  return async (happened: (key: SshKey) => boolean, change: () => Promise<SshKey>): Promise<SshKey> => {
    const now = lost.current ? (await getApi()!.getSshKey(agentId)).ssh_key : null;
    if (now && happened(now)) return now;
    try {
      return await change();
    } catch (failure) {
      if (!toApiError(failure).refused) lost.current = true;
      throw failure;
    }
  };
}
