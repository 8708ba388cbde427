// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { watchRestingPointer } from 'bolm-ui/resting-pointer';
import { expect, test, vi } from 'vitest';
import { TruncationTooltip } from './truncation-tooltip';

test('a truncated line shows its full text when pointed at, but not when it moves under a resting pointer', () => {
  vi.useFakeTimers();
  watchRestingPointer();
  render(
    <>
      <p>Old</p>
      <p style={{ textOverflow: 'ellipsis' }}>A long line</p>
      <TruncationTooltip />
    </>,
  );
  const old = screen.getByText('Old');
  const line = screen.getByText('A long line');
  // happy-dom does no layout, so `clientWidth` is 0 and a `scrollWidth` of 100 counts as cut off.
  Object.defineProperty(line, 'scrollWidth', { value: 100 });
  const point = (target: Element, clientX: number, moves: boolean) => {
    fireEvent.pointerOver(target, { clientX, clientY: 10 });
    if (moves) fireEvent.pointerMove(target, { clientX, clientY: 10 });
    // Waits longer than the tooltip's delay of 400 ms, so a missing tooltip isn't just a late one.
    act(() => void vi.advanceTimersByTime(500));
    return screen.queryByRole('tooltip')?.textContent;
  };
  point(old, 10, true);
  fireEvent.pointerDown(old, { clientX: 10, clientY: 10 });
  // Only `pointerover` is sent here, as when the line slides under the pointer, and that event
  // never starts a tooltip.
  expect(point(line, 10, false)).toBeUndefined();
  expect(point(line, 30, true)).toBe('A long line');
  // The `pointerover` on the short line already hides the tooltip, without a delay.
  expect(point(old, 50, true)).toBeUndefined();
  vi.useRealTimers();
});
