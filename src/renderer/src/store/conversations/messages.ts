import { Listeners } from 'bolm-ui/listeners';
import { removeSurely } from '@/lib/api/api-error';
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

/** What a message was, when this page held it, and what it is now. */
export const messageChanges = new Listeners<[previous: Message | undefined, message: Message]>('messages');

/** A reply is reported twice when the person wrote it: by the answer to the post and by the live socket. */
const countedReplies = new RecentIds();

/**
 * `sent`: it is the answer to a post. A version that came another way meanwhile is newer, and stays. When the
 * list was `reloaded` since the post left, it may count a reply already.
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
    // A window ends before the newest message: adding one would hide the gap between them.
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
  // The echo of an own message: drawing its row again would be for nothing.
  if (held && (keepHeld || JSON.stringify(held) === JSON.stringify(message))) return;
  // Nearly every message is the newest: it needs no sorting.
  const newest = !held && message.created_at >= (items.at(-1)?.created_at ?? '');
  patchList(field, id, { items: newest ? [...items, message] : mergeMessages(items, [message]) });
}

function changeMessage(field: ListField, id: string, message: Message): void {
  const items = getState()[field][id]?.items ?? [];
  const index = items.findLastIndex((entry) => entry.id === message.id);
  if (index >= 0) patchList(field, id, { items: items.with(index, message) });
}

/** A thread shows its root too, so a changed root changes in both places. */
export function replaceMessage(message: Message): void {
  Arrivals.note(message);
  changeMessage('lists', message.channel_id, message);
  changeMessage('threads', message.thread_root_id || message.id, message);
}

/** A message changed, here or elsewhere. */
export function applyMessageUpdate(message: Message): void {
  const previous = findMessage(message.channel_id, message.id, message.thread_root_id);
  replaceMessage(message);
  changeThreadList((list) => updateThreadMessage(list, message));
  messageChanges.tell(previous, message);
  hideGoneFiles(message);
  if (isDeletedMessage(message) && !isDeletedMessage(previous)) {
    scheduleChannelsReload();
    if (message.thread_root_id) scheduleThreadInboxReload();
  }
}

/** Deletes the message for everyone; a mark stays in its place. */
export async function removeMessage(message: Message): Promise<void> {
  const { contextOrgId } = getState();
  const answer = await removeSurely(() => getApi()!.deleteMessage(message.id, contextOrgId));
  if (answer?.id) return applyMessageUpdate(answer);
  const { attachments: _gone, ...rest } =
    findMessage(message.channel_id, message.id, message.thread_root_id) ?? message;
  const kind = message.meta?.kind;
  applyMessageUpdate({ ...rest, deleted: true, content: '', meta: { ...(kind && { kind }), deleted: true } });
}
