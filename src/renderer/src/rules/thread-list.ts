import type { LabelInfo, Message, ReadChange, ThreadItem } from '@/lib/records/messages';
import type { ThreadList } from '@/store/types';

/**
 * Updates of the thread inbox are pure functions. If nothing changed, they return the same list, so that callers
 * needn't update the store.
 */

export const threadTime = (item: ThreadItem): string => item.last_reply_at || item.root.created_at;

/** Newest activity first. The service writes all times in the same format, so they can be compared as text. */
function sortThreads(items: ThreadItem[]): ThreadItem[] {
  return items.toSorted((a, b) => {
    const [first, second] = [threadTime(a), threadTime(b)];
    return first === second ? 0 : first > second ? -1 : 1;
  });
}

/** Converts a count from the service to a whole number. Invalid and negative ones become 0. */
function wholeCount(value: unknown): number {
  const count = Math.floor(Number(value));
  return Number.isFinite(count) ? Math.max(0, count) : 0;
}

interface ThreadPage {
  threads?: ThreadItem[];
  unread_total?: number;
  has_more?: boolean;
  labels?: LabelInfo[];
}

export function mergeThreadPage(list: ThreadList, page: ThreadPage, append = false): ThreadList {
  const threads = page.threads ?? [];
  const listed = new Set(threads.map((item) => item.root.id));
  const kept = append ? list.items.filter((item) => !listed.has(item.root.id)) : [];
  const { errorAt: _gone, ...rest } = list;
  return {
    ...rest,
    items: sortThreads([...kept, ...threads]),
    total: wholeCount(page.unread_total),
    loaded: true,
    loading: false,
    error: null,
    missing: false,
    hasMore: Boolean(page.has_more),
    labels: Array.isArray(page.labels) ? page.labels : list.labels,
  };
}

/** If `unknown` is true, the list doesn't contain the thread, and only reloading the first page can show it. */
interface ThreadListChange {
  state: ThreadList;
  unknown: boolean;
}

/** Replaces one thread in the list and adjusts the total of unread replies. */
function withThread(list: ThreadList, item: ThreadItem, next: ThreadItem): ThreadList {
  return {
    ...list,
    items: list.items.map((entry) => (entry === item ? next : entry)),
    total: Math.max(0, list.total - item.unread_count + next.unread_count),
  };
}

const findThread = (list: ThreadList, rootId: string) => list.items.find((item) => item.root.id === rootId);

export interface ReplyFlags {
  /** Whether the signed-in person wrote the reply. */
  mine: boolean;
  /** Whether the reply is a note that never counts as unread. */
  quiet: boolean;
  /** Whether the thread is in view. */
  open: boolean;
}

export function applyThreadReply(
  list: ThreadList,
  reply: Message,
  { mine, quiet, open }: ReplyFlags,
): ThreadListChange {
  if (!reply.thread_root_id) return { state: list, unknown: false };
  const item = findThread(list, reply.thread_root_id);
  if (!item) return { state: list, unknown: true };
  if (item.last_reply?.id === reply.id) return { state: list, unknown: false };
  const counts = !quiet && !open && !reply.deleted;
  const next: ThreadItem = {
    ...item,
    root: { ...item.root, reply_count: (item.root.reply_count ?? item.reply_count) + 1 },
    last_reply: quiet ? item.last_reply : reply,
    last_reply_at:
      item.last_reply_at && item.last_reply_at >= reply.created_at ? item.last_reply_at : reply.created_at,
    reply_count: item.reply_count + 1,
    // Writing in a thread marks it as read.
    unread_count: mine ? 0 : item.unread_count + (counts ? 1 : 0),
  };
  const state = withThread(list, item, next);
  return { state: { ...state, items: sortThreads(state.items) }, unknown: false };
}

export function applyThreadReadChange(
  list: ThreadList,
  change: Pick<ReadChange, 'thread_root_id' | 'unread_count' | 'last_read_at'>,
): ThreadListChange {
  if (!change.thread_root_id) return { state: list, unknown: false };
  const unread = wholeCount(change.unread_count);
  const item = findThread(list, change.thread_root_id);
  if (!item) return { state: list, unknown: unread > 0 };
  if (item.unread_count === unread) return { state: list, unknown: false };
  const next = { ...item, unread_count: unread, last_read_at: change.last_read_at ?? item.last_read_at };
  return { state: withThread(list, item, next), unknown: false };
}

const now = () => new Date().toISOString();
const asRead = (item: ThreadItem, time: string): ThreadItem => ({
  ...item,
  unread_count: 0,
  last_read_at: time,
});

export function markThreadReadInList(list: ThreadList, rootId: string, time = now()): ThreadList {
  const item = findThread(list, rootId);
  return item && item.unread_count > 0 ? withThread(list, item, asRead(item, time)) : list;
}

export function markAllThreadsReadInList(list: ThreadList, time = now()): ThreadList {
  if (list.total === 0 && list.items.every((item) => item.unread_count === 0)) return list;
  return {
    ...list,
    total: 0,
    items: list.items.map((item) => (item.unread_count > 0 ? asRead(item, time) : item)),
  };
}

/** Replaces a thread's root or last reply with a newer version of the message. */
export function updateThreadMessage(list: ThreadList, message: Message): ThreadList {
  const root = findThread(list, message.id);
  if (root) {
    const count = Math.max(root.reply_count, message.reply_count ?? 0);
    return withThread(list, root, { ...root, root: message, reply_count: count });
  }
  const item = list.items.find((entry) => entry.last_reply?.id === message.id);
  return item ? withThread(list, item, { ...item, last_reply: message }) : list;
}

export const threadUnreadTotal = (list: ThreadList): number => (list.missing ? 0 : wholeCount(list.total));
