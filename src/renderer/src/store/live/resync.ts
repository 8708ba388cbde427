import { bump } from 'bolm-ui/bump';
import { backOff } from '@/lib/back-off';
import { syncTimeZone } from '@/store/agents/humans';
import { counters, getApi, getState, setState } from '../state';
import type { MessageList } from '../types';
import { catchUpRecords } from './catch-up';
import { AFTER_DISCONNECT, AFTER_LOAD, messagesFailed } from './reloads';

const FIRST_RETRY_MS = 5_000;
const LONGEST_RETRY_MS = 300_000;

const outdated = (lists: Readonly<Record<string, MessageList>>) =>
  Object.fromEntries(Object.entries(lists).map(([id, list]) => [id, { ...list, stale: true }]));

/** Updates the workspace after a disconnect. Everything loaded before may be outdated, because events were missed. */
export function resyncWorkspace(): Promise<void> {
  // Even the visible lists are marked as outdated, because the person may leave them before they are reloaded.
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
 * Reloads what may have changed, and repeats this if a request fails. A service that has just become available again
 * may still fail, and the missing messages would stay missing.
 */
async function catchUp(afterBreak: boolean, attempt = 0): Promise<void> {
  if (!getApi()) return;
  const id = ++lastCatchUp;
  const generation = counters.loadGeneration;
  // After another reconnect, a new call of `catchUp` replaces this one.
  const isStale = () => id !== lastCatchUp || generation !== counters.loadGeneration;
  const tryAgain = () =>
    setTimeout(
      () => {
        if (!isStale() && getState().conn === 'live') void catchUp(afterBreak, attempt + 1);
      },
      backOff(attempt, FIRST_RETRY_MS, LONGEST_RETRY_MS),
    );
  const caughtUp = await catchUpRecords(afterBreak);
  if (isStale() || getState().conn === 'offline') return;
  // The computer may have been moved to another time zone while asleep. Checking this earlier would delay the start.
  void syncTimeZone();
  await Promise.all((afterBreak ? AFTER_DISCONNECT : AFTER_LOAD).map((read) => read()));
  bump();
  if (!isStale() && (!caughtUp || messagesFailed())) tryAgain();
}
