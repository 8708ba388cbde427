import { keptUnread, markConversationRead } from '@/store/inbox/kept-unread';
import { clearNotifications, notifyKey, visibleNotifyKeys } from '@/store/inbox/shown-notifications';
import { visibilityInput, visibleConversation, visibleThread } from '@/store/place/visibility';
import { getApi, getState } from '../state';
import { lastPresenceSent, presenceMessage } from './socket-greeting';

let lastSeen: { keys: string[]; rootId?: string } = { keys: [] };

/**
 * Reports to the service what the person is viewing, and removes its notifications. A thread that comes into view is
 * marked as read. Runs after every write to the store.
 */
export function syncPresence(): void {
  const input = visibilityInput(getState());
  if (keptUnread.size > 0) keptUnread.keep({ channelId: input.channelId, threadRootId: input.openThreadId });
  const view = visibleConversation(input);
  const thread = visibleThread(input);
  const keys = visibleNotifyKeys(view);
  if (thread) keys.push(notifyKey(thread.channelId, thread.rootId));
  const before = lastSeen;
  lastSeen = { keys: [...new Set(keys)], rootId: thread?.rootId };
  if (lastSeen.keys.join() !== before.keys.join()) {
    clearNotifications(lastSeen.keys);
    if (thread && thread.rootId !== before.rootId && !keptUnread.has(thread.channelId, thread.rootId)) {
      void markConversationRead(thread.channelId, thread.rootId);
    }
  }
  if (JSON.stringify(view) !== lastPresenceSent()) getApi()?.send(presenceMessage());
}
