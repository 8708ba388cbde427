/*
 * Follows one shortcut through refusal, release and a second attempt, using the state that the
 * module keeps between calls.
 */
import { globalShortcut } from 'electron';
import { expect, test, vi } from 'vitest';
import { isStopKeyTaken, registerStopKey } from './stop-key';

test('a stop shortcut that another program uses is left to it, and tried again with the next run', () => {
  const key = 'Alt+Command+.';
  vi.spyOn(console, 'warn').mockReturnValue();
  globalShortcut.register(key, () => {});
  registerStopKey(key, () => {});
  expect(isStopKeyTaken()).toBe(true);
  // Needed before the retry: asking again for the key already held returns early, without trying
  // to register it.
  registerStopKey(null, () => {});
  expect([isStopKeyTaken(), globalShortcut.isRegistered(key)]).toEqual([false, true]);
  globalShortcut.unregister(key);
  registerStopKey(key, () => {});
  expect([isStopKeyTaken(), globalShortcut.isRegistered(key)]).toEqual([false, true]);
  registerStopKey(null, () => {});
});
