import { openMainViewId } from '../main-views';
import type { AppState } from '../types';

/** The conversation that the person is viewing, in the form in which it is reported to the service. */
export interface PresenceData {
  channel_id: string;
  thread_root_id: string | null;
  /** Whether the channel's own messages are in view, not only one of its threads. */
  main: boolean;
}

/** Returns the channel in the main area, or null if another view covers it. */
export const channelInPlace = (state: AppState): string | null =>
  openMainViewId(state) === null && state.awaitedAgentId === null ? state.activeChannelId : null;

interface VisibilityInput {
  focused: boolean;
  busy: boolean;
  contextOrgId: string | null;
  /** The channel whose messages are shown, in the main area or beside the board. */
  channelId: string | null;
  /** The thread in the side panel. It may belong to another channel. */
  openThreadId: string | null;
  threadChannelId: string | null;
}

export function visibilityInput(state: AppState): VisibilityInput {
  const { openThreadId } = state;
  return {
    // The settings cover all conversations.
    focused: state.focused && state.settingsOpen === null,
    busy: state.loading || state.switchingTo !== null,
    contextOrgId: state.contextOrgId,
    channelId: channelInPlace(state) ?? state.boardTalkId,
    openThreadId,
    threadChannelId: (openThreadId && state.threads[openThreadId]?.items[0]?.channel_id) || null,
  };
}

const nobodyLooks = (input: VisibilityInput) => !input.focused || input.busy;

/** Returns the thread in view, which may belong to another channel than the one beside it. */
export function visibleThread(input: VisibilityInput): { channelId: string; rootId: string } | null {
  const { openThreadId: rootId, threadChannelId: channelId } = input;
  return rootId && channelId && !nobodyLooks(input) ? { channelId, rootId } : null;
}

/** Returns what to report to the service: one channel, and the open thread only if it belongs to that channel. */
export function visibleConversation(input: VisibilityInput): PresenceData | null {
  if (nobodyLooks(input)) return null;
  const thread = visibleThread(input);
  const { channelId } = input;
  if (!channelId)
    return thread && { channel_id: thread.channelId, thread_root_id: thread.rootId, main: false };
  const own = thread?.channelId === channelId;
  return { channel_id: channelId, thread_root_id: own ? thread.rootId : null, main: true };
}

interface ConversationPlace {
  orgId?: string | null;
  channelId: string;
  threadRootId?: string | null;
}

export function isConversationVisible(input: VisibilityInput, place: ConversationPlace): boolean {
  if ((place.orgId || null) !== input.contextOrgId) return false;
  if (place.threadRootId) {
    const thread = visibleThread(input);
    return thread?.rootId === place.threadRootId && thread.channelId === place.channelId;
  }
  const view = visibleConversation(input);
  return view?.main === true && view.channel_id === place.channelId;
}
