/*
 * Counts the requests that `earlyAnswer` sends, to tell an early response from a repeated one.
 */
import { expect, test } from 'vitest';
import { earlyAnswer } from './early-answer';

test('an early response is used once, and not at all if it failed or is outdated', async () => {
  let asked = 0;
  const ask = async () => `answer ${++asked}`;

  const config = earlyAnswer(ask);
  expect(asked).toBe(1);
  expect([await config.get(), await config.get()]).toEqual(['answer 1', 'answer 2']);

  const outdated = earlyAnswer(ask);
  outdated.drop();
  // The dropped request was number 3, so this `get` sends number 4.
  expect(await outdated.get()).toBe('answer 4');

  const refused = earlyAnswer(async () => {
    // Request 5 is the early one.
    if (++asked === 5) throw new Error('not allowed');
    return 'allowed';
  });
  expect(await refused.get()).toBe('allowed');
});
