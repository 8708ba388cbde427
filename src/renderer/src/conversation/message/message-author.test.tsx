// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { SpokenTime } from './message-author';
import '../texts';

test('screen readers read the day and time of a message, which stay right after midnight and on a journey', () => {
  setLanguage('en');
  vi.stubEnv('TZ', 'Europe/Berlin');
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 23, 59) });
  const { container } = render(<SpokenTime at={new Date(2026, 0, 5, 16, 52).toISOString()} />);
  expect(container.textContent).toBe('Today, 16:52');
  // The clock moves from 23:59 to 00:00, so the same timestamp turns from today into yesterday
  // without the test rendering again.
  act(() => vi.advanceTimersByTime(60_000));
  expect(container.textContent).toBe('Yesterday, 16:52');
  vi.stubEnv('TZ', 'Europe/Helsinki');
  // In January Berlin is at UTC+1 and Helsinki at UTC+2, so 16:52 becomes 17:52 once the next
  // minute has passed.
  act(() => vi.advanceTimersByTime(60_000));
  expect(container.textContent).toBe('Yesterday, 17:52');
  vi.unstubAllEnvs();
  vi.useRealTimers();
});
