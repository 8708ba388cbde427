// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { watchRestingPointer } from './resting-pointer';
import { Tooltip } from './tooltip';

// Runs even after a failed test, so that neither rendered elements nor fake timers reach the next
// one.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('an element that moves under a resting pointer after a click has no hover effect and no tooltip', () => {
  vi.useFakeTimers();
  watchRestingPointer();
  render(
    <>
      <p>Old</p>
      <Tooltip label="Says more">
        <button type="button">New</button>
      </Tooltip>
    </>,
  );
  const old = screen.getByText('Old');
  const button = screen.getByRole('button');
  const slid = () => 'slid' in document.documentElement.dataset;
  const move = (target: Element, clientX: number) => {
    fireEvent.pointerMove(target, { clientX, clientY: 10 });
    // Gives a tooltip time to open, so that its absence later means something.
    act(() => void vi.advanceTimersByTime(1000));
  };

  move(old, 10);
  fireEvent.pointerDown(old, { clientX: 10, clientY: 10 });
  expect(slid()).toBe(false);
  // The button arrives at the coordinates of the click: the page has moved, not the pointer.
  fireEvent.pointerOver(button, { clientX: 10, clientY: 10 });
  expect(slid()).toBe(true);
  // Two pixels from the click still count as resting.
  move(button, 12);
  expect(slid()).toBe(true);
  expect(screen.queryByRole('tooltip')).toBeNull();

  // Ten pixels count as a real movement, which brings back hover effects and the tooltip.
  move(button, 20);
  expect(slid()).toBe(false);
  expect(screen.getByRole('tooltip').textContent).toBe('Says more');
});
