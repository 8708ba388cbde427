// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { MemoryEntry } from '@/lib/records/memories';
import { setApi, setState } from '@/store/state';
import { getMemoryState, reloadMemories, resetMemoryStore, subscribeMemoryStore } from './memory-store';

/**
 * One item per call of listMemories, in call order. Its length therefore counts the loads, and a
 * test decides when and how each one ends.
 */
let answers: { resolve: (list: string[]) => void; reject: (error: Error) => void }[] = [];
let end: () => void;

// The subscription at the end is essential: without a listener, reloadMemories returns at once and
// no request would be made.
beforeEach(() => {
  vi.useFakeTimers();
  answers = [];
  const listMemories = () =>
    new Promise<MemoryEntry[]>((resolve, reject) => {
      // The entries have just a name, which is all that these tests read.
      answers.push({ resolve: (names) => resolve(names.map((name) => ({ name }) as MemoryEntry)), reject });
    });
  setApi({ listMemories, listMemoryLinks: async () => [] } as unknown as ApiClient);
  end = subscribeMemoryStore(() => {});
});
// The listener ends before the organisation is set back. Otherwise, that change could start
// another load.
afterEach(() => {
  end();
  resetMemoryStore();
  setState({ contextOrgId: null });
  setApi(undefined);
  vi.useRealTimers();
});

const names = () => getMemoryState().list?.map(({ name }) => name) ?? null;
/**
 * Advancing by 0 ms lets pending promise callbacks run without reaching the quiet period of the
 * store.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

test('reloads requested while a load is running wait for one further load', async () => {
  const done = vi.fn();
  void reloadMemories();
  void reloadMemories().then(done);
  void reloadMemories();
  answers[0]!.resolve(['old']);
  await settle();
  // The two extra requests led to one second load, and their caller still waits, since the first
  // response may be older than the request.
  expect([names(), answers.length, done.mock.calls.length]).toEqual([['old'], 2, 0]);
  answers[1]!.resolve(['new']);
  await settle();
  expect([names(), answers.length, done.mock.calls.length]).toEqual([['new'], 2, 1]);
});

test('changes in quick succession cause one reload, and a failed reload keeps the list', async () => {
  void reloadMemories();
  answers[0]!.resolve(['kept']);
  for (let n = 0; n < 3; n++) {
    window.dispatchEvent(new Event('bolm-memory'));
    await vi.advanceTimersByTimeAsync(100);
  }
  // The events came at 0, 100 and 200 ms and it is now 300 ms. A timer that didn't restart would
  // have fired at 250.
  expect(answers.length).toBe(1);
  // Reaches 450 ms, which is 250 ms after the last event.
  await vi.advanceTimersByTimeAsync(150);
  expect(answers.length).toBe(2);
  answers[1]!.reject(new Error('down'));
  await settle();
  expect([names(), getMemoryState().err]).toEqual([['kept'], new Error('down')]);
});

test('a switch to another organisation clears the memories and ignores a late response', async () => {
  void reloadMemories();
  answers[0]!.resolve(['mine']);
  await settle();
  void reloadMemories();
  // Clears the list and starts a third request at once, without waiting for the second, which is
  // still open.
  setState({ contextOrgId: 'other' });
  expect(names()).toBeNull();
  // The old organisation answers first, so its names would show up if the store didn't compare
  // generations.
  answers[1]!.resolve(['mine, late']);
  answers[2]!.resolve(['theirs']);
  await settle();
  expect(names()).toEqual(['theirs']);
});
