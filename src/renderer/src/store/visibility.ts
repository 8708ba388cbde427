/*
 * Works out which conversation the person can actually see, and whether a given place is that
 * conversation. The app state is first reduced to the few values that matter, and the two checks
 * work on this reduced input alone, without reading the store.
 */
import { openMainViewId } from './main-views';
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
  // The threads view doesn't count as a full page because it can show a conversation itself. A
  // thread's channel is taken from the first message in its list, so it is null until that list
  // has one.
  return {
    focused: state.focused,
    fullPage: !state.threadsOpen && openMainViewId(state) !== null,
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
    // An open thread stands beside its channel here, so both are visible at once.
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
  // A missing organisation and null both mean the personal context.
  if (!view || (place.orgId || null) !== input.contextOrgId || view.channel_id !== place.channelId)
    return false;
  return place.threadRootId ? view.thread_root_id === place.threadRootId : view.main;
}
