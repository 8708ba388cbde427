import type { ApiClient } from '@/lib/api/api-client';
import { errorOrigin, toApiError } from '@/lib/api/api-error';
import { coalesced } from '@/lib/coalesced';
import type { ThreadItem } from '@/lib/records/messages';
import {
  markAllThreadsReadInList,
  markThreadReadInList,
  mergeThreadPage,
  threadTime,
} from '@/rules/thread-list';
import { visibilityInput, visibleThread } from '@/store/place/visibility';
import { counters, getApi, getState, setState } from '../state';
import type { AppState, ThreadList } from '../types';
import { badgeMoment, setBadgeCount } from './badge';
import { refreshContextUnread } from './context-unread';
import { isBeingRead, keptUnread, markConversationRead } from './kept-unread';
import { changeThreadList, threadJournal } from './thread-changes';

const THREAD_PAGE_SIZE = 30;
const RELOAD_DELAY_MS = 800;
const READ_DELAY_MS = 600;

const patchThreadList = (change: (list: ThreadList, state: AppState) => ThreadList) =>
  setState((state) => ({ threadList: change(state.threadList, state) }));

let threadInboxSeq = 0;

/** Returns a function that returns false as soon as a newer request for the inbox or a workspace load has begun. */
function latestRequest(): () => boolean {
  const seq = ++threadInboxSeq;
  const generation = counters.loadGeneration;
  return () => seq === threadInboxSeq && generation === counters.loadGeneration;
}

/** Marks the visible thread as read in the list, unless the person marked it as unread. */
function readThreadIfNotKept(state: AppState, list: ThreadList): ThreadList {
  const thread = visibleThread(visibilityInput(state));
  if (!thread || keptUnread.has(thread.channelId, thread.rootId)) return list;
  const read = markThreadReadInList(list, thread.rootId);
  // Its unread replies arrived without a live event, so the service doesn't know yet that they were read.
  if (read !== list) scheduleThreadRead(thread.channelId, thread.rootId);
  return read;
}

/** The number of consecutive loads during which the inbox changed. Each one increases the delay before the next. */
let busyLoads = 0;

type Answer = Awaited<ReturnType<ApiClient['listThreads']>>;

/** Loads the inbox page by page back to the time `oldest`, or only its first page if that is empty. */
async function loadInbox(api: ApiClient, label: string | undefined, oldest = ''): Promise<Answer> {
  let inbox = await api.listThreads({ limit: THREAD_PAGE_SIZE, label });
  while (oldest && inbox.has_more) {
    const last = inbox.threads.findLast(threadTime);
    if (!last || threadTime(last) <= oldest) break;
    const page = await api.listThreads({ before: threadTime(last), limit: THREAD_PAGE_SIZE, label });
    if (page.threads.length === 0) return { ...inbox, has_more: page.has_more };
    inbox = { ...page, threads: [...inbox.threads, ...page.threads] };
  }
  return inbox;
}

/** Reloads the inbox. While it is open, this includes all pages that the person has loaded. */
export async function loadThreadList(): Promise<void> {
  const api = getApi();
  if (!api || getState().phase !== 'ready') return;
  const latest = latestRequest();
  patchThreadList((list) => ({ ...list, loading: true }));
  const { threadsOpen, threadList } = getState();
  const { filter, items } = threadList;
  const last = threadsOpen ? items.findLast(threadTime) : undefined;
  const reads = items.filter(({ channel, root }) => isBeingRead(channel.id, root.id));
  const recorded = threadJournal.begin();
  try {
    const page = await loadInbox(api, filter ?? undefined, last && threadTime(last));
    if (!latest()) return;
    // If the inbox changed during the request, its counts may be wrong, so it is loaded again.
    if (getState().threadList.items === items) busyLoads = 0;
    else setTimeout(scheduleThreadInboxReload, RELOAD_DELAY_MS * (2 ** Math.min(busyLoads++, 5) - 1));
    patchThreadList((list, state) => {
      const answer = mergeThreadPage(list, page);
      const read = reads.reduce((all, { root }) => markThreadReadInList(all, root.id), answer);
      return readThreadIfNotKept(state, recorded.over(read));
    });
  } catch (failure) {
    if (!latest()) return;
    const error = toApiError(failure);
    patchThreadList((list) => ({
      ...list,
      loading: false,
      loaded: true,
      error: error.message,
      errorAt: errorOrigin(error),
      missing: error.isMissing,
    }));
  } finally {
    recorded.end();
  }
}

export async function loadMoreThreads(): Promise<void> {
  const api = getApi();
  const { items, filter, loading, hasMore } = getState().threadList;
  const last = items.findLast(threadTime);
  if (!api || loading || !hasMore || !last) return;
  const latest = latestRequest();
  patchThreadList((list) => ({ ...list, loading: true }));
  const recorded = threadJournal.begin();
  try {
    const page = await api.listThreads({
      before: threadTime(last),
      limit: THREAD_PAGE_SIZE,
      label: filter ?? undefined,
    });
    if (!latest()) return;
    const changed = getState().threadList.items !== items;
    patchThreadList((list) => {
      const merged = recorded.over(mergeThreadPage(list, page, true));
      // The total in the response may be older than the current one.
      return changed ? { ...merged, total: list.total } : merged;
    });
    if (changed) scheduleThreadInboxReload();
  } catch (failure) {
    if (!latest()) return;
    const error = { error: toApiError(failure).message, errorAt: errorOrigin(failure) };
    patchThreadList((list) => ({ ...list, ...error, loading: false }));
  } finally {
    recorded.end();
  }
}

export function markThreadItemRead({ channel, root }: ThreadItem): void {
  keptUnread.release(channel.id, root.id);
  changeThreadList((list) => markThreadReadInList(list, root.id));
  markConversationRead(channel.id, root.id);
}

/** Marks all threads as read. Throws if the request fails, without changing anything. */
export async function markInboxRead(): Promise<void> {
  const asked = badgeMoment();
  const generation = counters.loadGeneration;
  const unread = await getApi()?.markAllThreadsRead();
  // The inbox may belong to another organisation by now, whose threads weren't marked as read.
  if (generation !== counters.loadGeneration) return scheduleThreadInboxReload();
  for (const { channel, root } of getState().threadList.items) keptUnread.release(channel.id, root.id);
  changeThreadList((list) => markAllThreadsReadInList(list));
  setBadgeCount(unread, asked);
  void refreshContextUnread();
}

export const scheduleThreadInboxReload = coalesced(RELOAD_DELAY_MS, () => loadThreadList());

const pendingReads = new Set<string>();

/** Marks a thread as read after a short delay, so that several new replies cause only one request. */
export function scheduleThreadRead(channelId: string, rootId: string): void {
  if (pendingReads.has(rootId)) return;
  pendingReads.add(rootId);
  setTimeout(() => {
    pendingReads.delete(rootId);
    if (!keptUnread.has(channelId, rootId)) markConversationRead(channelId, rootId);
  }, READ_DELAY_MS);
}
