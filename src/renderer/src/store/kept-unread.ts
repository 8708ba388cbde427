import { setBadgeCount } from './badge';
import { getApi } from './state';

type RootId = string | null | undefined;

interface Place {
  channelId: string | null;
  threadRootId: string | null;
}

/**
 * Conversations that the person marked unread while looking at them: the page must not mark them read
 * again by itself.
 */
export class KeptUnread {
  private readonly places = new Map<string, Place>();

  private key = (channelId: string, threadRootId: RootId) => `${channelId}:${threadRootId || ''}`;

  get size(): number {
    return this.places.size;
  }

  hold(channelId: string, threadRootId?: RootId): void {
    this.places.set(this.key(channelId, threadRootId), { channelId, threadRootId: threadRootId || null });
  }

  has(channelId: string | null | undefined, threadRootId?: RootId): boolean {
    return Boolean(channelId) && this.places.has(this.key(channelId!, threadRootId));
  }

  release(channelId: string, threadRootId?: RootId): void {
    this.places.delete(this.key(channelId, threadRootId));
  }

  /** Drops all but the conversation in view. */
  keep(view: Place): void {
    for (const [key, place] of this.places) {
      const inView = place.threadRootId
        ? place.threadRootId === view.threadRootId
        : place.channelId === view.channelId;
      if (!inView) this.places.delete(key);
    }
  }

  clear(): void {
    this.places.clear();
  }
}

export const keptUnread = new KeptUnread();

/** Nobody waits for it: the counts shown are set already, and a failure is made good by the next load. */
export function markConversationRead(channelId: string, threadRootId?: RootId): void {
  getApi()
    ?.markRead(channelId, threadRootId)
    .then((unread) => {
      if (unread !== undefined) setBadgeCount(unread);
    })
    .catch(() => {});
}
