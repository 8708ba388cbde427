/*
 * Checks that the cat makes way for an agent's click and comes back afterwards, using fake timers
 * and a test window.
 */
import { provideDependencies } from 'computer-use/testing/dependencies';
import { HostWindow } from 'computer-use/testing/host-window';
import { type BrowserWindow, screen } from 'electron';
import { expect, test, vi } from 'vitest';
import { storeSettings } from '../state';
import { catDodge, catReportsHits, catReportsReady, drawCat } from './window';

// `drawCat` opens no window unless `OS_SUPPORTED` is true, so the platform is fixed here.
vi.mock('computer-use/platform', () => ({
  PLATFORM: 'darwin',
  OS_SUPPORTED: true,
  IS_MAC: true,
  IS_WIN: false,
}));

test('the cat hides before an agent clicks on it, and returns once agents no longer click there', async () => {
  vi.useFakeTimers();
  const host = new HostWindow();
  Object.assign(host.webContents, { setBackgroundThrottling() {} });
  provideDependencies({ host: { openWindow: () => host as unknown as BrowserWindow } as never });
  storeSettings({ place: 'edge' });
  drawCat();
  expect(host.visible).toBe(false);
  catReportsReady();
  // Lets the promise of the loaded page settle; only then does `drawCat` show the window.
  await vi.advanceTimersByTimeAsync(0);
  catReportsHits([{ x: 284, y: 38, w: 56, h: 56 }]);
  expect(host.visible).toBe(true);

  const { workArea } = screen.getPrimaryDisplay();
  const click = async (x: number) => {
    void catDodge(workArea.width - x, workArea.height / 2);
    await vi.advanceTimersByTimeAsync(2000);
    return host.visible;
  };
  // The cat covers the last 56 px before the right edge, so 20 hits it and 100 misses. The second
  // hit, after 2 s, restarts the 2.5 s pause, so the cat is still hidden at 4 s and returns during
  // the last step.
  expect([await click(100), await click(20), await click(20), await click(100)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
  vi.useRealTimers();
});
