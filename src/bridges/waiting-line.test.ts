/*
 * Checks with fake timers that early links wait until the page subscribes, and that ending one
 * subscription leaves the other working.
 */
import { expect, test, vi } from 'vitest';
import { WaitingLine } from './waiting-line';

test('links that arrive before the page listens reach each of its first callbacks, once and in order', async () => {
  vi.useFakeTimers();
  const line = new WaitingLine<[string]>();
  // Sends one link more than the ten that are kept, so `link 11` never arrives.
  for (let n = 1; n <= 11; n++) line.arrive([`link ${n}`]);
  const [first, second]: [string[], string[]] = [[], []];
  const end = line.subscribe((link) => first.push(link));
  line.subscribe((link) => second.push(link));
  await vi.runAllTimersAsync();
  line.arrive(['late']);
  end();
  line.arrive(['later']);
  const kept = Array.from({ length: 10 }, (_, index) => `link ${index + 1}`);
  expect(first).toEqual([...kept, 'late']);
  expect(second).toEqual([...kept, 'late', 'later']);
  vi.useRealTimers();
});
