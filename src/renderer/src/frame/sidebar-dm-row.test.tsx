// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { SidebarDmRow } from './sidebar-dm-row';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('the time of a message turns into "yesterday" at midnight without any other change', () => {
  // Months count from zero, so this is 10 March at 23:58 local time, two minutes before midnight.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 23, 58) });
  setLanguage('en');
  const time = new Date(2026, 2, 10, 22, 5).toISOString();
  // The props stay the same from here on, so a new text can only come from the row itself.
  render(<SidebarDmRow avatar={null} name="Nora" time={time} active={false} unread={0} onClick={() => {}} />);
  expect(screen.queryByText('22:05')).not.toBeNull();
  // Moves the clock from 23:58 to 00:01 of the next day.
  act(() => void vi.advanceTimersByTime(3 * 60_000));
  expect(screen.queryByText('yesterday')).not.toBeNull();
});
