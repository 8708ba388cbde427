/*
 * Applies a message from the live socket to the store. Each arrival is inserted, but only the
 * first one for an id goes on to the agent's state, the channel's count and time, the read state,
 * the notifications and the listeners. Whether the person sees the conversation is worked out
 * once, and that choice leads either to a higher unread count or to marking it read.
 */
import { sortChannels } from './channels';
import { noteArrival } from './fresh-messages';
import { keptUnread, markConversationRead } from './kept-unread';
import { newMessages } from './live-listeners';
import { isOwnMessage, isQuietSystemMessage, isSetupActionMessage } from './message-facts';
import { insertMessage } from './messages';
import { maybeNotify } from './notifications';
import { noteThreadMessage } from './read-state';
import type { Message } from './records';
import { getState, setState } from './state';
import { withoutTyping } from './typing';
import { isConversationVisible, visibilityInput } from './visibility';

/** A message arrived over the live socket. */
export function noteNewMessage(message: Message): void {
  const first = noteArrival(message.id);
  insertMessage(message);
  // Counted, announced and marked read already.
  if (!first) return;
  const { author, channel_id: channelId } = message;
  if (author.type === 'agent' && author.id) agentSpoke(author.id, channelId);
  const state = getState();
  // A channel in `keptUnread` counts as unseen even while it is on screen, so a message from
  // someone else raises its count and doesn't mark it read.
  const seen =
    isConversationVisible(visibilityInput(state), { orgId: state.contextOrgId, channelId }) &&
    !keptUnread.has(channelId);
  const own = isOwnMessage(message);
  countInChannel(message, !seen && !own);
  if (seen && !own) markConversationRead(channelId);
  if (message.thread_root_id) noteThreadMessage(message);
  maybeNotify(message);
  newMessages.tell(message);
}

/**
 * The pulse goes from missing to 1, then 2, so it changes even when the same agent speaks twice in
 * a row.
 */
const agentSpoke = (agentId: string, channelId: string) =>
  setState(({ typing, pulses }) => ({
    typing: withoutTyping(typing, agentId, [channelId]),
    pulses: { ...pulses, [agentId]: (pulses[agentId] ?? 0) + 1 },
  }));

function countInChannel(message: Message, unseen: boolean): void {
  const { author, meta } = message;
  const { channels } = getState();
  const channel = channels.find((entry) => entry.id === message.channel_id);
  if (!channel) return;
  // A message that fails one of these checks still moves `last_message_at`; an unread count of 3
  // just stays 3.
  const counts =
    unseen &&
    !message.thread_root_id &&
    !isQuietSystemMessage(author.type, meta) &&
    !isSetupActionMessage(author.type, meta);
  const next = {
    ...channel,
    last_message_at: message.created_at,
    unread_count: channel.unread_count + (counts ? 1 : 0),
  };
  const changed = channels.map((entry) => (entry === channel ? next : entry));
  // Only direct messages are ordered by time.
  setState({ channels: channel.kind === 'dm' ? sortChannels(changed) : changed });
}
