import { toApiError } from '@/lib/api/api-error';
import type { ReadList } from '@/lib/api/transport';
import type { Message } from '@/lib/records/messages';
import { markThreadReadInList } from '@/rules/thread-list';
import { keptUnread, markConversationRead } from '@/store/inbox/kept-unread';
import { changeThreadList } from '@/store/inbox/thread-changes';
import { scheduleThreadRead } from '@/store/inbox/thread-inbox';
import { requestComposerFocus } from '@/store/place/focus';
import { awaitPlace } from '@/store/place/late-places';
import { visibilityInput, visibleThread } from '@/store/place/visibility';
import { openPanel, type PanelOptions } from '../panels';
import { getApi, getState } from '../state';
import {
  Arrivals,
  currentLoad,
  findMessage,
  hasMessage,
  invalidateLoads,
  mergeMessages,
  patchList,
  putList,
} from './message-lists';
import { failureOf } from './message-loading';
import { settleLoaded } from './open-sends';

const THREAD_SIZE = 100;

export type OpenResult = 'ok' | 'missing' | 'error';

export async function openThread(root: Message, options?: PanelOptions): Promise<void> {
  openPanel({ kind: 'thread', id: root.id }, options);
  // If the person keeps unsaved edits in the agent column, the thread isn't opened and stays unread.
  if (getState().openThreadId === root.id) {
    readThread(root);
    requestComposerFocus(root.channel_id, root.id);
  }
  await loadThread(root);
}

function readThread({ id, channel_id: channelId }: Message): void {
  if (keptUnread.has(channelId, id)) {
    keptUnread.release(channelId, id);
    markConversationRead(channelId, id);
  }
  changeThreadList((list) => markThreadReadInList(list, id));
}

export async function loadThread(root: Message): Promise<void> {
  invalidateLoads(root.id);
  const current = currentLoad(root.id);
  const before = getState().threads[root.id];
  const items = before?.items ?? [root];
  putList('threads', root.id, { items, loading: true, hasMore: before?.hasMore ?? false, error: null });
  const arrivals = new Arrivals(root.channel_id, root.id);
  try {
    const { answer, more } = await loadReplies(root, before?.stale ? before.items[1] : undefined);
    if (!current()) return;
    const shown = getState().threads[root.id]?.items ?? [];
    // Replies that were loaded earlier are kept, unless they are outdated or there is a gap before the response.
    const joined = !before?.stale && answer[0] && hasMessage(shown, answer[0].id);
    const kept = joined ? shown : [shown.find((message) => message.id === root.id) ?? root];
    const stale = getState().threads[root.id]?.stale;
    putList('threads', root.id, {
      ...(stale && { stale }),
      items: arrivals.extend(mergeMessages(kept, answer), shown),
      loading: false,
      hasMore: joined && before ? before.hasMore : more,
      error: null,
    });
    settleLoaded(answer);
    // If there was a disconnect during the request, the thread may already be outdated again.
    if (stale) void refreshShownThread();
  } catch (failure) {
    if (current()) {
      const stale = before?.stale && { stale: true };
      patchList('threads', root.id, { loading: false, ...stale, ...failureOf(failure) });
    }
  } finally {
    arrivals.end();
  }
}

/** Loads the newest replies, and older ones back to `oldest` if it is given. */
async function loadReplies({ id, channel_id }: Message, oldest: Message | undefined) {
  const load = async (before?: string) => {
    const page: ReadList<Message> = await getApi()!.listMessages(channel_id, {
      thread_root_id: id,
      limit: THREAD_SIZE,
      ...(before && { before }),
    });
    return { answer: [...page], more: moreReplies(id, page) };
  };
  let { answer, more } = await load();
  while (more && oldest && answer[0] && answer[0].created_at > oldest.created_at) {
    const older = await load(answer[0].created_at);
    answer = [...older.answer, ...answer];
    more = older.more && older.answer.length > 0;
  }
  return { answer, more };
}

/** Returns whether there may be older replies. A response that contains the root includes the first reply. */
const moreReplies = (rootId: string, answer: ReadList<Message>) =>
  answer.length + (answer.dropped ?? 0) >= THREAD_SIZE && !hasMessage(answer, rootId);

export async function loadOlderReplies(rootId: string): Promise<void> {
  const thread = getState().threads[rootId];
  const [root, first] = thread?.items ?? [];
  if (!thread || !root || !first || thread.loading || !thread.hasMore) return;
  const current = currentLoad(rootId);
  patchList('threads', rootId, { loading: true });
  const arrivals = new Arrivals(root.channel_id, rootId);
  try {
    const answer = await getApi()!.listMessages(root.channel_id, {
      thread_root_id: rootId,
      before: first.created_at,
      limit: THREAD_SIZE,
    });
    const shown = getState().threads[rootId]?.items;
    if (!current() || !shown) return;
    patchList('threads', rootId, {
      items: mergeMessages(arrivals.refresh(answer, shown), shown),
      hasMore: moreReplies(rootId, answer),
      loading: false,
    });
  } catch {
    if (current()) patchList('threads', rootId, { loading: false });
  } finally {
    arrivals.end();
  }
}

/** Reloads the open thread if it may have missed replies, for example during a disconnect. */
export async function refreshShownThread(): Promise<void> {
  const { openThreadId } = getState();
  if (openThreadId) await refreshThread(openThreadId);
}

/** Reloads the thread if it is outdated. */
export async function refreshThread(rootId: string): Promise<void> {
  const list = getState().threads[rootId];
  const root = list?.items[0];
  if (!list?.stale || list.loading || !root) return;
  await loadThread(root);
  const thread = visibleThread(visibilityInput(getState()));
  const newest = getState().threads[root.id]?.items.at(-1);
  const hasNewReply = newest && !list.items.some((message) => message.id === newest.id);
  if (hasNewReply && thread?.rootId === root.id && !keptUnread.has(thread.channelId, root.id)) {
    scheduleThreadRead(thread.channelId, root.id);
  }
}

export const isKnownChannel = (channelId: string) =>
  getState().channels.some((channel) => channel.id === channelId);
export const resultOf = (failure: unknown): OpenResult =>
  toApiError(failure).status === 404 ? 'missing' : 'error';

export async function openThreadById(
  channelId: string,
  rootId: string,
  options?: PanelOptions,
): Promise<OpenResult> {
  if (!isKnownChannel(channelId)) return 'missing';
  const current = currentLoad(rootId);
  const isAwaited = awaitPlace(rootId);
  let root = findMessage(channelId, rootId);
  try {
    root ??= (await getApi()!.listMessages(channelId, { around: rootId, limit: 1 })).find(
      (message) => message.id === rootId,
    );
  } catch (failure) {
    return resultOf(failure);
  }
  if (!current() || !isAwaited()) return 'ok';
  if (!root) return 'missing';
  await openThread(root, options);
  return 'ok';
}
