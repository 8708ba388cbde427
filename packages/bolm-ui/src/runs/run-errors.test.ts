/*
 * Checks how the list of failed runs shrinks when one is dismissed, and when a run's new state
 * makes it outdated.
 */
import { expect, test } from 'vitest';
import { countRunErrors, isRunErrorListOutdated, loadedRunErrors, withoutDismissedRun } from './run-errors';

const item = (run_id: string) => ({ run_id, agent_id: 'a', failed_at: '2026-03-01T10:00:00Z' });

// The total of 7 exceeds the two loaded items, so the count must fall to 6, not to the list's
// length. `toBe` demands the same object back when nothing was removed.
test('dismissing a run lowers the count once, and dismissing it again changes nothing', () => {
  const loaded = loadedRunErrors({ errors: [item('r1'), item('r2')], total: 7 });
  const left = withoutDismissedRun(loaded, 'r1');
  expect(left.items).toEqual([item('r2')]);
  expect(countRunErrors(left)).toBe(6);
  expect(withoutDismissedRun(left, 'r1')).toBe(left);
});

// The list holds only `r1` each time. "Interrupted." counts as a stop, so `r2` isn't missing from
// it.
test.each([
  ['a new failure', { run_id: 'r2', status: 'failed', error: 'timeout' }, true],
  ['a known failure', { run_id: 'r1', status: 'error' }, false],
  ['a listed run that works again', { run_id: 'r1', status: 'running' }, true],
  ['a stop that is reported as a failure', { run_id: 'r2', status: 'failed', error: 'Interrupted.' }, false],
  ['an ordinary end', { run_id: 'r2', status: 'completed' }, false],
])('detects whether the list of failed runs is outdated after %s', (_name, run, concerned) => {
  expect(isRunErrorListOutdated(run, [item('r1')])).toBe(concerned);
});
