import { useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { useStore } from '@/store/state';
import type { PendingSend } from '@/store/types';

/** Returns the person's messages in this place that the service hasn't confirmed yet. */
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

/** Excludes messages spoken in a call, because the person may be reading older messages when they are sent. */
const isWritten = ({ failed, meta }: PendingSend) => !failed && meta?.via !== 'voice';

/**
 * Calls `onSend` for each message that the person sends, including retries. It isn't called when a message has been
 * delivered: by then, the person may be reading older messages.
 */
export function useOnSend(pending: readonly PendingSend[], onSend: () => void): void {
  const underWay = useRef<ReadonlySet<string>>(undefined);
  const onNewSend = useEffectEvent(onSend);
  useLayoutEffect(() => {
    const before = underWay.current;
    const now = new Set(pending.filter(isWritten).map(({ tempId }) => tempId));
    underWay.current = now;
    if (before && [...now].some((tempId) => !before.has(tempId))) onNewSend();
  }, [pending]);
}
