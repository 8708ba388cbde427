/*
 * Checks the capsule's geometry with plain numbers, without a window: its size, its usual and
 * stored places, the drop during a drag, and the way it moves aside. The cases sit on or next to
 * the limits, where a changed comparison shows first.
 */
import { islandExtra, islandSize, messageMaxHeight } from '@shared/capsule/shape';
import { expect, test } from 'vitest';
import { dodgeOrigin, gooFrame, homeOrigin, placedOrigin, placementOf } from './place';

/**
 * The display doesn't start at 0, so code that forgets its offset fails. Its right edge is at 1500
 * and its bottom edge at 950.
 */
const display = { bounds: { x: 100, y: 50, width: 1400, height: 900 } };
/**
 * Measured from the display's left edge. The centre is 700, the same as the display's.
 */
const notch = { left: 604, right: 796, height: 32 };
const input = { mode: 'expanded', count: 1, listOpen: false } as const;

// A progress bar adds 22 to the height of 64, and a notch adds its own 32 when the capsule is
// expanded.
test.each([
  [{ ...input, count: 0 }, 360, 64],
  [{ ...input, extra: islandExtra({ progress: true }) }, 360, 86],
  [{ ...input, count: 3, listOpen: true, extra: 99 }, 360, 228],
  [{ ...input, count: 6, listOpen: true }, 360, 280],
  [{ ...input, mode: 'minimized' as const }, 76, 34],
  [{ ...input, mode: 'minimized' as const, count: 2 }, 100, 34],
  [{ ...input, mode: 'minimized' as const, notch }, 284, 32],
  [{ ...input, notch }, 360, 96],
  [{ ...input, wide: true }, 560, 64],
])('the capsule for %j measures %i by %i', (given, width, height) =>
  expect(islandSize(given)).toEqual({ width, height }),
);

test('a spoken answer gets the height that it needs, up to a limit for the display', () => {
  expect([200, 800, 900].map((height) => messageMaxHeight(height))).toEqual([54, 384, 420]);
  expect([
    islandExtra({ messageChars: 10 }),
    islandExtra({ messageChars: 1000, overflow: true }),
    islandExtra({ messageChars: 1000, messageHeight: 36 }),
    islandExtra({ messageChars: 1000, messageHeight: 900, expanded: true, maxMessageH: 384, progress: true }),
  ]).toEqual([28, 86, 46, 438]);
});

test('the capsule returns to where it was left, and stays within its display', () => {
  const size = { width: 360, height: 64 };
  expect(homeOrigin(display, null, size)).toEqual({ x: 620, y: 50 });
  // The notch's centre is now 650, so x = 100 + 650 - 180 = 570.
  expect(homeOrigin(display, { ...notch, left: 504 }, size)).toEqual({ x: 570, y: 50 });
  const left = { x: 300, y: 400 };
  // Storing and reading a place must give the same point: cx = 300 - 100 + 180 = 380, and back
  // again.
  expect(placedOrigin(display, placementOf(display, left, size), size)).toEqual(left);
  // Clamped to the right edge, 1500 - 360 = 1140, and to the top edge.
  expect(placedOrigin(display, { cx: 5000, top: -20 }, size)).toEqual({ x: 1140, y: 50 });
});

test('a drop is drawn between the top edge and a dragged capsule only at a medium distance', () => {
  const capsule = { x: 700, y: 150, width: 360, height: 64 };
  const home = { x: 620, y: 50, width: 360, height: 64 };
  const reach = (distance: number) => gooFrame(capsule, home, distance, display);
  // Both limits are excluded.
  expect([60, 170].map(reach)).toEqual([null, null]);
  expect(reach(115)).toEqual({
    window: { x: 602, y: 50, width: 476, height: 182 },
    capsule: { x: 98, y: 100, width: 360, height: 64 },
    island: { x: 18, y: 0, width: 360, height: 64 },
    t: 0.5,
    corner: 'left',
  });
});

test("the capsule moves out of an agent's way, along the top edge if there is room", () => {
  const capsule = { x: 620, y: 50, width: 360, height: 64 };
  const from = (x: number, y: number, at = capsule, alongTop = true) =>
    dodgeOrigin(at, display, { x, y }, { alongTop });
  // The margin of 16 includes its left limit, 620 - 16 = 604, but not its right one, 980 + 16 =
  // 996.
  expect([from(603, 60), from(996, 60), from(604, 60)]).toEqual([null, null, { x: 636, y: 50 }]);
  expect(from(700, 60, capsule, false)).toEqual({ x: 620, y: 92 });
  // On the right, 1332 + 360 would exceed 1500, so it moves left: 1300 - 32 - 360 = 908.
  expect(from(1300, 60, { ...capsule, x: 1140 })).toEqual({ x: 908, y: 50 });
  expect(from(800, 60, { ...capsule, x: 110, width: 1380 })).toEqual({ x: 110, y: 92 });
  // Below, 932 + 64 would exceed 950, so it moves above: 900 - 32 - 64 = 804.
  expect(from(700, 900, { ...capsule, y: 860 }, false)).toEqual({ x: 620, y: 804 });
});
