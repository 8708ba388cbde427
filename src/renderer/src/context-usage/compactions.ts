import { Listeners } from 'bolm-ui/listeners';
import { showToast } from 'bolm-ui/toast';
import { useSyncExternalStore } from 'react';
import { onPageEvent } from '@/lib/page-events';
import { translate } from '@/lib/texts/translate';
import { compactChannelContext } from '@/store/conversations/channels';
import { toastFailure } from '@/ui/use-request';
import './texts';

/** How long agents count as summarising a conversation if no event reports that they have finished. */
const BUSY_MS = 120_000;

interface Compaction {
  channelId: string;
  threadRootId: string | null;
  /** Undefined stands for all agents of the conversation. */
  agentId?: string;
}

let running: readonly Compaction[] = [];
const listeners = new Listeners('compactions');

function publish(next: readonly Compaction[]): void {
  running = next;
  listeners.notify();
}

const isBusy = (all: readonly Compaction[], { channelId, threadRootId, agentId }: Compaction) =>
  all.some(
    (one) =>
      one.channelId === channelId &&
      one.threadRootId === threadRootId &&
      (!agentId || !one.agentId || one.agentId === agentId),
  );

/** Returns a function that tells whether the given agent, or any agent, is summarising the conversation. */
export function useCompactions(channelId: string, threadRootId: string | null) {
  const all = useSyncExternalStore(listeners.subscribe, () => running);
  return (agentId?: string) => isBusy(all, { channelId, threadRootId, agentId });
}

/**
 * Asks agents to summarise what they remember of a conversation. Further requests are ignored until they have finished,
 * because each summary costs money.
 */
export async function compactContext(
  channelId: string,
  threadRootId: string | null,
  agentId?: string,
): Promise<void> {
  const own = { channelId, threadRootId, agentId };
  if (isBusy(running, own)) return;
  publish([...running, own]);
  const end = () => {
    clearTimeout(timer);
    stopListening();
    publish(running.filter((one) => one !== own));
  };
  const timer = setTimeout(end, BUSY_MS);
  // Ignore the event without a place that follows a disconnect: the agents may still be summarising.
  const stopListening = onPageEvent('bolm-context', (place) => {
    if (place?.channelId === channelId && (place.threadRootId || null) === threadRootId) end();
  });
  try {
    await compactChannelContext(channelId, threadRootId, agentId);
    showToast({ title: translate('context.compactStarted'), tone: 'info' });
  } catch (failure) {
    end();
    toastFailure('context.compactFailed', failure);
  }
}
