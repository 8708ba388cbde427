import { useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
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

/** What is said in a call goes out while the person reads. */
const isWritten = ({ failed, meta }: PendingSend) => !failed && meta?.via !== 'voice';

/**
 * Once for each message that the person sends, a retry too. Nothing when one of several arrives: by then the person may
 * have gone to an older place.
 */
export function useSetOut(pending: readonly PendingSend[], onSetOut: () => void): void {
  const underWay = useRef<ReadonlySet<string>>(undefined);
  const tell = useEffectEvent(onSetOut);
  useLayoutEffect(() => {
    const before = underWay.current;
    const now = new Set(pending.filter(isWritten).map(({ tempId }) => tempId));
    underWay.current = now;
    if (before && [...now].some((tempId) => !before.has(tempId))) tell();
  }, [pending]);
}
