import { openMainViewId } from '../main-views';
import type { AppState } from '../types';

/** What the person looks at. */
export interface PresenceData {
  channel_id: string;
  thread_root_id: string | null;
  /** The channel's own messages are in view, not only one of its threads. */
  main: boolean;
}

/** The channel that stands in the main area, unless something lies over it. */
export const channelInPlace = (state: AppState): string | null =>
  openMainViewId(state) === null && state.awaitedAgentId === null ? state.activeChannelId : null;

interface VisibilityInput {
  focused: boolean;
  busy: boolean;
  contextOrgId: string | null;
  /** Whose own messages are drawn: in their usual place, or beside the board. */
  channelId: string | null;
  /** In the side panel, whatever lies beside it. */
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

/** The thread in view. It may belong to another channel than the one beside it. */
export function visibleThread(input: VisibilityInput): { channelId: string; rootId: string } | null {
  const { openThreadId: rootId, threadChannelId: channelId } = input;
  return rootId && channelId && !nobodyLooks(input) ? { channelId, rootId } : null;
}

/** What the service is told: one channel, with a thread only if it is this channel's. */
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
