/*
 * Checks the calculated window sizes with numbers that reach each limit.
 */
import { expect, test } from 'vitest';
import { authBounds, macButtons } from './sizes';

const workArea = { x: 100, y: 30, width: 1200, height: 800 };

// The window's centre is 300 + 400.5, and minus half of 460 that gives 470.5, rounded to 471.
test('the sign-in size is centred on the window and stays on its display', () => {
  expect(authBounds({ x: 300, y: 100, width: 801, height: 600 }, workArea)).toEqual({
    x: 471,
    y: 50,
    width: 460,
    height: 700,
  });
  // Centring would give x 1170, but the right edge allows at most 100 + 1200 - 460 = 840.
  expect(authBounds({ x: 1200, y: 700, width: 400, height: 400 }, workArea)).toMatchObject({
    x: 840,
    y: 130,
  });
  const small = { x: 0, y: 0, width: 400, height: 500 };
  expect(authBounds(small, small)).toEqual(small);
});

// The rail is twice 16 plus the buttons' span: 32 + 52 = 84, or 32 + 62 = 94.
test('the larger window buttons of macOS 26 need a wider rail', () => {
  expect(macButtons('15.4')).toEqual({ position: { x: 16, y: 24 }, railWidth: 84, inCall: { x: 14, y: 16 } });
  expect(macButtons('26.0.1')).toEqual({
    position: { x: 16, y: 22 },
    railWidth: 94,
    inCall: { x: 14, y: 14 },
  });
});
