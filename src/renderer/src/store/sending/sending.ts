import { ApiError, NO_RESPONSE, toApiError } from '@/lib/api/api-error';
import type { Attachment, Message } from '@/lib/records/messages';
import { currentLoad } from '@/store/conversations/message-lists';
import { insertMessage } from '@/store/conversations/messages';
import {
  dropEntry,
  type OpenSend,
  openSends,
  settled,
  settleLoaded,
  triesBefore,
} from '@/store/conversations/open-sends';
import { getApi, getBridge, getState, setState } from '../state';
import type { PendingSend } from '../types';
import { deleteUpload } from './attachments';

const TOO_LARGE = 413;
/** How long to wait for a response. Later messages wait too, and a broken connection can stay unnoticed for minutes. */
const PATIENCE_MS = 30_000;
/** How many newer messages are searched for one that may have been stored although its response was lost. */
const LOOK_BACK = 100;

function newestKnown({ channelId, threadRootId }: PendingSend): string | null {
  const { lists, threads, channels } = getState();
  const list = threadRootId ? threads[threadRootId] : lists[channelId];
  // An incomplete list doesn't tell which message is the newest. The person may write before it has loaded.
  if (!list || list.loading || list.hasNewer || list.stale || list.error) {
    return channels.find(({ id }) => id === channelId)?.last_message_at ?? null;
  }
  // In an empty conversation, every message that appears is newer.
  return list.items.at(-1)?.created_at ?? '';
}

/** Returns the message's own context, which the person may have left. If none was chosen yet, the service decides. */
const contextOf = ({ orgId }: PendingSend) =>
  getApi()?.contextHeaderValue() === undefined ? undefined : orgId;

const newTempId = () => `tmp-${Date.now()}-${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;

/** Shows a message that a retry found on the service, unless it is older than the loaded part of the list. */
function showFound(message: Message): Message {
  const { lists, threads } = getState();
  const list = message.thread_root_id ? threads[message.thread_root_id] : lists[message.channel_id];
  const oldest = list?.items[0]?.created_at;
  if (oldest ? oldest < message.created_at : !list?.hasMore) insertMessage(message, { sent: 'reloaded' });
  return message;
}

/** Treats a failed search for a stored message like a lost response. The service hasn't refused the message itself. */
function notLookedFor(failure: unknown): never {
  throw new ApiError(NO_RESPONSE, toApiError(failure).message);
}

/**
 * Sends a message, or repeats the failed one with the id `tempId`. `orgId` is needed if the channel belongs to another
 * context than the current one.
 */
export async function sendMessage(
  channelId: string,
  content: string,
  threadRootId: string | null = null,
  tempId?: string | null,
  attachments?: Attachment[],
  meta?: Record<string, unknown> | null,
  orgId = getState().contextOrgId,
): Promise<Message | null> {
  const failed = getState().pending.find((entry) => entry.tempId === tempId && entry.failed);
  // The failed message was confirmed or discarded in the meantime, or is already being sent again.
  if (tempId && !failed) return null;
  const entry: PendingSend = failed
    ? { ...failed, failed: false }
    : {
        tempId: newTempId(),
        orgId,
        channelId,
        threadRootId,
        content,
        failed: false,
        ...(attachments && { attachments }),
        ...(meta && { meta }),
      };
  const uncertain = failed ? openSends.get(failed.tempId)?.after : null;
  const before = triesBefore(entry);
  const known = newestKnown(entry);
  const send: OpenSend = { entry, after: uncertain ?? (before ? undefined : known) };
  // Moves a repeated message to the end, because the map is in the order of the attempts.
  openSends.delete(entry.tempId);
  openSends.set(entry.tempId, send);
  setState(({ pending }) => ({
    pending: failed ? pending.map((other) => (other === failed ? entry : other)) : [...pending, entry],
  }));
  const sent = deliver(send, before, uncertain, known);
  const heard = new Promise<void>((resolve) => {
    send.heard = resolve;
  });
  // A repeated message may be found while earlier ones are still being sent, so later messages wait for all of them.
  send.over = Promise.all([before, Promise.race([sent, heard])]);
  return sent;
}

/** Sends the message after the earlier ones in its conversation. Parallel requests could change their order. */
async function deliver(
  send: OpenSend,
  before: Promise<unknown> | undefined,
  uncertain: string | null | undefined,
  known: string | null,
): Promise<Message | null> {
  const { entry } = send;
  // The message was discarded, or the session has ended.
  const dropped = () => openSends.get(entry.tempId) !== send;
  if (before) {
    await before;
    if (dropped()) return null;
  }
  if (send.after === undefined) {
    // After a switch to another organisation, the conversation is no longer loaded. `known` is from before the wait.
    send.after = newestKnown(entry) ?? known;
    // A new array makes `keepUnsent` store the message again, now with `after`.
    setState(({ pending }) => ({ pending: [...pending] }));
  }
  const sameList = currentLoad(entry.channelId);
  try {
    const terms = { org: contextOf(entry), timeoutMs: PATIENCE_MS };
    if (uncertain != null && !send.found) {
      const since = { after: uncertain, limit: LOOK_BACK };
      settleLoaded(await getApi()!.listMessages(entry.channelId, since, terms).catch(notLookedFor));
      if (dropped()) return null;
    }
    if (send.found) {
      openSends.delete(entry.tempId);
      return showFound(send.found);
    }
    const body = {
      content: entry.content,
      thread_root_id: entry.threadRootId,
      attachment_ids: entry.attachments?.map((attachment) => attachment.id),
      meta: entry.meta,
    };
    // Otherwise, the text would be both sent and back in the field after a crash.
    getBridge()?.flushStorage();
    const message = await getApi()!.postMessage(entry.channelId, body, terms);
    // The session may have ended. If the message counted as settled, the sender's next session would show it as failed.
    if (dropped()) return null;
    openSends.delete(entry.tempId);
    settled.add(message.id);
    dropEntry(entry.tempId);
    insertMessage(message, { sent: sameList() ? 'known' : 'reloaded' });
    return message;
  } catch (failure) {
    return sendFailed(send, toApiError(failure));
  }
}

/** Removes a failed message from the unsent ones if the service has stored it after all. */
export async function removeIfStored(entry: PendingSend): Promise<void> {
  const after = openSends.get(entry.tempId)?.after;
  if (after == null) return;
  const since = { after, limit: LOOK_BACK };
  const terms = { org: contextOf(entry) };
  settleLoaded(
    await getApi()!
      .listMessages(entry.channelId, since, terms)
      .catch(() => []),
  );
}

function sendFailed(send: OpenSend, failure: ApiError): Message | null {
  const { entry, found } = send;
  // The message was discarded, or the person has signed out and the next one must not see it.
  if (openSends.get(entry.tempId) !== send) return null;
  const { refused } = failure;
  if (refused || found) openSends.delete(entry.tempId);
  // Only the response was lost. The message itself has arrived.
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
