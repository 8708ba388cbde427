import { emitPageEvent } from '@/lib/page-events';
import { loadMcpServers } from '@/store/agents/mcp-servers';
import { liveRunIds, refreshRuns } from '@/store/agents/run-updates';
import { loadRunErrors } from '@/store/agents/runs';
import { refreshMessages } from '@/store/conversations/message-loading';
import { refreshShownThread } from '@/store/conversations/threads';
import { refreshBadge } from '@/store/inbox/badge';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { clearReadNotifications } from '@/store/inbox/notifications';
import { shownNotifications } from '@/store/inbox/shown-notifications';
import { loadThreadList } from '@/store/inbox/thread-inbox';
import { emitBoardChanged, reloadBoardCards } from '../board';
import { getState } from '../state';
import type { MessageList } from '../types';
import type { LiveData } from './live-data';

export async function loadCounts(): Promise<void> {
  void refreshBadge();
  void loadRunErrors();
  void reloadBoardCards();
  void refreshContextUnread();
  // Only notifications from before the request can be outdated. Later ones are new.
  const shown = shownNotifications();
  await loadThreadList();
  clearReadNotifications(shown);
}

const counts = () => void loadCounts();
const contexts = () => emitPageEvent('bolm-context');
const previews = () => emitPageEvent('bolm-preview');

async function runs(): Promise<void> {
  emitPageEvent('bolm-activity');
  await refreshRuns(liveRunIds(), { live: true });
}

const channelsInView = () => {
  const { activeChannelId, boardTalkId } = getState();
  return [activeChannelId, boardTalkId].filter((id) => id !== null);
};

/** Reloads the visible conversations. Others are reloaded when they are opened. */
async function messagesInView(): Promise<void> {
  emitPageEvent('bolm-instructions');
  await Promise.all([...channelsInView().map(refreshMessages), refreshShownThread()]);
}

export function messagesFailed(): boolean {
  const { openThreadId, lists, threads } = getState();
  const inView: (MessageList | undefined)[] = channelsInView().map((id) => lists[id]);
  return [...inView, threads[openThreadId ?? '']].some((list) => list?.stale && list.error);
}

/**
 * How to reload what each live event changes, after some may have been missed. `catchUpRecords` reloads the `records`
 * before all others. `passing` events change nothing lasting, or the view that needs them reloads by itself.
 */
const RELOADS: Record<keyof LiveData, (() => unknown) | 'records' | 'passing'> = {
  'message.created': messagesInView,
  'message.updated': messagesInView,
  'notify.subscribed': 'passing',
  'notify.message': counts,
  'notify.clear': counts,
  'read.changed': counts,
  'channel.created': 'records',
  'channel.updated': 'records',
  'channel.deleted': 'records',
  'agent.status': 'records',
  'agent.updated': 'records',
  'agent.created': 'records',
  'agent.deleted': 'records',
  'agent.run': runs,
  'agent.step': runs,
  'agent.mailbox': 'records',
  'agent.ssh_key': () => emitPageEvent('bolm-ssh-key'),
  'agent.typing': 'passing',
  'agent.typing.stop': 'passing',
  'bolm.situation': 'passing',
  'labels.changed': counts,
  'run_errors.changed': counts,
  'human.updated': 'records',
  'preview.updated': previews,
  'preview.deleted': previews,
  'mcp.server': () => void loadMcpServers(),
  'context.updated': contexts,
  'context.reset': contexts,
  'board.updated': emitBoardChanged,
  'memory.changed': () => emitPageEvent('bolm-memory'),
  'voice.call.ended': 'passing',
};

type Reads = readonly (() => unknown)[];

export const AFTER_DISCONNECT: Reads = [...new Set(Object.values(RELOADS))].filter(
  (read) => typeof read === 'function',
);
/** Reloaded after each workspace load, because changes before the live socket opened may be missing. */
export const AFTER_LOAD: Reads = [counts, runs, messagesInView];
