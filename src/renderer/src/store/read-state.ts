import { applyThreadReadChange, applyThreadReply } from '@/areas/threads/thread-list';
import { setBadgeCount } from './badge';
import { refreshContextUnread } from './context-unread';
import { keptUnread } from './kept-unread';
import { openMainViewId } from './main-views';
import { isOwnMessage, isQuietSystemMessage, isSetupActionMessage } from './message-facts';
import type { Channel, Message, ReadChange } from './records';
import { getApi, getState, setState } from './state';
import { scheduleThreadInboxReload, scheduleThreadRead } from './thread-inbox';
import { isConversationVisible, visibilityInput } from './visibility';

export function applyChannelUnread(
  channels: Channel[],
  change: Pick<ReadChange, 'channel_id' | 'thread_root_id' | 'unread_count'>,
): Channel[] {
  if (change.thread_root_id) return channels;
  const count = Math.floor(Number(change.unread_count));
  const unread = Number.isFinite(count) ? Math.max(0, count) : 0;
  const channel = channels.find((entry) => entry.id === change.channel_id);
  if (!channel || channel.unread_count === unread) return channels;
  return channels.map((entry) => (entry === channel ? { ...channel, unread_count: unread } : entry));
}

/** The service says that a conversation was read, or marked unread, here or on another device. */
export function handleReadChanged(change: ReadChange): void {
  if (!change.channel_id) return;
  if (change.badge !== undefined) setBadgeCount(change.badge);
  const state = getState();
  if ((change.org_id || null) !== state.contextOrgId) {
    void refreshContextUnread();
    return;
  }
  if (change.unread_count > 0) {
    keptUnread.hold(change.channel_id, change.thread_root_id);
    keptUnread.keep({
      channelId: openMainViewId(state) ? null : state.activeChannelId,
      threadRootId: state.openThreadId,
    });
  }
  if (change.thread_root_id) {
    const { state: threadList, unknown } = applyThreadReadChange(state.threadList, change);
    if (unknown) scheduleThreadInboxReload();
    else if (threadList !== state.threadList) setState({ threadList });
    return;
  }
  const channels = applyChannelUnread(state.channels, change);
  if (channels !== state.channels) setState({ channels });
}

/** A thread reply arrived over the live socket. */
export function noteThreadMessage(reply: Message): void {
  const { channel_id: channelId, thread_root_id: rootId, author, meta } = reply;
  if (!rootId) return;
  const state = getState();
  const place = { orgId: state.contextOrgId, channelId, threadRootId: rootId };
  const open = isConversationVisible(visibilityInput(state), place) && !keptUnread.has(channelId, rootId);
  const mine = isOwnMessage(reply);
  const quiet = isQuietSystemMessage(author.type, meta) || isSetupActionMessage(author.type, meta);
  const { state: threadList, unknown } = applyThreadReply(state.threadList, reply, { mine, quiet, open });
  if (unknown) scheduleThreadInboxReload();
  else if (threadList !== state.threadList) setState({ threadList });
  if (open && !mine) scheduleThreadRead(channelId, rootId);
}

export async function markThreadUnread(message: Message): Promise<void> {
  const change = await getApi()?.markUnread(message.id);
  if (change) handleReadChanged({ ...change, badge: change.unread_conversations ?? change.badge });
}
