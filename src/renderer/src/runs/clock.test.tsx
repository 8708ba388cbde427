// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { onWindowFocus } from '@/store/live/window-focus';
import { useTickingNow, useTimeText } from './clock';

// Fake timers also stand in for `Date`, so the clock stands still until a test moves it.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a text about a time is updated as soon as the person returns after the computer has slept', () => {
  onWindowFocus(false);
  // The text is the date in UTC. Moving the clock by 86,400,000 ms, exactly one day, therefore
  // changes it at whatever hour the test runs.
  const { result, unmount } = renderHook(() => useTimeText(() => new Date().toISOString().slice(0, 10)));
  // No timer runs while the computer sleeps.
  vi.setSystemTime(Date.now() + 86_400_000);
  const before = result.current;
  act(() => onWindowFocus(true));
  expect(result.current).not.toBe(before);
  unmount();
});

test('a clock that had no listeners for a long time is right from the first render', () => {
  // clock.ts read the time when it was imported. Ten minutes are far beyond the 1000 ms after
  // which `now()` reads it again without listeners.
  vi.setSystemTime(Date.now() + 600_000);
  const rendered: number[] = [];
  const { unmount } = renderHook(() => rendered.push(useTickingNow(true)));
  expect(rendered[0]).toBe(Date.now());
  unmount();
});
