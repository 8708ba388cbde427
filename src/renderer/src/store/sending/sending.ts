import { ApiError, NO_ANSWER, toApiError } from '@/lib/api/api-error';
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
import { getApi, getState, setState } from '../state';
import type { PendingSend } from '../types';
import { deleteUpload } from './attachments';

const TOO_LARGE = 413;
/** A line can be neither alive nor dead for many minutes, and the next messages wait behind this one. */
const PATIENCE_MS = 30_000;
/** Among so many messages written since, one that was stored without an answer is looked for. */
const LOOK_BACK = 100;

function newestKnown({ channelId, threadRootId }: PendingSend): string | null {
  const { lists, threads, channels } = getState();
  const list = threadRootId ? threads[threadRootId] : lists[channelId];
  // Some write before the messages are there.
  if (!list || list.loading || list.hasNewer || list.stale || list.error) {
    return channels.find(({ id }) => id === channelId)?.last_message_at ?? null;
  }
  // Whatever turns up where there was nothing is later.
  return list.items.at(-1)?.created_at ?? '';
}

/** The person may be in another organisation by now; without a chosen one the service chooses. */
const contextOf = ({ orgId }: PendingSend) =>
  getApi()?.contextHeaderValue() === undefined ? undefined : orgId;

const newTempId = () => `tmp-${Date.now()}-${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;

/** A retry met the message that the first try had left behind. A list that begins later doesn't hold it. */
function showFound(message: Message): Message {
  const { lists, threads } = getState();
  const list = message.thread_root_id ? threads[message.thread_root_id] : lists[message.channel_id];
  const oldest = list?.items[0]?.created_at;
  if (oldest ? oldest < message.created_at : !list?.hasMore) insertMessage(message, { sent: 'reloaded' });
  return message;
}

/** Whatever was refused here is not the message: the service may have it all the same. */
function notLookedFor(failure: unknown): never {
  throw new ApiError(NO_ANSWER, toApiError(failure).message);
}

/**
 * `tempId` sends a failed entry again, with everything that belonged to it. `orgId` is for what was said in another
 * organisation than the one at hand.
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
  // Confirmed or discarded meanwhile, or already on its way again.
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
  // At the end, also when it is sent again.
  openSends.delete(entry.tempId);
  openSends.set(entry.tempId, send);
  setState(({ pending }) => ({
    pending: failed ? pending.map((other) => (other === failed ? entry : other)) : [...pending, entry],
  }));
  const sent = deliver(send, before, uncertain, known);
  const heard = new Promise<void>((resolve) => {
    send.heard = resolve;
  });
  // One that is sent again may be found while others before it are still on their way.
  send.over = Promise.all([before, Promise.race([sent, heard])]);
  return sent;
}

/** What the person writes in one conversation goes one after the other: side by side, a slow request would come last. */
async function deliver(
  send: OpenSend,
  before: Promise<unknown> | undefined,
  uncertain: string | null | undefined,
  known: string | null,
): Promise<Message | null> {
  const { entry } = send;
  // Discarded, or the session has ended.
  const dropped = () => openSends.get(entry.tempId) !== send;
  if (before) {
    await before;
    if (dropped()) return null;
  }
  if (send.after === undefined) {
    // From another organisation nothing is known of the conversation.
    send.after = newestKnown(entry) ?? known;
    // So that it is kept together with that.
    setState(({ pending }) => ({ pending: [...pending] }));
  }
  const sameList = currentLoad(entry.channelId);
  try {
    const terms = { org: contextOf(entry), patience: PATIENCE_MS };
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
    const message = await getApi()!.postMessage(entry.channelId, body, terms);
    // The session has ended. Remembered as settled, the message would be offered again to its sender's next one.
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

/** A failed message whose answer got lost goes from what is unsent when the service has it after all. */
export async function lookForLost(entry: PendingSend): Promise<void> {
  const after = openSends.get(entry.tempId)?.after;
  if (!after) return;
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
  // Discarded meanwhile, or the person has signed out: the next one must not find it.
  if (openSends.get(entry.tempId) !== send) return null;
  const { refused } = failure;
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
