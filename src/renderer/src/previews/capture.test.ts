// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { setApi } from '@/store/state';
import { capturePreviewShot } from './capture';
import { readPreviewShot } from './shots';

/**
 * Stands in for Electron's picture. `resize` returns the same object, so the chained call to
 * `toJPEG` works.
 */
const shot = { resize: () => shot, toJPEG: () => new Uint8Array([1, 2, 3]) };
const pages = () => [...document.querySelectorAll<HTMLElement>('webview')];
const dispatch = (name: string, detail: object = {}) =>
  pages()[0]!.dispatchEvent(Object.assign(new Event(name), detail));

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  setApi({ openPreview: async (id: string) => `https://${id}.example/` } as unknown as ApiClient);
});
afterEach(() => vi.useRealTimers());

test('takes one picture at a time, ignores aborted loads and gives up on failing pages', async () => {
  // The second call for `a` joins the first, which is still running, and `b` has to wait for both.
  // That is why a single page exists below.
  const [first, again, second] = ['a', 'a', 'b'].map(capturePreviewShot);
  await vi.waitFor(() => expect(pages()).toHaveLength(1));
  expect(pages()[0]!.getAttribute('webpreferences')).toBe('disableDialogs=yes');
  // The test DOM's element has no `capturePage`, so the test adds one.
  Object.assign(pages()[0]!, { capturePage: async () => shot });
  // Code -3 means that the load was aborted by another navigation. It must not reject, so the
  // finished load that follows still yields a picture.
  dispatch('did-fail-load', { errorCode: -3, isMainFrame: true });
  dispatch('did-finish-load');
  expect(pages()).toHaveLength(1);
  // The picture is taken 1.5 seconds after the page has loaded, and converting it takes a moment.
  await vi.advanceTimersByTimeAsync(1600);
  // The bytes 1, 2 and 3 are `AQID` in Base64.
  expect(await first).toBe('data:image/jpeg;base64,AQID');
  expect(await again).toBe(readPreviewShot('a')?.data);

  await vi.waitFor(() => expect(pages()[0]?.getAttribute('src')).toBe('https://b.example/'));
  dispatch('did-fail-load', { errorCode: -102, errorDescription: 'refused', isMainFrame: true });
  expect(await second).toBeNull();
  expect(pages()).toEqual([]);

  const slow = capturePreviewShot('c');
  await vi.waitFor(() => expect(pages()).toHaveLength(1));
  // No load event is ever sent for `c`, so the 15-second limit ends the attempt.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await slow).toBeNull();
  expect(pages()).toEqual([]);
});
