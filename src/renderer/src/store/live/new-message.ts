import type { Message } from '@/lib/records/messages';
import { withoutTyping } from '@/store/agents/typing';
import { countMessage, setUnread } from '@/store/conversations/channel-list';
import { noteArrival } from '@/store/conversations/fresh-messages';
import { insertMessage } from '@/store/conversations/messages';
import { noteThreadMessage } from '@/store/conversations/read-state';
import { scheduleBadgeRefresh } from '@/store/inbox/badge';
import { keptUnread, markConversationRead } from '@/store/inbox/kept-unread';
import { maybeNotify } from '@/store/inbox/notifications';
import { isConversationVisible, visibilityInput } from '@/store/place/visibility';
import { isOwnMessage, isQuietSystemMessage, isSetupActionMessage } from '../message-facts';
import { getState, setState } from '../state';

/** Handles a message that arrived over the live socket: adds it, updates the counts and notifies the person. */
export function noteNewMessage(message: Message): void {
  const first = noteArrival(message.id);
  insertMessage(message);
  // A message that arrives again was already counted and announced.
  if (!first) return;
  const { author, channel_id: channelId } = message;
  if (author.type === 'agent' && author.id) agentSpoke(author.id, channelId);
  const state = getState();
  const seen =
    isConversationVisible(visibilityInput(state), { orgId: state.contextOrgId, channelId }) &&
    !keptUnread.has(channelId);
  const own = isOwnMessage(message);
  const quiet =
    isQuietSystemMessage(author.type, message.meta) || isSetupActionMessage(author.type, message.meta);
  countMessage(channelId, message.created_at, !seen && !own && !quiet && !message.thread_root_id);
  const now = getState().channels.find((channel) => channel.id === channelId);
  if (now?.unread_count === 1) scheduleBadgeRefresh();
  if (seen && !own) {
    setUnread(channelId, 0);
    void markConversationRead(channelId);
  }
  if (message.thread_root_id) noteThreadMessage(message);
  maybeNotify(message);
}

const agentSpoke = (agentId: string, channelId: string) =>
  setState(({ typing, pulses }) => ({
    typing: withoutTyping(typing, agentId, [channelId]),
    pulses: { ...pulses, [agentId]: (pulses[agentId] ?? 0) + 1 },
  }));
