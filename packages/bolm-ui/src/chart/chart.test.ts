/*
 * Checks the calculations behind the charts without rendering: axis ticks, the parsing of loosely
 * typed data, and the range and text of values.
 */
import { expect, it } from 'vitest';
import { parseChart } from './data';
import { extent, niceTicks, valueText } from './scale';

// The comparison is exact, so 0.1 * 3 = 0.30000000000000004 would fail as a tick. A range without
// any width still gets an axis, from 0 to 1.
it.each([
  [0, 93, [0, 25, 50, 75, 100]],
  [-12, 31, [-20, 0, 20, 40]],
  [0, 0.3, [0, 0.1, 0.2, 0.3]],
  [0, 0, [0, 0.25, 0.5, 0.75, 1]],
])('covers the values from %s to %s with round ticks', (low, high, ticks) => {
  expect(niceTicks(low, high)).toEqual(ticks);
});

it('leaves out invalid parts of a chart, and rejects one without a known type, labels or series', () => {
  const chart = parseChart({
    type: 'bar',
    labels: ['Q1', 2, 'Q3'],
    series: [{ name: 'A', values: [1, 'x'] }, null],
    stacked: true,
  });
  expect(chart).toMatchObject({
    labels: ['Q1', '2', 'Q3'],
    series: [{ name: 'A', values: [1, null, null] }],
  });
  expect([null, 'bar', { type: 'bar' }, { type: 'radar', labels: [], series: [] }].map(parseChart)).toEqual([
    null,
    null,
    null,
    null,
  ]);
});

it('adds up the positive and the negative values of a stack separately', () => {
  const series = [
    { name: 'a', values: [3, -2] },
    { name: 'b', values: [4, -5] },
  ];
  // The first label adds up to 3 + 4 = 7, the second to -2 - 5 = -7.
  expect(extent({ type: 'bar', stacked: true, series })).toEqual([-7, 7]);
  expect(valueText(1234.5, '€', 'de-DE')).toBe('1.234,5\u00a0€');
});
