import { bump } from 'bolm-ui/bump';
import { backOff } from '@/lib/back-off';
import { syncTimeZone } from '@/store/agents/humans';
import { counters, getApi, getState, setState } from '../state';
import type { MessageList } from '../types';
import { catchUpRecords } from './catch-up';
import { AFTER_BREAK, AFTER_LOAD, messagesFailed } from './read-anew';

const FIRST_RETRY_MS = 5_000;
const LONGEST_RETRY_MS = 300_000;

const outdated = (lists: Readonly<Record<string, MessageList>>) =>
  Object.fromEntries(Object.entries(lists).map(([id, list]) => [id, { ...list, stale: true }]));

/** Catches up after the live socket was away: events were missed, so nothing loaded before can be trusted. */
export function resyncWorkspace(): Promise<void> {
  // The lists in view too: the person may leave them before their newest page has come.
  setState(({ lists, threads }) => ({
    typing: {},
    situations: {},
    lists: outdated(lists),
    threads: outdated(threads),
  }));
  return catchUp(true);
}

export function catchUpAfterLoad(): Promise<void> {
  setState(({ lists, threads }) => ({ lists: outdated(lists), threads: outdated(threads) }));
  return catchUp(false);
}

let lastCatchUp = 0;

/**
 * A service that has only just come back may still fail; without another try the gap would stay in plain view.
 */
async function catchUp(afterBreak: boolean, attempt = 0): Promise<void> {
  if (!getApi()) return;
  const id = ++lastCatchUp;
  const generation = counters.loadGeneration;
  // Another return of the socket starts anew by itself.
  const overtaken = () => id !== lastCatchUp || generation !== counters.loadGeneration;
  const tryAgain = () =>
    setTimeout(
      () => {
        if (!overtaken() && getState().conn === 'live') void catchUp(afterBreak, attempt + 1);
      },
      backOff(attempt, FIRST_RETRY_MS, LONGEST_RETRY_MS),
    );
  const caughtUp = await catchUpRecords(afterBreak);
  if (overtaken() || getState().conn === 'offline') return;
  if (!caughtUp) return void tryAgain();
  // After a sleep the computer may be elsewhere. Looking the zone up takes a moment that no start has to spare.
  void syncTimeZone();
  await Promise.all((afterBreak ? AFTER_BREAK : AFTER_LOAD).map((read) => read()));
  bump();
  if (!overtaken() && messagesFailed()) tryAgain();
}
