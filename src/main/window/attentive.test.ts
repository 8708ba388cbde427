/*
 * Calls `attentiveNow` with a stub window and a mocked idle time, one value on each side of the
 * 120-second limit.
 */
import { setScreenLocked } from 'computer-use/policy/screen-lock';
import { type BrowserWindow, powerMonitor } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { attentiveNow } from './attentive';

const window = (focused: boolean) =>
  ({
    isDestroyed: () => false,
    isVisible: () => true,
    isMinimized: () => false,
    isFocused: () => focused,
  }) as BrowserWindow;

// The lock state outlives a test, so it is reset here.
afterEach(() => setScreenLocked(false));

test('the person is attentive while the window or the computer is in use, but not behind a locked screen', () => {
  // At 500 seconds idle, only the focus can make the person count as attentive.
  vi.spyOn(powerMonitor, 'getSystemIdleTime').mockReturnValue(500);
  expect([attentiveNow(window(true)), attentiveNow(window(false))]).toEqual([true, false]);
  vi.mocked(powerMonitor.getSystemIdleTime).mockReturnValue(3);
  expect(attentiveNow(window(false))).toBe(true);
  setScreenLocked(true);
  expect([attentiveNow(window(true)), attentiveNow(window(false))]).toEqual([false, false]);
});
