import { keptUnread, markConversationRead } from './kept-unread';
import { clearNotifications, visibleNotifyKeys } from './shown-notifications';
import { lastPresenceSent, presenceMessage } from './socket-greeting';
import { getApi, getState } from './state';
import { type PresenceData, visibilityInput, visibleConversation } from './visibility';

let lastView: PresenceData | null = null;

/** Runs after every write of the store: what came into view is read, and its notifications go. */
export function syncPresence(): void {
  const state = getState();
  const input = visibilityInput(state);
  if (keptUnread.size > 0) {
    keptUnread.keep({
      channelId: input.threadsOpen || input.fullPage ? null : state.activeChannelId,
      threadRootId: state.openThreadId,
    });
  }
  const view = visibleConversation(input);
  const before = lastView;
  lastView = view;
  const told = JSON.stringify(view);
  if (view && told !== JSON.stringify(before)) {
    clearNotifications(visibleNotifyKeys(view));
    const rootId = view.thread_root_id;
    if (rootId && rootId !== before?.thread_root_id && !keptUnread.has(view.channel_id, rootId)) {
      markConversationRead(view.channel_id, rootId);
    }
  }
  if (told !== lastPresenceSent()) getApi()?.send(presenceMessage());
}
