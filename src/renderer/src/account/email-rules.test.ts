/*
 * Checks the countdown functions against one fixed time, and the address check against good and
 * broken examples.
 */
import { expect, test } from 'vitest';
import { formatCountdown, isEmailAddress, retryAfterToIso, secondsUntil } from './email-rules';

const now = Date.parse('2026-05-01T10:00:00Z');

test('the waiting time for a new code is read, computed and formatted', () => {
  const at = (seconds: number) => secondsUntil(new Date(now + seconds * 1000).toISOString(), now);
  expect([at(59.2), at(125), at(-5), secondsUntil(null, now), secondsUntil('soon', now)]).toEqual([
    60, 125, 0, 0, 0,
  ]);
  expect([45, 60, 125].map(formatCountdown)).toEqual(['45 s', '1:00', '2:05']);
  expect(retryAfterToIso('29.5', now)).toBe('2026-05-01T10:00:30.000Z');
  // The last value is a finite number, but the time computed from it is beyond the range of a
  // `Date`; the result has to be null instead of an exception.
  expect(['', 'x', 0, -1, null, undefined, 1e300].map((odd) => retryAfterToIso(odd, now))).toEqual(
    Array(7).fill(null),
  );
});

test('only plausible e-mail addresses are accepted', () => {
  const typed = [' a@b.de ', 'a@b', 'a@@b.de', 'a b@c.de', '@b.de', 'a@.', 'ä@ö.example'];
  // Spaces are removed only for the check, so the accepted text still has them.
  expect(typed.filter(isEmailAddress)).toEqual([' a@b.de ', 'ä@ö.example']);
});
