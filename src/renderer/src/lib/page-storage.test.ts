// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { afterEach, expect, test, vi } from 'vitest';
import { writeStored } from './page-storage';

afterEach(() => {
  window.bolmBridge = undefined;
  vi.useRealTimers();
});

test('stored values are written to disk within seconds, however often they change', () => {
  vi.useFakeTimers();
  const flushStorage = vi.fn();
  window.bolmBridge = { flushStorage } as unknown as BolmBridge;
  for (let half = 0; half < 20; half += 1) {
    writeStored('draft', `text ${half}`);
    vi.advanceTimersByTime(500);
  }
  expect(flushStorage.mock.calls.length).toBeGreaterThanOrEqual(4);
  expect(flushStorage.mock.calls.length).toBeLessThan(10);
  vi.advanceTimersByTime(5_000);
  const all = flushStorage.mock.calls.length;
  writeStored('draft', 'last');
  vi.advanceTimersByTime(3_000);
  expect(flushStorage).toHaveBeenCalledTimes(all + 1);
});
