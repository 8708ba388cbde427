import { getApi } from '../state';
import { badgeMoment, setBadgeCount } from './badge';

type RootId = string | null | undefined;

interface Place {
  channelId: string | null;
  threadRootId: string | null;
}

const readKey = (channelId: string, threadRootId: RootId) => `${channelId}:${threadRootId || ''}`;

/**
 * The conversations that the person marked as unread while viewing them. The page must not automatically mark them as
 * read again.
 */
class KeptUnread {
  private readonly places = new Map<string, Place>();

  get size(): number {
    return this.places.size;
  }

  hold(channelId: string, threadRootId?: RootId): void {
    this.places.set(readKey(channelId, threadRootId), { channelId, threadRootId: threadRootId || null });
  }

  has(channelId: string | null | undefined, threadRootId?: RootId): boolean {
    return Boolean(channelId) && this.places.has(readKey(channelId!, threadRootId));
  }

  release(channelId: string, threadRootId?: RootId): void {
    this.places.delete(readKey(channelId, threadRootId));
  }

  /** Removes the conversations that are no longer in view. */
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

const beingRead = new Set<Place>();

/** Returns whether the service is still being told that the conversation was read. Its counts may be too high then. */
export const isBeingRead = (channelId: string, threadRootId: string | null = null): boolean =>
  [...beingRead].some((place) => place.channelId === channelId && place.threadRootId === threadRootId);

/**
 * Tells the service that the conversation was read. Callers needn't wait, because they update the shown counts
 * themselves and the next load corrects a failure.
 */
export async function markConversationRead(channelId: string, threadRootId?: RootId): Promise<void> {
  const place = { channelId, threadRootId: threadRootId || null };
  const asked = badgeMoment();
  beingRead.add(place);
  noteReadChange(channelId, threadRootId);
  const unread = await getApi()
    ?.markRead(channelId, threadRootId)
    .catch(() => undefined);
  beingRead.delete(place);
  setBadgeCount(unread, asked);
}

/** How often each conversation was read or marked as unread. Responses to requests from before a change are stale. */
const readChanges = new Map<string, number>();

export const readVersion = (channelId: string, threadRootId: RootId): number =>
  readChanges.get(readKey(channelId, threadRootId)) ?? 0;

export const noteReadChange = (channelId: string, threadRootId: RootId): void =>
  void readChanges.set(readKey(channelId, threadRootId), readVersion(channelId, threadRootId) + 1);
