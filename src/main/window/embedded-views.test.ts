/*
 * Drives `guardWebviews` with plain event emitters in place of the window's page, the embedded
 * view and its session. Each test emits `will-attach-webview`, and the last two follow it with
 * `did-attach-webview`, because the first event decides how the second treats the view. The
 * results are read from cancelled events, from the handlers that were set and from calls to the
 * mocked `openExternal`.
 */
import { EventEmitter } from 'node:events';
import type { BrowserWindow } from 'electron';
import { expect, test, vi } from 'vitest';
import { guardWebviews } from './embedded-views';

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a variable that is created
 * through `vi.hoisted`.
 */
const openExternal = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('electron', async (original) => ({ ...(await original<object>()), shell: { openExternal } }));

test.each([
  ['https://a7.preview.zavi-bolm.example/', 0],
  ['https://evil.example/', 1],
  ['file:///etc/passwd', 1],
])('an embedded view of %s can’t choose its own preferences', (src, refusals) => {
  const webContents = Object.assign(new EventEmitter(), { getZoomFactor: () => 1.25 });
  guardWebviews({ webContents } as unknown as BrowserWindow);
  const preferences = {
    preload: '/tmp/evil.js',
    sandbox: false,
    allowRunningInsecureContent: true,
    enableBlinkFeatures: 'Everything',
    partition: '',
  };
  const preventDefault = vi.fn();
  webContents.emit('will-attach-webview', { preventDefault }, preferences, { src, partition: '' });
  expect(preventDefault).toHaveBeenCalledTimes(refusals);
  // The handler changes the object in place, so `preload` and the other foreign keys must be gone
  // from it, even when the address was refused.
  expect(preferences).toEqual({
    nodeIntegration: false,
    nodeIntegrationInSubFrames: false,
    contextIsolation: true,
    sandbox: true,
    webSecurity: true,
    partition: 'persist:previews',
    zoomFactor: 1.25,
  });
});

test('a preview that is loaded only for its picture plays no sound, and downloads and opens nothing', () => {
  const webContents = Object.assign(new EventEmitter(), { getZoomFactor: () => 1 });
  guardWebviews({ webContents } as unknown as BrowserWindow);
  const session = Object.assign(new EventEmitter(), {
    setPermissionCheckHandler: vi.fn(),
    setPermissionRequestHandler: vi.fn(),
  });
  const view = Object.assign(new EventEmitter(), {
    session,
    setAudioMuted: vi.fn(),
    setWindowOpenHandler: vi.fn(),
  });
  const src = 'https://a7.preview.zavi-bolm.example/';
  webContents.emit('will-attach-webview', {}, {}, { src, webpreferences: 'disableDialogs=yes' });
  webContents.emit('did-attach-webview', {}, view);
  expect(view.setAudioMuted).toHaveBeenCalledWith(true);

  const refused = (name: string, from: EventEmitter, event: object, ...more: unknown[]) => {
    const preventDefault = vi.fn();
    from.emit(name, { ...event, preventDefault }, ...more);
    return preventDefault.mock.calls.length === 1;
  };
  expect(refused('will-download', session, {}, {}, view)).toBe(true);
  // The session is shared by the previews, so a download that comes from another view must go
  // through.
  expect(refused('will-download', session, {}, {}, {})).toBe(false);
  expect(refused('will-navigate', view, { url: 'https://evil.example/' })).toBe(true);
  const [openWindow] = view.setWindowOpenHandler.mock.calls[0]!;
  expect(openWindow({ url: 'https://evil.example/' })).toEqual({ action: 'deny' });
  expect(openExternal).not.toHaveBeenCalled();
  // The session outlives the view, so a listener left on it would pile up with each picture taken.
  view.emit('destroyed');
  expect(session.listenerCount('will-download')).toBe(0);
});

test('a preview can open one page in the browser and use a few permissions, but only after a click', () => {
  const webContents = Object.assign(new EventEmitter(), { getZoomFactor: () => 1 });
  guardWebviews({ webContents } as unknown as BrowserWindow);
  const session = { setPermissionCheckHandler: vi.fn(), setPermissionRequestHandler: vi.fn() };
  // Without `setAudioMuted`, this stub would throw if the view were treated as one that is loaded
  // only for its picture.
  const view = Object.assign(new EventEmitter(), { session, setWindowOpenHandler: vi.fn() });
  webContents.emit('will-attach-webview', {}, {}, { src: 'https://a7.preview.zavi-bolm.example/' });
  webContents.emit('did-attach-webview', {}, view);
  const [openWindow] = view.setWindowOpenHandler.mock.calls[0]!;
  // Makes 22 attempts to leave, 21 by new windows and one by navigation, and counts only those of
  // this round that reached the browser.
  const flood = () => {
    openExternal.mockClear();
    for (let n = 0; n < 21; n++) openWindow({ url: `https://evil.example/${n}` });
    view.emit('will-navigate', { url: 'https://evil.example/', preventDefault: () => {} });
    return openExternal.mock.calls.length;
  };
  expect(flood()).toBe(0);
  const [isAllowed] = session.setPermissionCheckHandler.mock.calls[0]!;
  const allowed = () =>
    ['clipboard-sanitized-write', 'fullscreen', 'pointerLock', 'clipboard-read', 'media'].filter((name) =>
      isAllowed(view, name, '', {}),
    );
  view.emit('input-event', {}, { type: 'mouseMove' });
  expect([flood(), allowed()]).toEqual([0, []]);
  view.emit('input-event', {}, { type: 'mouseDown' });
  // The first of the 22 attempts uses up the click for opening pages, yet the permissions remain,
  // because they depend only on the click being at most 5 seconds old.
  expect([flood(), allowed()]).toEqual([1, ['clipboard-sanitized-write', 'fullscreen', 'pointerLock']]);
});
