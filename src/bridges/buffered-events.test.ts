/*
 * Checks with fake timers that early items are kept up to a limit and released to both callbacks
 * that subscribe in the same turn.
 */
import { expect, test, vi } from 'vitest';
import { BufferedEvents } from './buffered-events';

test('links that arrive before the page listens reach each of its first callbacks, once and in order', async () => {
  vi.useFakeTimers();
  const line = new BufferedEvents<[string]>();
  // The eleventh item exceeds the limit of ten and is dropped, so `link 10` is the last one kept.
  for (let n = 1; n <= 11; n++) line.push([`link ${n}`]);
  const [first, second]: [string[], string[]] = [[], []];
  const end = line.subscribe((link) => first.push(link));
  line.subscribe((link) => second.push(link));
  await vi.runAllTimersAsync();
  line.push(['late']);
  end();
  line.push(['later']);
  const kept = Array.from({ length: 10 }, (_, index) => `link ${index + 1}`);
  expect(first).toEqual([...kept, 'late']);
  expect(second).toEqual([...kept, 'late', 'later']);
  vi.useRealTimers();
});
