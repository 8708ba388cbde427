// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { afterEach, expect, test, vi } from 'vitest';
import { readStored, writeStored } from './page-storage';

afterEach(() => {
  window.bolmBridge = undefined;
  vi.useRealTimers();
  vi.restoreAllMocks();
  localStorage.clear();
});

// A write while a flush is pending joins it, so 20 writes over 10 seconds flush after 2, 4, 6, 8
// and 10 seconds: 5 times. A timer restarted by each write would not fire during the loop at all.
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

test('in a full storage, pictures of previews make room for drafts, but not the other way round', () => {
  const setItem = localStorage.setItem;
  // Stands in for a storage of 100 characters, counting values only. The old value under the same
  // key is left out, because the new one replaces it.
  vi.spyOn(localStorage, 'setItem').mockImplementation((key, value) => {
    const others = Object.entries(localStorage).filter(([each]) => each !== key);
    if (others.map(([, text]) => text).join('').length + value.length > 100) throw new Error('full');
    setItem(key, value);
  });
  for (const id of ['a', 'b', 'c']) writeStored(`bolm.previewShot.${id}`, 'x'.repeat(30));
  // 90 + 40 is over 100, so one picture is removed, and 60 + 40 just fits. The next picture finds
  // 100 in use and is refused, which leaves two.
  writeStored('draft', 'x'.repeat(40));
  writeStored('bolm.previewShot.d', 'x'.repeat(30));
  const kept = Object.keys(localStorage).filter((key) => key !== 'draft');
  expect([readStored('draft')?.length, kept.length]).toEqual([40, 2]);
});
