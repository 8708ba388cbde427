import { expect, test } from 'vitest';
import { holdRuns, isStopped } from './stopped-runs';

test("a late answer to one Stop doesn't let go what the next one holds", () => {
  const letFirstGo = holdRuns('nora', ['r-1']);
  const letSecondGo = holdRuns('nora', ['r-2']);
  letFirstGo();
  expect(isStopped('nora', 'r-2')).toBe(true);
  letSecondGo();
  expect(isStopped('nora', 'r-2')).toBe(false);
});
