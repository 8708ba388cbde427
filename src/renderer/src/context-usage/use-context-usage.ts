import { useCallback, useEffect, useState } from 'react';
import { ApiError } from '@/lib/api/api-error';
import { onPageEvent } from '@/lib/page-events';
import type { ContextUsage } from '@/lib/records/conversations';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

type UsageState =
  | { status: 'loading' }
  | { status: 'ready'; agents: readonly ContextUsage[] }
  /** The service has no data about the agents' memory of this conversation. */
  | { status: 'missing' }
  | { status: 'error'; error: unknown };

/** Calls `onChange` when the agents' memory of this conversation or thread may have changed. */
function useContextEvents(channelId: string, threadRootId: string | null, onChange: () => void): void {
  useEffect(
    () =>
      onPageEvent('bolm-context', (place) => {
        const isHere = place?.channelId === channelId && (place.threadRootId || null) === threadRootId;
        if (!place || isHere) onChange();
      }),
    [channelId, threadRootId, onChange],
  );
}

/** Loads how full the agents' memory of a conversation or thread is, and reloads it after changes. */
export function useContextUsage(channelId: string, threadRootId: string | null) {
  const [state, setState] = useState<UsageState>({ status: 'loading' });
  // The values of another conversation must not stay visible while the new ones load.
  // biome-ignore lint/correctness/useExhaustiveDependencies: resets for every conversation and thread
  useEffect(() => setState({ status: 'loading' }), [channelId, threadRootId]);

  const { load: reload } = useLoad(`${channelId} ${threadRootId}`, async (isLatest) => {
    const next = await getApi()!
      .getConversationContext(channelId, threadRootId)
      .then(
        (agents): UsageState => ({ status: 'ready', agents }),
        (error): UsageState =>
          error instanceof ApiError && error.isMissing ? { status: 'missing' } : { status: 'error', error },
      );
    if (!isLatest()) return;
    // If reloading fails, the values already shown stay.
    setState((last) => (next.status === 'error' && last.status === 'ready' ? last : next));
  });
  const changed = useCallback(() => void reload(), [reload]);
  useContextEvents(channelId, threadRootId, changed);
  return { state, reload };
}
