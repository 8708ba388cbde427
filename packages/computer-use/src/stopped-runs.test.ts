/*
 * Checks that taking back one Stop leaves a newer Stop of the same agent in force, with or without
 * a run id.
 */
import { expect, test } from 'vitest';
import { isStopped, letRunsContinue, noteStopped } from './stopped-runs';

test.each(['r-2', null])("a late refusal of one Stop doesn't release the next run: %s", (next) => {
  noteStopped('nora', 'r-1');
  noteStopped('nora', next);
  letRunsContinue('nora', ['r-1']);
  expect(isStopped('nora', next)).toBe(true);
  letRunsContinue('nora', [next]);
  expect(isStopped('nora', next)).toBe(false);
});
