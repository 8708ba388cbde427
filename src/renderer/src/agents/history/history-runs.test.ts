/*
 * Checks how a run is presented: the status it gets, how its duration is worded and which of its
 * fields the search reads. The expected texts are German where they are translated.
 */
import { expect, test } from 'vitest';
import type { RunInfo } from '@/lib/records/runs';
import { matchesSearch, runDisplayStatus, runDuration } from './history-runs';

/**
 * A completed run without times, trigger or error; each case adds just the fields it is about.
 */
const run = (more: Partial<RunInfo>): RunInfo => ({
  run_id: 'r',
  agent_id: 'a',
  status: 'completed',
  ...more,
});

test.each([
  [{ status: 'error', error: 'No access' }, 'failed'],
  [{ status: 'failed', error: ' Interrupted. ' }, 'stopped'],
  [{ outcome: 'silent' }, 'silent'],
  [{ status: 'running', outcome: 'silent' }, 'running'],
])('a run with %o is shown as %s', (more, status) => {
  // The run with the error ` Interrupted. ` shows why stopped runs are tested for before failed
  // ones: its status alone says `failed`.
  expect(runDisplayStatus(run(more))).toBe(status);
});

test.each([
  [200, '1 s'],
  [59_400, '59 s'],
  [59_900, '59 s'],
  [90_000, '2 Min.'],
])('a duration of %i ms is shown as %s', (ms, text) => {
  const started = Date.parse('2026-03-01T10:00:00Z');
  const times = {
    started_at: new Date(started).toISOString(),
    finished_at: new Date(started + ms).toISOString(),
  };
  expect(runDuration(run(times))).toBe(text);
});

test('the search covers the trigger and the error of a run', () => {
  const order = run({
    source: 'module_event',
    error: 'Timeout',
    trigger: { title: 'Order 22', module_display_name: 'Shop', event_label: 'Cancelled', url: 'hidden' },
  });
  // `zu lange` isn't in any field of the run. It is found through the translated reason for
  // `Timeout`, while the trigger's address isn't searched.
  const found = ['order 22', 'shop', 'cancelled', 'timeout', 'zu lange', 'hidden'].map((text) =>
    matchesSearch(order, text),
  );
  expect(found).toEqual([true, true, true, true, true, false]);
});
