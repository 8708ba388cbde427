import { RecentIds } from '@/lib/recent-ids';
import type { Attachment, Message } from '@/lib/records/messages';
import { isOwnMessage } from '../message-facts';
import { getState, setState } from '../state';
import type { PendingSend } from '../types';

/**
 * A message that is being sent, or for which no response arrived, so that the service may have stored it. When the
 * stored message appears, the pending entry is removed, so that it is neither shown nor sent twice.
 */
export interface OpenSend {
  /**
   * The time of the newest message known before sending. In a loaded page, only a later message can be this one. Null
   * if that time is unknown, undefined while the message waits for earlier ones and hasn't been sent yet.
   */
  after: string | null | undefined;
  /** Resolves when this attempt and all earlier ones in the conversation have succeeded or failed. */
  over?: Promise<unknown>;
  /** Called when the stored message appears, perhaps before the response to the request. */
  heard?: () => void;
  /** The stored message, if it appeared before the response. */
  found?: Message;
  entry: PendingSend;
}

export const openSends = new Map<string, OpenSend>();

/** The ids of messages that were already matched with a pending entry. */
export const settled = new RecentIds();

export const dropEntry = (tempId: string) =>
  setState(({ pending }) => ({ pending: pending.filter((entry) => entry.tempId !== tempId) }));

/** Returns a promise that resolves when all earlier attempts to send a message to the same conversation have ended. */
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

/** Removes the pending entry of a message that has just arrived. */
export const settleSent = (message: Message): void => settle(message, () => true);

/** Removes the pending entries of messages that a freshly loaded page contains. */
export function settleLoaded(messages: Message[]): void {
  for (const message of messages) {
    settle(message, ({ after }) => typeof after === 'string' && message.created_at > after);
  }
}
