import { RecentIds } from '@/lib/recent-ids';
import type { Attachment, Message } from '@/lib/records/messages';
import { isOwnMessage } from '../message-facts';
import { getState, setState } from '../state';
import type { PendingSend } from '../types';

/**
 * Sends whose fate is not known: under way, or failed without a word from the service, which may have stored
 * the message all the same. When the message then turns up, its entry goes, so that it is neither shown nor
 * sent twice.
 */
export interface OpenSend {
  /**
   * The newest message known when it was sent: in a loaded page only a later one can be it. Undefined while it waits for
   * its turn, when the service can't have it yet.
   */
  after: string | null | undefined;
  /** When the service has the message or this try has failed, and all before it too. */
  over?: Promise<unknown>;
  /** Tells that the message has come back, while its answer may still be on its way. */
  heard?: () => void;
  /** The message, when it came back before the answer did. */
  found?: Message;
  entry: PendingSend;
}

export const openSends = new Map<string, OpenSend>();

/** Messages that have already taken an entry with them. */
export const settled = new RecentIds();

export const dropEntry = (tempId: string) =>
  setState(({ pending }) => ({ pending: pending.filter((entry) => entry.tempId !== tempId) }));

/** When the latest try in this entry's conversation is over, and with it all before that. */
export const triesBefore = ({ channelId, threadRootId }: PendingSend): Promise<unknown> | undefined =>
  [...openSends.values()].findLast(
    ({ entry, over }) =>
      over && entry.channelId === channelId && (entry.threadRootId || null) === (threadRootId || null),
  )?.over;

function isMessageOf(entry: PendingSend, message: Message): boolean {
  const ids = (attachments?: Attachment[]) => (attachments ?? []).map((attachment) => attachment.id).join();
  return (
    entry.channelId === message.channel_id &&
    (entry.threadRootId || null) === (message.thread_root_id || null) &&
    entry.content === message.content &&
    ids(entry.attachments) === ids(message.attachments)
  );
}

function settle(message: Message, fits: (send: OpenSend) => boolean): void {
  if (openSends.size === 0 || !isOwnMessage(message) || settled.has(message.id)) return;
  for (const [tempId, send] of openSends) {
    if (send.found || send.after === undefined || !isMessageOf(send.entry, message) || !fits(send)) continue;
    settled.add(message.id);
    send.found = message;
    send.heard?.();
    const failed = getState().pending.some((entry) => entry.tempId === tempId && entry.failed);
    if (failed) openSends.delete(tempId);
    dropEntry(tempId);
    return;
  }
}

/** A message has just arrived. */
export const settleSent = (message: Message): void => settle(message, () => true);

/** Messages of a freshly loaded page. */
export function settleLoaded(messages: Message[]): void {
  for (const message of messages) {
    settle(message, ({ after }) => typeof after === 'string' && message.created_at > after);
  }
}
