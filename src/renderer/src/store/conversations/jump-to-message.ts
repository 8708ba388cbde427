import type { Message } from '@/lib/records/messages';
import { editCount } from '@/lib/writing';
import { releaseFocus } from '@/store/place/focus';
import { channelInPlace } from '@/store/place/visibility';
import { getState, setState } from '../state';
import { openChannel } from './channels';
import { Arrivals, currentLoad, findMessage, hasMessage, invalidateLoads, patchList } from './message-lists';
import { loadLatestMessages, refreshMessages } from './message-loading';
import { beginLoad, endLoad, loadAround } from './message-pages';
import { isKnownChannel, loadOlderReplies, type OpenResult, openThread, resultOf } from './threads';

/** How many messages are loaded before and after the target of a jump. */
const WINDOW_SIDE = 25;

export interface MessagePlace {
  channelId: string;
  messageId: string;
  threadRootId?: string | null;
  /** Whether to open the thread that begins with this message. A reply's thread is always opened. */
  withThread?: boolean;
}

const LOOK_UP = { toWrite: false };

let lastJump = 0;

/** Returns whether the main area shows this channel and no other view covers it. */
export const isInChannel = (channelId: string): boolean => channelInPlace(getState()) === channelId;

export async function jumpToMessage({
  channelId,
  messageId,
  threadRootId,
  withThread = false,
}: MessagePlace): Promise<OpenResult> {
  if (!isKnownChannel(channelId)) return 'missing';
  const jump = ++lastJump;
  const written = editCount();
  const rootId = threadRootId && threadRootId !== messageId ? threadRootId : null;
  const anchorId = rootId ?? messageId;
  const opensThread = rootId !== null || withThread;
  const list = getState().lists[channelId];
  if (list && !list.stale && hasMessage(list.items, anchorId)) openChannel(channelId, LOOK_UP);
  else {
    const loading = loadWindow(channelId, anchorId, () => jump === lastJump);
    if (opensThread) releaseFocus();
    const result = await loading;
    // If the person has opened another view in the meantime, they stay there.
    if (!isInChannel(channelId)) return 'ok';
    if (result !== 'shown') return result;
  }
  focusMessage(channelId, anchorId);
  // If there was a disconnect during the request, the list may already be outdated again.
  void refreshMessages(channelId);
  const root = opensThread && findMessage(channelId, anchorId);
  // If the person has begun to write in the channel, the thread isn't opened, because it would take the focus.
  if (!root || written !== editCount()) return 'ok';
  if (rootId) await showReply(root, messageId);
  else await openThread(root, { push: false });
  return 'ok';
}

const focusMessage = (channelId: string, messageId: string) =>
  setState(({ focusMessage: last }) => ({
    focusMessage: { channelId, messageId, seq: (last?.seq ?? 0) + 1 },
  }));

/** Opens the channel at an older message. Its list then contains only the messages around that one. */
async function loadWindow(
  channelId: string,
  anchorId: string,
  wanted: () => boolean,
): Promise<OpenResult | 'shown'> {
  const old = getState().lists[channelId];
  // This load cancels any other load of the list, which must be repeated if this one fails.
  const whole = old && !old.stale && (!old.loading || old.hasNewer);
  const giveUp = () => {
    if (whole) patchList('lists', channelId, { loading: false });
    else void loadLatestMessages(channelId, true);
  };
  invalidateLoads(channelId);
  const current = currentLoad(channelId);
  beginLoad(channelId);
  openChannel(channelId, LOOK_UP);
  const arrivals = new Arrivals(channelId);
  try {
    const answer = await loadAround(channelId, anchorId, WINDOW_SIDE);
    if (!current()) return 'ok';
    if (!answer || !wanted()) {
      giveUp();
      return answer ? 'ok' : 'missing';
    }
    const { items, hasMore, hasNewer } = answer;
    const shown = getState().lists[channelId]?.items ?? [];
    endLoad(channelId, {
      items: hasNewer ? arrivals.refresh(items, shown) : arrivals.extend(items, shown),
      hasMore,
      hasNewer,
    });
    return 'shown';
  } catch (failure) {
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
  // Loads all replies back to the target, because a list of only the replies around it would have an invisible gap.
  for (let known = -1; ; ) {
    const items = getState().threads[threadRootId]?.items ?? [];
    if (hasMessage(items, messageId) || items.length === known) break;
    known = items.length;
    await loadOlderReplies(threadRootId);
  }
  if (getState().openThreadId !== threadRootId) return;
  setState(({ focusReply: last }) => ({
    focusReply: { channelId, messageId, threadRootId, seq: (last?.seq ?? 0) + 1 },
  }));
}

/** Opens the channel, whose view then looks for the message in older pages. Returns false for an unknown channel. */
export function focusMessageInChannel(channelId: string, messageId: string): boolean {
  if (!isKnownChannel(channelId)) return false;
  openChannel(channelId, LOOK_UP);
  focusMessage(channelId, messageId);
  return true;
}

export const clearReplyFocus = () => setState({ focusReply: null });
