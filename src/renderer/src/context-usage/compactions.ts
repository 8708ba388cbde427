import { Listeners } from 'bolm-ui/listeners';
import { showToast } from 'bolm-ui/toast';
import { useSyncExternalStore } from 'react';
import { onNews } from '@/lib/live-news';
import { translate } from '@/lib/texts/translate';
import { compactChannelContext } from '@/store/channels';
import { toastFailure } from '@/ui/use-request';
import './texts';

/** How long agents count as busy without any news. */
const BUSY_MS = 120_000;

interface Compaction {
  channelId: string;
  threadRootId: string | null;
  /** One agent; else all of the conversation. */
  agentId?: string;
}

let running: readonly Compaction[] = [];
const listeners = new Listeners('compactions');

function publish(next: readonly Compaction[]): void {
  running = next;
  listeners.tell();
}

const isBusy = (all: readonly Compaction[], { channelId, threadRootId, agentId }: Compaction) =>
  all.some(
    (one) =>
      one.channelId === channelId &&
      one.threadRootId === threadRootId &&
      (!agentId || !one.agentId || one.agentId === agentId),
  );

/** Tells whether an agent is summing up there, or without one whether any is. */
export function useCompactions(channelId: string, threadRootId: string | null) {
  const all = useSyncExternalStore(listeners.subscribe, () => running);
  return (agentId?: string) => isBusy(all, { channelId, threadRootId, agentId });
}

/**
 * Asks agents to sum up what they remember of a conversation, once: the menu or panel of the press may be gone long
 * before they have, and a second time would be paid for too. The next news of the place ends it.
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
  // After a break of the line nobody says which place has news: the agents may still be at it.
  const stopListening = onNews('bolm-context', (place) => {
    if (place?.channelId === channelId && (place.threadRootId || null) === threadRootId) end();
  });
  showToast({ title: translate('context.compactStarted'), tone: 'info' });
  try {
    await compactChannelContext(channelId, threadRootId, agentId);
  } catch (failure) {
    end();
    toastFailure('context.compactFailed', failure);
  }
}
