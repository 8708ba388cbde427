/*
 * Checks `aheadBy` with fixed headers and times, independent of the real clock and the network.
 */
import { expect, test } from 'vitest';
import { aheadBy } from './service-clock';

/**
 * This date parses to 0, so the times are themselves the differences: 600_500 - 0 - 1000 gives
 * 599_500.
 */
const DATE = 'Thu, 01 Jan 1970 00:00:00 GMT';

test.each([
  ['right, though the service counts whole seconds', 900, 950, 0],
  ['right, though the answer took long', 100, 6000, 0],
  ['ten minutes ahead', 600_500, 600_600, 599_500],
  ['ten minutes behind', -599_500, -599_400, -599_400],
])('recognises a clock that is %s', (_clock, askedAt, heardAt, ahead) => {
  expect(aheadBy(new Headers({ date: DATE }), askedAt, heardAt)).toBe(ahead);
});

test('adds the age of a cached response to its date', () => {
  expect(aheadBy(new Headers({ date: DATE, age: '300' }), 300_100, 300_200)).toBe(0);
});
