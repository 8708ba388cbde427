/*
 * Sets `process.argv` by hand, reads what `startAgain` passes to the mocked `app.relaunch`, and
 * restores the real arguments afterwards.
 */
import { app } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { startAgain } from './start-again';

const before = process.argv;
afterEach(() => {
  process.argv = before;
});

test('the next run shows its window, and opens the new link instead of the old one', () => {
  const relaunch = vi.spyOn(app, 'relaunch').mockReturnValue();
  // 'electron' falls to `slice(1)`, the flag and the old link to the filter, which leaves
  // 'folder'.
  process.argv = ['electron', 'folder', '--hidden', 'zavi-bolm://dm/old'];
  startAgain('zavi-bolm://dm/new');
  startAgain(null);
  expect(relaunch.mock.calls.map(([options]) => options?.args)).toEqual([
    ['folder', 'zavi-bolm://dm/new'],
    ['folder'],
  ]);
});
