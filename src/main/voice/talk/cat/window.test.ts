/*
 * Checks the dodging of clicks and the closing of the agent list on one shared window. The tests
 * run in order on the same module state, so the first must leave the cat visible for the second.
 */
import { provideDependencies } from 'computer-use/testing/dependencies';
import { HostWindow } from 'computer-use/testing/host-window';
import { type BrowserWindow, screen } from 'electron';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { storeSettings } from '../state';
import { catDodge, catReportsHits, catReportsReady, drawCat, isCatHovered, picker } from './window';

vi.mock('computer-use/platform', () => ({
  PLATFORM: 'darwin',
  OS_SUPPORTED: true,
  IS_MAC: true,
  IS_WIN: false,
}));

const host = new HostWindow();

beforeAll(async () => {
  vi.useFakeTimers();
  // `drawCat` calls this method before it shows the window, so the test window needs it.
  Object.assign(host.webContents, { setBackgroundThrottling() {} });
  provideDependencies({ host: { openWindow: () => host as unknown as BrowserWindow } as never });
  storeSettings({ place: 'edge' });
  drawCat();
  expect(host.visible).toBe(false);
  catReportsReady();
  await vi.advanceTimersByTimeAsync(0);
  catReportsHits([{ x: 284, y: 38, w: 56, h: 56 }]);
  expect(host.visible).toBe(true);
});
afterAll(() => void vi.useRealTimers());

const { workArea } = screen.getPrimaryDisplay();
/**
 * Measured from the right edge, 20 lies on the cat, 100 in the empty part of its 340 px wide
 * window, and 500 outside the window.
 */
const fromRight = (x: number) => ({ x: workArea.width - x, y: workArea.height / 2 });

test('the cat hides before an agent clicks on it, and returns once agents no longer click there', async () => {
  const click = async (distance: number) => {
    const { x, y } = fromRight(distance);
    void catDodge(x, y);
    await vi.advanceTimersByTimeAsync(2000);
    return host.visible;
  };
  expect([await click(100), await click(20), await click(20), await click(100)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
});

test('the list of agents closes after 1.5 s with the pointer elsewhere, even right after it opened', async () => {
  const pointer = vi.spyOn(screen, 'getCursorScreenPoint');
  const isOpenAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return picker.isOpen;
  };
  pointer.mockReturnValue(fromRight(500));
  picker.open(isCatHovered());
  // The pointer never entered the window, so no hover change would start the 1.5 s. They start
  // because `open` is given the hover state.
  expect([await isOpenAfter(1400), await isOpenAfter(200)]).toEqual([true, false]);

  picker.open(isCatHovered());
  await isOpenAfter(1000);
  pointer.mockReturnValue(fromRight(20));
  // 6 s after opening, the list is still below its 20 s limit, so only the pointer decides here.
  expect(await isOpenAfter(5000)).toBe(true);
  pointer.mockReturnValue(fromRight(500));
  // Waits a little longer than above, since the 1.5 s start only when the window reports that the
  // pointer has left.
  expect([await isOpenAfter(1400), await isOpenAfter(400)]).toEqual([true, false]);
});
