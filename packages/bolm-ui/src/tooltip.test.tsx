// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Tooltip } from './tooltip';

afterEach(cleanup);

test('a tooltip follows its button when the layout moves the button', async () => {
  render(
    <Tooltip label="Says more" side="bottom">
      <button type="button">New</button>
    </Tooltip>,
  );
  const button = screen.getByRole('button');
  const moveTo = (top: number) =>
    vi.spyOn(button, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, top, 20, 20));
  moveTo(100);
  // Focus opens the tooltip only where `:focus-visible` matches, so the answer is fixed here.
  vi.spyOn(button, 'matches').mockReturnValue(true);
  act(() => button.focus());
  const { style } = screen.getByRole('tooltip');
  // With the tip below, the button's top, its height and the gap add up: 100 + 20 + 6 = 126, and
  // later 60 + 20 + 6 = 86.
  expect(style.top).toBe('126px');
  moveTo(60);
  await vi.waitFor(() => expect(style.top).toBe('86px'));
});
