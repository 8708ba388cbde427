import { expect, test } from 'vitest';
import { isStopped, noteGoingOn, noteStopped } from './stopped-runs';

test.each(['r-2', null])("a late refusal of one Stop doesn't release the next run: %s", (next) => {
  noteStopped('nora', 'r-1');
  noteStopped('nora', next);
  noteGoingOn('nora', ['r-1']);
  expect(isStopped('nora', next)).toBe(true);
  noteGoingOn('nora', [next]);
  expect(isStopped('nora', next)).toBe(false);
});
