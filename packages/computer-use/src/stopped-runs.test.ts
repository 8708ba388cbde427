import { expect, test } from 'vitest';
import { isStopped, noteGoingOn, noteStopped } from './stopped-runs';

test("a late refusal of one Stop doesn't release the run that the next Stop ended", () => {
  noteStopped('nora', 'r-1');
  noteStopped('nora', 'r-2');
  noteGoingOn('nora', ['r-1']);
  expect(isStopped('nora', 'r-2')).toBe(true);
  noteGoingOn('nora', ['r-2']);
  expect(isStopped('nora', 'r-2')).toBe(false);
});
