import type { Channel, Message, ReadChange } from '@/lib/records/messages';
import { applyThreadReadChange } from '@/rules/thread-list';
import { setBadgeCount } from '@/store/inbox/badge';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { keptUnread, noteReadChange, readVersion } from '@/store/inbox/kept-unread';
import { addThreadReply, changeThreadList } from '@/store/inbox/thread-changes';
import { scheduleThreadInboxReload, scheduleThreadRead } from '@/store/inbox/thread-inbox';
import { isConversationVisible, visibilityInput } from '@/store/place/visibility';
import { isOwnMessage, isQuietSystemMessage, isSetupActionMessage } from '../message-facts';
import { getApi, getState } from '../state';
import { changeChannels, withUnread } from './channel-list';

/** Converts a count from the service to a whole number. Invalid and negative ones become 0. */
function wholeCount(value: unknown): number {
  const count = Math.floor(Number(value));
  return Number.isFinite(count) ? Math.max(0, count) : 0;
}

export const applyChannelUnread = (
  channels: Channel[],
  change: Pick<ReadChange, 'channel_id' | 'thread_root_id' | 'unread_count'>,
): Channel[] =>
  change.thread_root_id ? channels : withUnread(channels, change.channel_id, wholeCount(change.unread_count));

/** Handles the event that a conversation was read or marked as unread, here or on another device. */
export function handleReadChanged(change: ReadChange): void {
  if (!change.channel_id) return;
  noteReadChange(change.channel_id, change.thread_root_id);
  if (change.badge !== undefined) setBadgeCount(change.badge);
  const state = getState();
  if ((change.org_id || null) !== state.contextOrgId) {
    void refreshContextUnread();
    return;
  }
  if (change.unread_count > 0) {
    keptUnread.hold(change.channel_id, change.thread_root_id);
    const { channelId, openThreadId } = visibilityInput(state);
    keptUnread.keep({ channelId, threadRootId: openThreadId });
  }
  if (change.thread_root_id) {
    if (applyThreadReadChange(state.threadList, change).unknown) scheduleThreadInboxReload();
    else changeThreadList((list) => applyThreadReadChange(list, change).state);
    return;
  }
  changeChannels((channels) => applyChannelUnread(channels, change));
}

/** Updates the inbox after a thread reply arrived over the live socket. */
export function noteThreadMessage(reply: Message): void {
  const { channel_id: channelId, thread_root_id: rootId, author, meta } = reply;
  if (!rootId) return;
  const state = getState();
  const place = { orgId: state.contextOrgId, channelId, threadRootId: rootId };
  const open = isConversationVisible(visibilityInput(state), place) && !keptUnread.has(channelId, rootId);
  const mine = isOwnMessage(reply);
  const quiet = isQuietSystemMessage(author.type, meta) || isSetupActionMessage(author.type, meta);
  if (!state.threadList.items.some((item) => item.root.id === rootId)) scheduleThreadInboxReload();
  addThreadReply(reply, { mine, quiet, open });
  if (open && !mine) scheduleThreadRead(channelId, rootId);
}

export async function markThreadUnread(message: Message): Promise<void> {
  const { channel_id: channelId, thread_root_id: rootId } = message;
  const version = readVersion(channelId, rootId);
  const change = await getApi()?.markUnread(message.id);
  // A live event has already reported the change, and the person may have read the conversation again since.
  if (!change || version !== readVersion(channelId, rootId)) return;
  handleReadChanged({ ...change, badge: change.unread_conversations ?? change.badge });
}
