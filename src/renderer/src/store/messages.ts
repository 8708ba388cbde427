/*
 * Loads, grows and updates the message lists of channels and threads, and jumps to single
 * messages. A channel list either reaches the newest message or is a window with `hasNewer`, which
 * new messages must not be added to. Each load takes a `current` check, so that an overtaken
 * answer is dropped, and keeps an `Arrivals` open during the request, so that messages reported
 * meanwhile are not lost. Inserts and updates are noted there and also patched into the lists that
 * are already loaded.
 */
import { markThreadReadInList, updateThreadMessage } from '@/areas/threads/thread-list';
import { isDeletedMessage } from '@/conversation/message-rules';
import { errorOrigin, toApiError } from '@/lib/api/api-error';
import type { MessagePage } from '@/lib/api/conversations';
import { openChannel, scheduleChannelsReload } from './channels';
import { followSetup, hideGoneFiles } from './message-effects';
import { Arrivals, currentLoad, overtakeLoads, patchList, putList } from './message-lists';
import { beginLoad, endLoad, isTopLevel, loadPage } from './message-pages';
import { openPanel, type PanelOptions } from './panels';
import { keptUnread, markConversationRead } from './read-state';
import { RecentIds } from './recent-ids';
import type { Message } from './records';
import { settleLoaded, settleSent } from './sending';
import { getApi, getState, setState } from './state';
import { scheduleThreadInboxReload } from './thread-inbox';
import type { MessageList } from './types';

const THREAD_SIZE = 100;
/** Messages asked for on each side of one that is jumped to. */
const WINDOW_SIDE = 25;
const REPLIES_AROUND = 50;

export type OpenResult = 'ok' | 'missing' | 'error';

const hasMessage = (items: Message[] | undefined, id: string) =>
  items?.some((message) => message.id === id) ?? false;
const failureOf = (failure: unknown) => ({
  error: toApiError(failure).message,
  errorAt: errorOrigin(failure),
});

/** One record per id, the second list's where both have it; oldest first. */
export function mergeMessages(first: Message[], second: Message[]): Message[] {
  // Dates are compared as strings, so they must share one format. With a(1), b(2) first and b'(2),
  // c(3) second, the result is a, b', c. Messages with equal dates keep the order of the map.
  const byId = new Map(first.map((message) => [message.id, message]));
  for (const message of second) byId.set(message.id, message);
  return [...byId.values()].sort((a, b) =>
    a.created_at === b.created_at ? 0 : a.created_at < b.created_at ? -1 : 1,
  );
}

// Loading a channel

/** `replace` drops what was loaded before, so that nothing outdated or missing stays in it. */
export async function loadLatestMessages(channelId: string, replace = false): Promise<void> {
  overtakeLoads(channelId);
  // Taken after `overtakeLoads`, so that the check covers this load and not the ones it replaces.
  const current = currentLoad(channelId);
  const old = getState().lists[channelId];
  // Merging is only right if the old list reaches the newest message and isn't outdated. Merging
  // the newest page into a window would hide the gap between the two.
  const whole = replace || !old || old.hasNewer || old.stale;
  beginLoad(channelId);
  const arrivals = new Arrivals(channelId);
  try {
    const page = await loadPage(channelId, {});
    if (!current()) return;
    // Read again after the request, because the list may have changed while it ran.
    const shown = getState().lists[channelId]?.items ?? [];
    const answer = whole ? page.items : mergeMessages(shown, page.items);
    endLoad(channelId, { items: arrivals.extend(answer, shown), hasMore: page.more, hasNewer: false });
    settleLoaded(page.items);
  } catch (failure) {
    // Whether the list is a window or the newest part has not changed.
    if (current()) {
      // The old items stay visible beside the error. An outdated list keeps its mark, so that the
      // next load replaces it whole.
      patchList('lists', channelId, {
        loading: false,
        ...(old?.stale && { stale: true }),
        ...failureOf(failure),
      });
    }
  } finally {
    arrivals.end();
  }
}

export const reloadChannelMessages = (channelId: string) => loadLatestMessages(channelId, true);

export async function loadOlderMessages(channelId: string): Promise<void> {
  const list = getState().lists[channelId];
  const first = list?.items[0];
  // An empty list has no date to start from, and a list that is loading must not grow twice at
  // once.
  if (!list || !first || list.loading || !list.hasMore) return;
  // The page goes first, so that a message in both keeps the version already shown.
  await growList(channelId, { before: first.created_at }, (shown, page) => ({
    items: mergeMessages(page.items, shown),
    hasMore: page.more,
  }));
}

export async function loadNewerMessages(channelId: string): Promise<void> {
  const list = getState().lists[channelId];
  const last = list?.items.at(-1);
  if (!list || !last || list.loading || !list.hasNewer) return;
  await growList(channelId, { after: last.created_at }, (shown, page, arrivals) => {
    const items = mergeMessages(shown, page.items);
    // While more pages follow, the list is still a window and takes no arrivals. The last page
    // connects it to the newest message, so those that came during the request are added then.
    return { items: page.more ? items : arrivals.extend(items, shown), hasNewer: page.more };
  });
}

type Page = Awaited<ReturnType<typeof loadPage>>;

/**
 * Shared by both directions: it handles the loading flag and overtaken answers, and `grown`
 * decides how the page joins the list. It doesn't overtake other loads, but gives way to them.
 */
async function growList(
  channelId: string,
  place: Pick<MessagePage, 'before' | 'after'>,
  grown: (shown: Message[], page: Page, arrivals: Arrivals) => Partial<MessageList>,
): Promise<void> {
  const current = currentLoad(channelId);
  patchList('lists', channelId, { loading: true });
  const arrivals = new Arrivals(channelId);
  try {
    const page = await loadPage(channelId, place);
    const shown = getState().lists[channelId]?.items;
    if (!current() || !shown) return;
    const fresh = { ...page, items: arrivals.refresh(page.items, shown) };
    patchList('lists', channelId, { ...grown(shown, fresh, arrivals), loading: false });
  } catch {
    // The failure isn't shown. Clearing the flag lets the next call try again.
    if (current()) patchList('lists', channelId, { loading: false });
  } finally {
    arrivals.end();
  }
}

// Threads

export async function openThread(root: Message, options?: PanelOptions): Promise<void> {
  openPanel({ kind: 'thread', id: root.id }, options);
  // Opening a thread ends its being kept unread. The hold is released first, and then the thread
  // is marked as read.
  if (keptUnread.has(root.channel_id, root.id)) {
    keptUnread.release(root.channel_id, root.id);
    markConversationRead(root.channel_id, root.id);
  }
  const threadList = markThreadReadInList(getState().threadList, root.id);
  // Compared by identity, so that an unchanged list causes no state update.
  if (threadList !== getState().threadList) setState({ threadList });
  await loadThread(root);
}

async function loadThread(root: Message): Promise<void> {
  overtakeLoads(root.id);
  const current = currentLoad(root.id);
  // Until the answer comes, the thread shows the replies loaded earlier, or at least its root.
  const items = getState().threads[root.id]?.items ?? [root];
  putList('threads', root.id, { items, loading: true, hasMore: false, error: null });
  const arrivals = new Arrivals(root.channel_id, root.id);
  try {
    const answer = await getApi()!.listMessages(root.channel_id, {
      thread_root_id: root.id,
      limit: THREAD_SIZE,
    });
    if (!current()) return;
    const shown = getState().threads[root.id]?.items ?? [];
    // The list is rebuilt from the answer, so replies that are gone don't stay. The root is put in
    // separately in case the answer lacks it; if the answer has it, that version wins.
    const whole = mergeMessages([shown.find((message) => message.id === root.id) ?? root], answer);
    putList('threads', root.id, {
      items: arrivals.extend(whole, shown),
      loading: false,
      hasMore: false,
      error: null,
    });
    settleLoaded(answer);
  } catch (failure) {
    if (current()) patchList('threads', root.id, { loading: false, ...failureOf(failure) });
  } finally {
    arrivals.end();
  }
}

const isKnownChannel = (channelId: string) => getState().channels.some((channel) => channel.id === channelId);
const resultOf = (failure: unknown): OpenResult => (toApiError(failure).status === 404 ? 'missing' : 'error');

export async function openThreadById(
  channelId: string,
  rootId: string,
  options?: PanelOptions,
): Promise<OpenResult> {
  if (!isKnownChannel(channelId)) return 'missing';
  // Taken without overtaking: if another load of this thread starts while the root is being
  // fetched, this call leaves the thread to it and returns 'ok'.
  const current = currentLoad(rootId);
  let root = findMessage(channelId, rootId);
  try {
    // Asks only if the root isn't loaded. The id is compared because the answer may hold a
    // neighbour instead.
    root ??= (await getApi()!.listMessages(channelId, { around: rootId, limit: 1 })).find(
      (message) => message.id === rootId,
    );
  } catch (failure) {
    return resultOf(failure);
  }
  if (!current()) return 'ok';
  if (!root) return 'missing';
  await openThread(root, options);
  return 'ok';
}

// Jumping

export interface MessagePlace {
  channelId: string;
  messageId: string;
  threadRootId?: string | null;
}

/**
 * Numbers the jumps, so that a slower earlier one can tell that a later one has replaced it.
 */
let lastJump = 0;

export async function jumpToMessage({
  channelId,
  messageId,
  threadRootId,
}: MessagePlace): Promise<OpenResult> {
  if (!isKnownChannel(channelId)) return 'missing';
  const jump = ++lastJump;
  // The channel list shows roots only, so a jump to reply m of root r anchors at r and then opens
  // the thread. If the root id is m itself, m is the anchor and no thread opens.
  const rootId = threadRootId && threadRootId !== messageId ? threadRootId : null;
  const anchorId = rootId ?? messageId;
  const list = getState().lists[channelId];
  // A loaded list is enough if it is up to date and holds the anchor. Otherwise a window is
  // loaded, and any result but 'shown' ends the jump.
  if (list && !list.stale && hasMessage(list.items, anchorId)) openChannel(channelId);
  else {
    const result = await loadWindow(channelId, anchorId, () => jump === lastJump);
    if (result !== 'shown') return result;
  }
  // The person may have gone elsewhere while the window loaded.
  if (getState().activeChannelId !== channelId) return 'ok';
  focusMessage(channelId, anchorId);
  const root = rootId && findMessage(channelId, rootId);
  if (root) await showReply(root, messageId);
  return 'ok';
}

/**
 * The rising `seq` makes a second jump to the same message a new value: 3 becomes 4 although the
 * ids are equal.
 */
const focusMessage = (channelId: string, messageId: string) =>
  setState(({ focusMessage: last }) => ({
    focusMessage: { channelId, messageId, seq: (last?.seq ?? 0) + 1 },
  }));

/** Opens the channel at an older place: the list becomes a window around the message. */
async function loadWindow(
  channelId: string,
  anchorId: string,
  wanted: () => boolean,
): Promise<OpenResult | 'shown'> {
  const old = getState().lists[channelId];
  // A load that this one overtakes must be made up for when the window doesn't come.
  const whole = old && !old.stale && (!old.loading || old.hasNewer);
  // A list that is still usable just stops loading. Otherwise the newest messages are loaded, so
  // that the channel isn't left empty, outdated or waiting.
  const giveUp = () => {
    if (whole) patchList('lists', channelId, { loading: false });
    else void loadLatestMessages(channelId, true);
  };
  overtakeLoads(channelId);
  const current = currentLoad(channelId);
  beginLoad(channelId);
  openChannel(channelId);
  const arrivals = new Arrivals(channelId);
  try {
    const answer = await getApi()!.listMessages(channelId, { around: anchorId, limit: WINDOW_SIDE });
    if (!current()) return 'ok';
    // Merging with an empty list removes duplicates and sorts, which the positions computed below
    // depend on.
    const all = mergeMessages(answer, []);
    // An anchor that turns out to be a reply counts as missing, because the channel list can't
    // show it.
    const at = all.findIndex((message) => message.id === anchorId && isTopLevel(message));
    if (at < 0 || !wanted()) {
      giveUp();
      return at < 0 ? 'missing' : 'ok';
    }
    // A full side means that more may follow. With 51 messages and the anchor at 25, both sides
    // have 25, so both flags are true. With 40, only 14 are newer, so the list reaches the newest
    // message. Replies are counted too, since they are filtered out afterwards.
    const hasNewer = all.length - at - 1 >= WINDOW_SIDE;
    const items = all.filter(isTopLevel);
    const shown = getState().lists[channelId]?.items ?? [];
    endLoad(channelId, {
      items: hasNewer ? arrivals.refresh(items, shown) : arrivals.extend(items, shown),
      hasMore: at >= WINDOW_SIDE,
      hasNewer,
    });
    return 'shown';
  } catch (failure) {
    // The load that overtook this one now owns the list, so it must not be patched or reloaded
    // here.
    if (!current()) return 'ok';
    giveUp();
    return resultOf(failure);
  } finally {
    arrivals.end();
  }
}

async function showReply(root: Message, messageId: string): Promise<void> {
  const { channel_id: channelId, id: threadRootId } = root;
  await openThread(root, { push: false });
  // The thread load is limited to `THREAD_SIZE`, so the reply may lie outside it. Then its
  // surroundings are fetched and merged in, with versions already listed winning. If that fails,
  // the thread stays open without a focused reply.
  if (!hasMessage(getState().threads[threadRootId]?.items, messageId)) {
    const around = await getApi()!
      .listMessages(channelId, { around: messageId, limit: REPLIES_AROUND, thread_root_id: threadRootId })
      .catch(() => null);
    const list = getState().threads[threadRootId];
    if (!around || !list) return;
    patchList('threads', threadRootId, { items: mergeMessages(around, list.items) });
  }
  // The person may have closed the thread or opened another during the requests.
  if (getState().openThreadId !== threadRootId) return;
  setState(({ focusReply: last }) => ({
    focusReply: { channelId, messageId, threadRootId, seq: (last?.seq ?? 0) + 1 },
  }));
}

/** The channel view looks for the message itself. */
export function focusMessageInChannel(channelId: string, messageId: string): boolean {
  if (!isKnownChannel(channelId)) return false;
  openChannel(channelId);
  focusMessage(channelId, messageId);
  return true;
}

export const clearReplyFocus = () => setState({ focusReply: null });

// New and changed messages

export function findMessage(
  channelId: string,
  messageId: string,
  threadRootId?: string | null,
): Message | undefined {
  const { lists, threads } = getState();
  const isIt = (message: Message) => message.id === messageId;
  // Without a root id, the message's own id serves as the thread key, which finds a root in its
  // own thread even if the channel list lacks it.
  return lists[channelId]?.items.find(isIt) ?? threads[threadRootId || messageId]?.items.find(isIt);
}

/** A reply is reported twice when the person wrote it: by the answer to the post and by the live socket. */
const countedReplies = new RecentIds();

/** `sent`: it is the answer to a post. A version that came another way meanwhile is newer, and stays. */
export function insertMessage(message: Message, { sent = false } = {}): void {
  settleSent(message);
  // The answer to a post isn't noted, so that it can't pass for a newer version than one reported
  // meanwhile.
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
  // Comes after the thread is updated, since a second report may still bring a changed row. Only
  // the count on the root must not rise twice.
  if (!countedReplies.add(message.id)) return;
  Arrivals.noteReplyTo(rootId);
  const root = list?.items.find((entry) => entry.id === rootId);
  if (root) changeMessage('lists', channelId, withReplyBy(root, message.author));
}

/**
 * A reply by agent b to a root with 2 replies and agents [a] gives 3 and [a, b]. A reply by a
 * user, or again by a, only raises the count.
 */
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
  // A held message with a new version takes the merge, which replaces it; appending would show it
  // twice.
  patchList(field, id, { items: newest ? [...items, message] : mergeMessages(items, [message]) });
}

function changeMessage(field: ListField, id: string, message: Message): void {
  const items = getState()[field][id]?.items ?? [];
  const index = items.findLastIndex((entry) => entry.id === message.id);
  // Changes only a message that the list already holds, and never adds one. `with` copies the
  // array, so the one in the state isn't mutated.
  if (index >= 0) patchList(field, id, { items: items.with(index, message) });
}

/** A thread shows its root too, so a changed root changes in both places. */
export function replaceMessage(message: Message): void {
  // Noted even if no list holds the message, because a running load may bring an older version of
  // it.
  Arrivals.note(message);
  changeMessage('lists', message.channel_id, message);
  changeMessage('threads', message.thread_root_id || message.id, message);
}

/** A message changed, here or elsewhere. */
export function applyMessageUpdate(message: Message): void {
  // Must be read before `replaceMessage` overwrites it: the setup follow-ups and the deletion
  // check below need the earlier version.
  const previous = findMessage(message.channel_id, message.id, message.thread_root_id);
  replaceMessage(message);
  const threadList = updateThreadMessage(getState().threadList, message);
  if (threadList !== getState().threadList) setState({ threadList });
  followSetup(previous, message);
  hideGoneFiles(message);
  // Only the step to deleted schedules reloads; a later update of a message already known as
  // deleted doesn't.
  if (isDeletedMessage(message) && !isDeletedMessage(previous)) {
    scheduleChannelsReload();
    if (message.thread_root_id) scheduleThreadInboxReload();
  }
}

/** Deletes the message for everyone; a mark stays in its place. */
export async function removeMessage(message: Message): Promise<void> {
  // If the request fails, the error goes to the caller and the message stays as it was.
  const answer = await getApi()!.deleteMessage(message.id);
  if (answer?.id) return applyMessageUpdate(answer);
  // Without a message in the answer, the mark is built here from the version held in the lists, or
  // else from the one passed in.
  const { attachments: _gone, ...rest } =
    findMessage(message.channel_id, message.id, message.thread_root_id) ?? message;
  const kind = message.meta?.kind;
  // Of the old meta only the kind survives: a kind of 'x' with other fields becomes that kind plus
  // `deleted`, and without a kind only `deleted` remains.
  applyMessageUpdate({ ...rest, deleted: true, content: '', meta: { ...(kind && { kind }), deleted: true } });
}
