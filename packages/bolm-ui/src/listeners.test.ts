/*
 * Checks that an error in one listener doesn't keep the next from being called, and that
 * unsubscribing ends the calls.
 */
import { expect, test, vi } from 'vitest';
import { Listeners } from './listeners';

test('the other listeners are still called when one throws', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const listeners = new Listeners<[text: string]>('test');
  const heard = vi.fn();
  // Subscribed first, because listeners are called in the order in which they were added.
  listeners.subscribe(() => {
    throw new Error('view');
  });
  const end = listeners.subscribe(heard);
  listeners.notify('first');
  end();
  listeners.notify('second');
  expect(heard.mock.calls).toEqual([['first']]);
});
