/*
 * Checks which messages count as dictation being switched off, and how long such a report stays in
 * force.
 */
import { expect, test } from 'vitest';
import { DICTATION_OFF_TTL_MS, dictationOffActive, isDictationOff } from './mac-dictation';

test('the dictation of macOS counts as switched off for some hours after it has reported that', () => {
  const messages = [
    'Siri and Dictation are disabled',
    'dictation is not enabled',
    'Dictation failed',
    'disabled',
  ];
  expect(messages.map(isDictationOff)).toEqual([true, true, false, false]);
  // The first time is exactly the full period old and no longer counts, because the limit itself
  // is excluded.
  const times = [1000, 1000 + DICTATION_OFF_TTL_MS, 0, undefined, '1000'];
  const now = 1000 + DICTATION_OFF_TTL_MS;
  expect(times.map((at) => dictationOffActive(at, now))).toEqual([false, true, false, false, false]);
});
