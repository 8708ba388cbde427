import { type ApiError, toApiError } from '@/lib/api/api-error';
import { deleteUpload } from './attachments';
import { insertMessage } from './messages';
import { isOwnMessage } from './read-state';
import { RecentIds } from './recent-ids';
import type { Attachment, Message } from './records';
import { getApi, getState, setState } from './state';
import type { PendingSend } from './types';

const TOO_LARGE = 413;

/**
 * Sends whose fate is not known: under way, or failed without a word from the service, which may have stored
 * the message all the same. When the message then turns up, its entry goes, so that it is neither shown nor
 * sent twice.
 */
interface OpenSend {
  /** The newest message known when it was sent: in a loaded page only a later one can be it. */
  after: string | null;
  /** The message, when it came back before the answer did. */
  found?: Message;
  entry: PendingSend;
}

const openSends = new Map<string, OpenSend>();
/** Messages that have already taken an entry with them. */
const settled = new RecentIds();

const dropEntry = (tempId: string) =>
  setState(({ pending }) => ({ pending: pending.filter((entry) => entry.tempId !== tempId) }));

function newestKnown({ channelId, threadRootId }: PendingSend): string | null {
  const { lists, threads } = getState();
  const list = threadRootId ? threads[threadRootId] : lists[channelId];
  if (!list || list.loading || list.hasNewer || list.stale) return null;
  return list.items.at(-1)?.created_at ?? null;
}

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
    if (send.found || !isMessageOf(send.entry, message) || !fits(send)) continue;
    settled.add(message.id);
    send.found = message;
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
    settle(message, ({ after }) => after !== null && message.created_at > after);
  }
}

const newTempId = () => `tmp-${Date.now()}-${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;

/** `tempId` sends a failed entry again, with everything that belonged to it. */
export async function sendMessage(
  channelId: string,
  content: string,
  threadRootId: string | null = null,
  tempId?: string | null,
  attachments?: Attachment[],
  meta?: Record<string, unknown> | null,
): Promise<Message | null> {
  const failed = getState().pending.find((entry) => entry.tempId === tempId && entry.failed);
  // Confirmed or discarded meanwhile, or already on its way again.
  if (tempId && !failed) return null;
  const entry: PendingSend = failed
    ? { ...failed, failed: false }
    : {
        tempId: newTempId(),
        channelId,
        threadRootId,
        content,
        failed: false,
        ...(attachments && { attachments }),
        ...(meta && { meta }),
      };
  setState(({ pending }) => ({
    pending: failed ? pending.map((other) => (other === failed ? entry : other)) : [...pending, entry],
  }));
  const send: OpenSend = { entry, after: openSends.get(entry.tempId)?.after ?? newestKnown(entry) };
  openSends.set(entry.tempId, send);
  try {
    const message = await getApi()!.postMessage(entry.channelId, {
      content: entry.content,
      thread_root_id: entry.threadRootId,
      attachment_ids: entry.attachments?.map((attachment) => attachment.id),
      meta: entry.meta,
    });
    openSends.delete(entry.tempId);
    settled.add(message.id);
    dropEntry(entry.tempId);
    insertMessage(message, { sent: true });
    return message;
  } catch (failure) {
    return sendFailed(send, toApiError(failure));
  }
}

function sendFailed({ entry, found }: OpenSend, failure: ApiError): Message | null {
  const refused = failure.status >= 400 && failure.status < 500;
  if (refused || found) openSends.delete(entry.tempId);
  // The answer got lost, the message did not.
  if (found && !refused) return found;
  const result: PendingSend = {
    ...entry,
    failed: true,
    error: failure.status === TOO_LARGE ? failure.message : undefined,
  };
  setState(({ pending }) => ({
    pending: found
      ? [...pending, result]
      : pending.map((other) => (other.tempId === entry.tempId ? result : other)),
  }));
  return null;
}

export function discardPending(tempId: string): void {
  const entry = getState().pending.find((other) => other.tempId === tempId);
  openSends.delete(tempId);
  for (const attachment of entry?.attachments ?? []) void deleteUpload(attachment.id);
  dropEntry(tempId);
}
