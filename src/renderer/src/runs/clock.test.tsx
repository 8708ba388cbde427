// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { onWindowFocus } from '@/store/window-focus';
import { useTickingNow, useTimeText } from './clock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('what is said of a time is right as soon as the person looks, however long the computer slept', () => {
  onWindowFocus(false);
  const { result, unmount } = renderHook(() => useTimeText(() => new Date().toISOString().slice(0, 10)));
  // No timer runs during a sleep.
  vi.setSystemTime(Date.now() + 86_400_000);
  const before = result.current;
  act(() => onWindowFocus(true));
  expect(result.current).not.toBe(before);
  unmount();
});

test('a time that nobody followed for long is right from the first drawing', () => {
  vi.setSystemTime(Date.now() + 600_000);
  const drawn: number[] = [];
  const { unmount } = renderHook(() => drawn.push(useTickingNow(true)));
  expect(drawn[0]).toBe(Date.now());
  unmount();
});
