// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ConsentButton } from './consent-button';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** A button at a place of its own, in a page whose observers tell nothing. */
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
    /** Pressed, the button may be drawn a little aside. */
    click: (shift = 0) => {
      fireEvent.pointerDown(button);
      top += shift;
      fireEvent.click(button, { detail: 1 });
    },
  };
}

it('takes a press once the button has stood still, not when it has just moved', () => {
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

it.each([2, 3])('takes the first press after an animation whose last %i px nobody told', (rest) => {
  const { press, move, click } = showButton();
  vi.advanceTimersByTime(180);
  move(rest);
  vi.advanceTimersByTime(1000);
  // Pressed, the button is drawn a little smaller, which rounds its place anew.
  move(0.01);
  click();
  expect(press).toHaveBeenCalledTimes(1);
});

it('takes a press long after a step too small to count, though the press tips it over', () => {
  const { press, move, click } = showButton();
  vi.advanceTimersByTime(1000);
  move(2);
  click(0.01);
  expect(press).toHaveBeenCalledTimes(1);
});
