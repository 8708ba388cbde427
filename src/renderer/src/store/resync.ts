import { bump } from 'bolm-ui/bump';
import { backOff } from '@/lib/back-off';
import { tellNews } from '@/lib/live-news';
import { refreshBadge } from './badge';
import { reloadBoardCards } from './board';
import { catchUpRecords } from './catch-up';
import { refreshContextUnread } from './context-unread';
import { syncTimeZone } from './humans';
import { loadMcpServers } from './mcp-servers';
import { refreshMessages } from './message-loading';
import { liveRunIds, refreshRuns } from './run-updates';
import { loadRunErrors } from './runs';
import { counters, getApi, getState, setState } from './state';
import { loadThreadList } from './thread-inbox';
import { refreshShownThread } from './threads';
import type { MessageList } from './types';

const FIRST_RETRY_MS = 5_000;
const LONGEST_RETRY_MS = 300_000;

const outdated = (lists: Readonly<Record<string, MessageList>>) =>
  Object.fromEntries(Object.entries(lists).map(([id, list]) => [id, { ...list, stale: true }]));

/** Catches up after the live socket was away: events were missed, so nothing loaded before can be trusted. */
export function resyncWorkspace(): Promise<void> {
  // The lists in view too: the person may leave them before their newest page has come.
  setState(({ lists, threads }) => ({
    typing: {},
    lists: outdated(lists),
    threads: outdated(threads),
  }));
  void loadMcpServers();
  return catchUp(true);
}

/** What happened between the answers of a load and its first live event came with neither. */
export function catchUpAfterLoad(): Promise<void> {
  setState(({ lists, threads }) => ({ lists: outdated(lists), threads: outdated(threads) }));
  return catchUp(false);
}

/** What live events keep up to date, beside the records and messages. */
export function loadCounts(): void {
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  void reloadBoardCards();
}

let lastCatchUp = 0;

/**
 * A service that has only just come back may still fail; without another try the gap would stay in plain view.
 */
async function catchUp(withProfile: boolean, attempt = 0): Promise<void> {
  if (!getApi()) return;
  const id = ++lastCatchUp;
  const generation = counters.loadGeneration;
  // Another return of the socket starts anew by itself.
  const overtaken = () => id !== lastCatchUp || generation !== counters.loadGeneration;
  const tryAgain = () =>
    setTimeout(
      () => {
        if (!overtaken() && getState().conn === 'live') void catchUp(withProfile, attempt + 1);
      },
      backOff(attempt, FIRST_RETRY_MS, LONGEST_RETRY_MS),
    );
  const caughtUp = await catchUpRecords(withProfile);
  if (overtaken() || getState().conn === 'offline') return;
  if (!caughtUp) return void tryAgain();
  loadCounts();
  if (withProfile) {
    // Back from a sleep, the computer may be elsewhere.
    void syncTimeZone();
    tellNews('bolm-activity');
    tellNews('bolm-board');
    tellNews('bolm-memory');
  }
  await Promise.all([refreshRuns(liveRunIds(), { live: true }), refreshShownMessages()]);
  bump();
  if (overtaken()) return;
  const { activeChannelId, openThreadId, lists, threads } = getState();
  const shown = [lists[activeChannelId ?? ''], threads[openThreadId ?? '']];
  if (shown.some((list) => list?.stale && list.error)) tryAgain();
}

async function refreshShownMessages(): Promise<void> {
  const { activeChannelId } = getState();
  await Promise.all([activeChannelId && refreshMessages(activeChannelId), refreshShownThread()]);
}
