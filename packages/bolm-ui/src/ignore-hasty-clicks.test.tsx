// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ConsentButton } from './consent-button';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** Renders a button with a simulated position. The page's observers report nothing. */
function showButton() {
  const press = vi.fn();
  let top = 100;
  render(<ConsentButton onClick={press}>Allow</ConsentButton>);
  const button = screen.getByRole('button');
  button.getBoundingClientRect = () => new DOMRect(0, top, 80, 30);
  return {
    press,
    move: (by: number) => {
      top += by;
    },
    /** Clicks the button, which moves by `shift` while it is pressed. */
    click: (shift = 0) => {
      fireEvent.pointerDown(button);
      top += shift;
      fireEvent.click(button, { detail: 1 });
    },
  };
}

it('accepts a click only after the button has stood still for a while', () => {
  const { press, move, click } = showButton();
  vi.advanceTimersByTime(300);
  click();
  expect(press).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  click();
  expect(press).toHaveBeenCalledTimes(1);
  move(30);
  click();
  expect(press).toHaveBeenCalledTimes(1);
});

it.each([2, 3])('accepts the first click after an animation whose last %i px were not reported', (rest) => {
  const { press, move, click } = showButton();
  vi.advanceTimersByTime(180);
  move(rest);
  vi.advanceTimersByTime(1000);
  // A pressed button shrinks a little, which can change its rounded position.
  move(0.01);
  click();
  expect(press).toHaveBeenCalledTimes(1);
});

it('accepts a click long after a tiny movement, even if the click itself moves the button a little more', () => {
  const { press, move, click } = showButton();
  vi.advanceTimersByTime(1000);
  move(2);
  click(0.01);
  expect(press).toHaveBeenCalledTimes(1);
});
