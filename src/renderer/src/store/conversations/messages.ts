import { Listeners } from 'bolm-ui/listeners';
import { deleteWithRetry } from '@/lib/api/api-error';
import { RecentIds } from '@/lib/recent-ids';
import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { updateThreadMessage } from '@/rules/thread-list';
import { changeThreadList } from '@/store/inbox/thread-changes';
import { scheduleThreadInboxReload } from '@/store/inbox/thread-inbox';
import { getApi, getState } from '../state';
import { scheduleChannelsReload } from './channels';
import { hideGoneFiles } from './files';
import { Arrivals, findMessage, mergeMessages, patchList } from './message-lists';
import { settleSent } from './open-sends';

/** Reports every changed message. `previous` is undefined if the page didn't have the message before. */
export const messageChanges = new Listeners<[previous: Message | undefined, message: Message]>('messages');

/** The ids of replies already added to a reply count. Sent replies arrive twice: as a response and as a live event. */
const countedReplies = new RecentIds();

/**
 * Adds a new message. `sent` is set if it comes from the response to sending it. A version that has already arrived
 * live is then newer and is kept. `reloaded` means that the list was loaded since and may already count the reply.
 */
export function insertMessage(
  message: Message,
  { sent: answer }: { sent?: 'known' | 'reloaded' } = {},
): void {
  const sent = answer !== undefined;
  settleSent(message);
  if (!sent) Arrivals.note(message);
  const { channel_id: channelId, thread_root_id: rootId } = message;
  const { lists, threads } = getState();
  const list = lists[channelId];
  if (!rootId) {
    // If the list doesn't reach the newest message, adding this one would hide the gap between them.
    if (list && !list.hasNewer) addMessage('lists', channelId, message, sent);
    return;
  }
  if (threads[rootId]) addMessage('threads', rootId, message, sent);
  if (!countedReplies.add(message.id)) return;
  if (answer === 'reloaded') return void reloadMessage(channelId, rootId);
  Arrivals.noteReplyTo(rootId);
  const root = list?.items.find((entry) => entry.id === rootId);
  if (root) changeMessage('lists', channelId, withReplyBy(root, message.author));
}

async function reloadMessage(channelId: string, id: string): Promise<void> {
  const arrivals = new Arrivals(channelId);
  const answer = await getApi()!
    .listMessages(channelId, { around: id, limit: 1 })
    .catch(() => []);
  arrivals.end();
  const [message] = arrivals.refresh(
    answer.filter((entry) => entry.id === id),
    getState().lists[channelId]?.items ?? [],
  );
  if (message) replaceMessage(message);
}

function withReplyBy(root: Message, { type, id }: Message['author']): Message {
  const agents = root.reply_agents ?? [];
  return {
    ...root,
    reply_count: (root.reply_count ?? 0) + 1,
    ...(type === 'agent' && id && !agents.includes(id) && { reply_agents: [...agents, id] }),
  };
}

type ListField = 'lists' | 'threads';

function addMessage(field: ListField, id: string, message: Message, keepHeld: boolean): void {
  const items = getState()[field][id]?.items ?? [];
  const held = items.findLast((entry) => entry.id === message.id);
  // Sent messages also arrive over the live socket. If nothing changed, their row needn't be rendered again.
  if (held && (keepHeld || JSON.stringify(held) === JSON.stringify(message))) return;
  // Almost every message is the newest one, so the list rarely has to be sorted.
  const newest = !held && message.created_at >= (items.at(-1)?.created_at ?? '');
  patchList(field, id, { items: newest ? [...items, message] : mergeMessages(items, [message]) });
}

function changeMessage(field: ListField, id: string, message: Message): void {
  const items = getState()[field][id]?.items ?? [];
  const index = items.findLastIndex((entry) => entry.id === message.id);
  if (index >= 0) patchList(field, id, { items: items.with(index, message) });
}

/** Replaces a message in its channel and its thread. A thread's root is in both lists. */
export function replaceMessage(message: Message): void {
  Arrivals.note(message);
  changeMessage('lists', message.channel_id, message);
  changeMessage('threads', message.thread_root_id || message.id, message);
}

/** Applies a changed message to everything that shows it. */
export function applyMessageUpdate(message: Message): void {
  const previous = findMessage(message.channel_id, message.id, message.thread_root_id);
  replaceMessage(message);
  changeThreadList((list) => updateThreadMessage(list, message));
  messageChanges.notify(previous, message);
  hideGoneFiles(message);
  if (isDeletedMessage(message) && !isDeletedMessage(previous)) {
    scheduleChannelsReload();
    if (message.thread_root_id) scheduleThreadInboxReload();
  }
}

/** Deletes the message for everyone. A note that it was deleted stays in its place. */
export async function removeMessage(message: Message): Promise<void> {
  const { contextOrgId } = getState();
  const answer = await deleteWithRetry(() => getApi()!.deleteMessage(message.id, contextOrgId));
  if (answer?.id) return applyMessageUpdate(answer);
  const { attachments: _gone, ...rest } =
    findMessage(message.channel_id, message.id, message.thread_root_id) ?? message;
  const kind = message.meta?.kind;
  applyMessageUpdate({ ...rest, deleted: true, content: '', meta: { ...(kind && { kind }), deleted: true } });
}
