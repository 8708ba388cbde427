import type { Message } from '@/lib/records/messages';
import { writtenSoFar } from '@/lib/writing';
import { channelInPlace } from '@/store/place/visibility';
import { getState, setState } from '../state';
import { openChannel } from './channels';
import { Arrivals, currentLoad, findMessage, hasMessage, overtakeLoads, patchList } from './message-lists';
import { loadLatestMessages, refreshMessages } from './message-loading';
import { beginLoad, endLoad, loadAround } from './message-pages';
import { isKnownChannel, loadOlderReplies, type OpenResult, openThread, resultOf } from './threads';

/** Messages asked for on each side of one that is jumped to. */
const WINDOW_SIDE = 25;

export interface MessagePlace {
  channelId: string;
  messageId: string;
  threadRootId?: string | null;
}

let lastJump = 0;

/** No other place, and no view before it. */
export const isInChannel = (channelId: string): boolean => channelInPlace(getState()) === channelId;

export async function jumpToMessage({
  channelId,
  messageId,
  threadRootId,
}: MessagePlace): Promise<OpenResult> {
  if (!isKnownChannel(channelId)) return 'missing';
  const jump = ++lastJump;
  const written = writtenSoFar();
  const rootId = threadRootId && threadRootId !== messageId ? threadRootId : null;
  const anchorId = rootId ?? messageId;
  const list = getState().lists[channelId];
  if (list && !list.stale && hasMessage(list.items, anchorId)) openChannel(channelId);
  else {
    const result = await loadWindow(channelId, anchorId, () => jump === lastJump);
    // The person may have gone elsewhere while the window loaded, and nothing leads them back.
    if (!isInChannel(channelId)) return 'ok';
    if (result !== 'shown') return result;
  }
  focusMessage(channelId, anchorId);
  // The connection came back while the window loaded.
  void refreshMessages(channelId);
  const root = rootId && findMessage(channelId, rootId);
  // Who has begun to write in the channel keeps the cursor there.
  if (root && written === writtenSoFar()) await showReply(root, messageId);
  return 'ok';
}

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
  // Page by page: a window around the reply would leave a gap that nobody sees.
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

/** The channel view looks for the message itself. */
export function focusMessageInChannel(channelId: string, messageId: string): boolean {
  if (!isKnownChannel(channelId)) return false;
  openChannel(channelId);
  focusMessage(channelId, messageId);
  return true;
}

export const clearReplyFocus = () => setState({ focusReply: null });
