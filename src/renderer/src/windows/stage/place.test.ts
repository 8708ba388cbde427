/*
 * Checks the positions that `placeFor` picks for a 300 by 100 bubble on a 1000 by 800 screen, with
 * exact coordinates for the usual cases and overlap checks for crowded screens.
 */
import { expect, test } from 'vitest';
import { overlaps, placeFor } from './place';

const screen = { width: 1000, height: 800 };
const own = { width: 300, height: 100 };
/**
 * Centred below this anchor, the bubble gets x 400 + (200 - 300) / 2 = 350 and y 300 + 40 + 12 =
 * 352.
 */
const anchor = { x: 400, y: 300, w: 200, h: 40 };

test.each([
  ['below its anchor', { anchor }, [], { x: 350, y: 352, side: 'bottom' }],
  ['on the requested side', { anchor, side: 'left' as const }, [], { x: 88, y: 270, side: 'left' }],
  [
    'above, when there is no room below',
    { anchor: { ...anchor, y: 700 } },
    [],
    { x: 350, y: 588, side: 'top' },
  ],
  [
    'beside another bubble',
    { anchor },
    [{ x: 300, y: 340, w: 150, h: 60 }],
    { x: 462, y: 352, side: 'bottom' },
  ],
  ['in the requested corner', { corner: 'bottom-left' as const }, [], { x: 12, y: 688, side: null }],
  ['below the capsule', {}, [{ x: 320, y: 0, w: 360, h: 64 }], { x: 350, y: 76, side: null }],
  [
    'within an anchor that fills the screen',
    { anchor: { x: 0, y: 0, w: 1000, h: 800 } },
    [],
    { x: 350, y: 688, side: null },
  ],
])('a bubble is placed %s', (_where, wish, taken, place) => {
  expect(placeFor(own, wish, screen, taken)).toEqual(place);
});

test('a bubble never covers the capsule, even on a full screen', () => {
  const capsule = { x: 320, y: 0, w: 360, h: 64 };
  const full = [capsule, { x: 0, y: 0, w: 1000, h: 800 }];
  // The second area in `full` leaves no free position, so only the kept capsule still counts, and
  // y becomes 64 + 12 = 76.
  expect(placeFor(own, {}, screen, full, [capsule])).toEqual({ x: 350, y: 76, side: null });
  const behind = { anchor: { x: 450, y: 10, w: 50, h: 20 } };
  expect(overlaps({ ...placeFor(own, behind, screen, full, [capsule]), w: 300, h: 100 }, capsule)).toBe(
    false,
  );
});

test('cards in the same corner never overlap', () => {
  const taken = [{ x: 0, y: 0, w: 1000, h: 30 }];
  // The first three cards stack at y 42, 154 and 266. The fourth starts a new column at x 376,
  // which is nearer to the corner than y 378.
  for (let at = 0; at < 6; at++) {
    const { x, y } = placeFor(own, { corner: 'top-right' }, screen, taken);
    const area = { x, y, w: own.width, h: own.height };
    expect(taken.filter((other) => overlaps(area, other))).toEqual([]);
    taken.push(area);
  }
});
