import { tellNews } from '@/lib/live-news';
import { refreshBadge } from './badge';
import { reloadBoardCards, tellBoardChanged } from './board';
import { refreshContextUnread } from './context-unread';
import type { LiveData } from './live-data';
import { loadMcpServers } from './mcp-servers';
import { refreshMessages } from './message-loading';
import { clearReadNotifications } from './notifications';
import { liveRunIds, refreshRuns } from './run-updates';
import { loadRunErrors } from './runs';
import { shownNotifications } from './shown-notifications';
import { getState } from './state';
import { loadThreadList } from './thread-inbox';
import { refreshShownThread } from './threads';
import type { MessageList } from './types';

export async function loadCounts(): Promise<void> {
  void refreshBadge();
  void loadRunErrors();
  void reloadBoardCards();
  void refreshContextUnread();
  // One that comes while the service is asked is news.
  const shown = shownNotifications();
  await loadThreadList();
  clearReadNotifications(shown);
}

const counts = () => void loadCounts();
const contexts = () => tellNews('bolm-context');
const previews = () => tellNews('bolm-preview');

async function runs(): Promise<void> {
  tellNews('bolm-activity');
  await refreshRuns(liveRunIds(), { live: true });
}

const channelsInView = () => {
  const { activeChannelId, boardTalkId } = getState();
  return [activeChannelId, boardTalkId].filter((id) => id !== null);
};

/** The others follow once they are opened. */
async function messagesInView(): Promise<void> {
  tellNews('bolm-instructions');
  await Promise.all([...channelsInView().map(refreshMessages), refreshShownThread()]);
}

export function messagesFailed(): boolean {
  const { openThreadId, lists, threads } = getState();
  const inView: (MessageList | undefined)[] = channelsInView().map((id) => lists[id]);
  return [...inView, threads[openThreadId ?? '']].some((list) => list?.stale && list.error);
}

/**
 * How what each live event changes is read anew, once some may have been missed. `records`: with the agents, people and
 * channels, before all else. `passing`: nothing stays of it, or whoever waits for it asks by itself.
 */
const READ_ANEW: Record<keyof LiveData, (() => unknown) | 'records' | 'passing'> = {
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
  'agent.ssh_key': () => tellNews('bolm-ssh-key'),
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
  'board.updated': tellBoardChanged,
  'memory.changed': () => tellNews('bolm-memory'),
  'voice.call.ended': 'passing',
};

type Reads = readonly (() => unknown)[];

export const AFTER_BREAK: Reads = [...new Set(Object.values(READ_ANEW))].filter(
  (read) => typeof read === 'function',
);
/** What happened between the answers of a load and its first live event came with neither. */
export const AFTER_LOAD: Reads = [counts, runs, messagesInView];
