import { signal } from 'bolm-ui/refresh';
import { reloadBoardCards } from './board';
import { catchUpRecords } from './catch-up';
import { loadMcpServers } from './mcp-servers';
import { mergeMessages } from './message-lists';
import { loadLatestMessages } from './message-loading';
import { liveRunIds, refreshRuns } from './run-updates';
import { loadRunErrors } from './runs';
import { counters, getApi, getState, setState } from './state';
import { loadThreadList } from './thread-inbox';

const FIRST_RETRY_MS = 5_000;
const LONGEST_RETRY_MS = 300_000;

let lastResync = 0;

/**
 * Catches up after the live socket was away: events were missed, so nothing loaded before can be trusted. A
 * service that has only just come back may still fail; without another try the gap would stay in plain view.
 */
export async function resyncWorkspace(attempt = 0): Promise<void> {
  if (!getApi()) return;
  const resync = ++lastResync;
  const generation = counters.loadGeneration;
  const overtaken = () => resync !== lastResync || generation !== counters.loadGeneration;
  const tryAgain = () => {
    const delay = Math.min(LONGEST_RETRY_MS, FIRST_RETRY_MS * 2 ** attempt);
    setTimeout(() => {
      // Another return of the socket starts anew by itself.
      if (!overtaken() && getState().conn === 'live') void resyncWorkspace(attempt + 1);
    }, delay);
  };
  setState((state) => ({
    typing: {},
    // The active one too: the person may leave it before its newest page has come.
    lists: Object.fromEntries(
      Object.entries(state.lists).map(([id, list]) => [id, { ...list, stale: true }]),
    ),
  }));
  if (!(await catchUpRecords())) return tryAgain();
  void loadMcpServers();
  void reloadBoardCards();
  void loadThreadList();
  void loadRunErrors();
  await refreshRuns(liveRunIds(), { live: true });
  const { activeChannelId } = getState();
  if (activeChannelId && !overtaken()) {
    await loadLatestMessages(activeChannelId, true);
    if (getState().lists[activeChannelId]?.stale) tryAgain();
  }
  signal.bump();
  if (!overtaken()) await refreshOpenThread();
}

async function refreshOpenThread(): Promise<void> {
  const { openThreadId, threads } = getState();
  const root = openThreadId && threads[openThreadId]?.items.find((message) => message.id === openThreadId);
  if (!root) return;
  const messages = await getApi()
    ?.listMessages(root.channel_id, { thread_root_id: root.id, limit: 100 })
    .catch(() => null);
  if (!messages) return;
  setState((state) => {
    const list = state.threads[root.id];
    if (!list) return {};
    return {
      threads: { ...state.threads, [root.id]: { ...list, items: mergeMessages(list.items, messages) } },
    };
  });
}
