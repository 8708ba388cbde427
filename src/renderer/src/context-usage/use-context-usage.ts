import { useCallback, useEffect, useState } from 'react';
import { ApiError } from '@/lib/api/api-error';
import { onNews } from '@/lib/live-news';
import type { ContextUsage } from '@/lib/records/conversations';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

type UsageState =
  | { status: 'loading' }
  | { status: 'ready'; agents: readonly ContextUsage[] }
  /** The service knows nothing of it. */
  | { status: 'missing' }
  | { status: 'error'; error: unknown };

/** Calls when something happened to what agents remember of this place. */
function useContextEvents(channelId: string, threadRootId: string | null, onChange: () => void): void {
  useEffect(
    () =>
      onNews('bolm-context', (place) => {
        const isHere = place?.channelId === channelId && (place.threadRootId || null) === threadRootId;
        if (!place || isHere) onChange();
      }),
    [channelId, threadRootId, onChange],
  );
}

/** What agents hold of a channel, or of one thread, for as long as it is shown. */
export function useContextUsage(channelId: string, threadRootId: string | null) {
  const [state, setState] = useState<UsageState>({ status: 'loading' });
  // What agents hold of another place says nothing about this one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: with every place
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
    // What is shown is worth more than the news that it could not be renewed.
    setState((last) => (next.status === 'error' && last.status === 'ready' ? last : next));
  });
  const changed = useCallback(() => void reload(), [reload]);
  useContextEvents(channelId, threadRootId, changed);
  return { state, reload };
}
