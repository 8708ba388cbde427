import { useMemo } from 'react';
import { useStore } from '@/store/state';
import type { PendingSend } from '@/store/types';

/** The person's own messages that the service hasn't confirmed in this place. */
export function usePendingOf(channelId: string | undefined, threadRootId: string | null): PendingSend[] {
  const pending = useStore((state) => state.pending);
  return useMemo(
    () =>
      pending.filter(
        (entry) => entry.channelId === channelId && (entry.threadRootId || null) === threadRootId,
      ),
    [pending, channelId, threadRootId],
  );
}
