import { signal } from 'bolm-ui/refresh';
import { reloadBoardCards } from './board';
import { catchUpRecords } from './catch-up';
import { loadMcpServers } from './mcp-servers';
import { loadLatestMessages, mergeMessages } from './messages';
import { liveRunIds, refreshRuns } from './run-updates';
import { loadRunErrors } from './runs';
import { counters, getApi, getState, setState } from './state';
import { loadThreadList } from './thread-inbox';

/** Catches up after the live socket was away: events were missed, so nothing loaded before can be trusted. */
export async function resyncWorkspace(): Promise<void> {
  if (!getApi()) return;
  const generation = counters.loadGeneration;
  const overtaken = () => generation !== counters.loadGeneration;
  setState((state) => ({
    typing: {},
    // The active one too: the person may leave it before its newest page has come.
    lists: Object.fromEntries(
      Object.entries(state.lists).map(([id, list]) => [id, { ...list, stale: true }]),
    ),
  }));
  // After a failure the next return of the socket tries again.
  if (!(await catchUpRecords())) return;
  void loadMcpServers();
  void reloadBoardCards();
  void loadThreadList();
  void loadRunErrors();
  await refreshRuns(liveRunIds(), { live: true });
  const { activeChannelId } = getState();
  if (activeChannelId && !overtaken()) await loadLatestMessages(activeChannelId, true);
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
