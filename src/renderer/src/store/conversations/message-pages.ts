import { ApiError, UNREADABLE } from '@/lib/api/api-error';
import type { MessagePage } from '@/lib/api/start-paths';
import type { ReadList } from '@/lib/api/transport';
import type { Message } from '@/lib/records/messages';
import { getApi, getState } from '../state';
import type { MessageList } from '../types';
import { mergeMessages, putList } from './message-lists';

export const PAGE_SIZE = 50;

/** Returns the time of the oldest message. Messages without a readable time come first in the list and are skipped. */
export const oldestTime = (messages: Message[]) => messages.find((message) => message.created_at)?.created_at;

const isTopLevel = (message: Message) => !message.thread_root_id;

/**
 * Loads the next page of top-level messages. The service's pages also contain thread replies, so a page with only
 * replies has to be skipped. Otherwise, the list would end there.
 */
export async function loadPage(channelId: string, place: Pick<MessagePage, 'before' | 'after'>) {
  for (let from = place; ; ) {
    const page: ReadList<Message> = await getApi()!.listMessages(channelId, { ...from, limit: PAGE_SIZE });
    const answer = mergeMessages(page, []);
    const items = answer.filter(isTopLevel);
    const more = answer.length + (page.dropped ?? 0) >= PAGE_SIZE;
    const next = place.after ? { after: answer.at(-1)?.created_at } : { before: oldestTime(answer) };
    const moved = next.after !== from.after || next.before !== from.before;
    if (items.length > 0 || !more || !moved) {
      // If none of the messages can be read, the channel must not appear to be empty.
      if (items.length === 0 && page.dropped && from === place && !place.before && !place.after) {
        throw new ApiError(UNREADABLE, 'unreadable answer');
      }
      return { items, more: more && moved };
    }
    from = next;
  }
}

/** Loads a message with up to `side` messages before and after it. Returns null if the channel doesn't contain it. */
export async function loadAround(channelId: string, messageId: string, side: number) {
  const answer: ReadList<Message> = await getApi()!.listMessages(channelId, {
    around: messageId,
    limit: side,
  });
  const fullSide = side - (answer.dropped ?? 0);
  const all = mergeMessages(answer, []);
  const at = all.findIndex((message) => message.id === messageId && isTopLevel(message));
  if (at < 0) return null;
  return {
    items: all.filter(isTopLevel),
    hasMore: at >= fullSide,
    hasNewer: all.length - at - 1 >= fullSide,
  };
}

/** Marks the list as loading and no longer outdated. If it becomes outdated during the load, `endLoad` keeps that. */
export const beginLoad = (channelId: string) =>
  putList('lists', channelId, {
    items: [],
    hasMore: true,
    ...getState().lists[channelId],
    loading: true,
    stale: false,
    error: null,
  });

export function endLoad(
  channelId: string,
  loaded: Pick<MessageList, 'items' | 'hasMore' | 'hasNewer'>,
): void {
  const stale = getState().lists[channelId]?.stale;
  putList('lists', channelId, { ...loaded, loading: false, error: null, ...(stale && { stale }) });
}
