import { lastPresenceSent, presenceMessage } from '@/lib/api/socket-greeting';
import { keptUnread, markConversationRead } from './read-state';
import { getApi, getBridge, getState } from './state';
import type { AppState } from './types';

/** What the person looks at. */
export interface PresenceData {
  channel_id: string;
  thread_root_id: string | null;
  /** The channel's own messages are in view, not only one of its threads. */
  main: boolean;
}

export interface VisibilityInput {
  focused: boolean;
  fullPage: boolean;
  busy: boolean;
  contextOrgId: string | null;
  activeChannelId: string | null;
  openThreadId: string | null;
  threadsOpen: boolean;
  threadChannelId: string | null;
}

export function visibilityInput(state: AppState): VisibilityInput {
  const { openThreadId } = state;
  return {
    focused: state.focused,
    fullPage: state.filesOpen || state.memoryOpen || state.boardOpen || state.modulesOpen,
    busy: state.loading || state.switchingTo !== null,
    contextOrgId: state.contextOrgId,
    activeChannelId: state.activeChannelId,
    openThreadId,
    threadsOpen: state.threadsOpen,
    threadChannelId: (openThreadId && state.threads[openThreadId]?.items[0]?.channel_id) || null,
  };
}

export function visibleConversation(input: VisibilityInput): PresenceData | null {
  if (!input.focused || input.fullPage || input.busy) return null;
  if (!input.threadsOpen) {
    const { activeChannelId, openThreadId } = input;
    return activeChannelId ? { channel_id: activeChannelId, thread_root_id: openThreadId, main: true } : null;
  }
  return input.openThreadId && input.threadChannelId
    ? { channel_id: input.threadChannelId, thread_root_id: input.openThreadId, main: false }
    : null;
}

export interface ConversationPlace {
  orgId?: string | null;
  channelId: string;
  threadRootId?: string | null;
}

export function isConversationVisible(input: VisibilityInput, place: ConversationPlace): boolean {
  const view = visibleConversation(input);
  if (!view || (place.orgId || null) !== input.contextOrgId || view.channel_id !== place.channelId)
    return false;
  return place.threadRootId ? view.thread_root_id === place.threadRootId : view.main;
}

/** Names a conversation among the notifications that are shown. */
export const notifyKey = (channelId: string, threadRootId?: string | null): string =>
  `${channelId}:${threadRootId || 'main'}`;

export const visibleNotifyKeys = (view: PresenceData | null): string[] =>
  view
    ? [
        ...(view.main ? [notifyKey(view.channel_id)] : []),
        ...(view.thread_root_id ? [notifyKey(view.channel_id, view.thread_root_id)] : []),
      ]
    : [];

export function clearNotifications(keys: string[]): void {
  if (keys.length > 0)
    getBridge()
      ?.notifyClear(keys)
      .catch(() => {});
}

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
