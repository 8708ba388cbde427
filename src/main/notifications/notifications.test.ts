/*
 * Runs the notifier against a fake host and the picture loader against a temporary folder, without
 * Electron notifications or network requests. `setup` builds the host, and its `create` puts the
 * notifications it makes into `shown`, where a test emits the events that the system would
 * otherwise send. The notifier tests then look at the host's mocks, the reported state and the
 * number of `close` calls. The picture tests share `folder`, which is made before each of them and
 * removed afterwards.
 */
import { EventEmitter } from 'node:events';
import { mkdtemp, readdir, rm, utimes } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { BOLM_SITE } from '@shared/agent-picture';
import type { BrowserWindow, NotificationConstructorOptions } from 'electron';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createNotifier, type NotifierHost } from './notifier';
import { createPictureLoader } from './picture-loader';

/**
 * Both methods emit their event synchronously, so the notifier's listeners have run before
 * `show()` or `close()` returns. The `{}` sent with `close` has no `reason`, so the notifier
 * forgets the notification, unlike one that timed out.
 */
class FakeNotification extends EventEmitter {
  show = vi.fn(() => this.emit('show'));
  close = vi.fn(() => this.emit('close', {}));
  constructor(readonly options: NotificationConstructorOptions) {
    super();
  }
}

/**
 * By default, the window is visible but not focused, the platform is Windows, and neither the
 * island nor the soft sound is available. `change` is spread last, so it overrides any of these.
 */
function setup(change: Partial<NotifierHost> = {}) {
  const shown: FakeNotification[] = [];
  const window = {
    isFocused: () => false,
    isVisible: () => true,
    isDestroyed: () => false,
    flashFrame: vi.fn(),
  };
  const host = {
    platform: 'win32',
    window: () => window as unknown as BrowserWindow,
    island: vi.fn(() => false),
    supported: () => true,
    create(options: NotificationConstructorOptions) {
      const notification = new FakeNotification(options);
      shown.push(notification);
      return notification as unknown as ReturnType<NotifierHost['create']>;
    },
    loadPicture: async () => null,
    pling: () => null,
    bounceDock: vi.fn(),
    reveal: vi.fn(),
    openChannel: vi.fn(),
    announceState: vi.fn(),
    ...change,
  };
  return { notifier: createNotifier(host), host, shown, window };
}

const request = { title: 'Ada', subtitle: '#plans', body: 'x'.repeat(300), key: 'c:main', channelId: 'c' };

describe('a notification', () => {
  it('has the right texts and sound for its platform', async () => {
    const windows = setup();
    await windows.notifier.notify({ ...request, sound: 'pling' });
    // The soft sound isn't available here, so the notification is silent.
    expect(windows.shown[0]?.options).toEqual({ title: 'Ada · #plans', body: 'x'.repeat(280), silent: true });
    // The button flashes because the window is visible and not focused. Either condition alone
    // would not be enough.
    expect(windows.window.flashFrame).toHaveBeenCalledWith(true);
    const mac = setup({ platform: 'darwin', pling: () => 'bolm-pling.wav' });
    await mac.notifier.notify({ ...request, body: '', sound: 'pling' });
    expect(mac.shown[0]?.options).toEqual({
      title: 'Ada',
      subtitle: '#plans',
      body: '',
      silent: false,
      sound: 'bolm-pling.wav',
    });
    expect(mac.host.bounceDock).toHaveBeenCalledOnce();
  });

  it('is shown by the island or the system, never by both, and a test always by the system', async () => {
    const { notifier, shown, host } = setup({ island: vi.fn(() => true) });
    expect(await notifier.notify(request)).toBe(true);
    expect(host.island).toHaveBeenCalledWith(expect.objectContaining({ text: request.body, channelId: 'c' }));
    // A note on the island leaves the state alone. Only the `show` event of a system notification
    // turns 'unknown' into 'ok'.
    expect([shown.length, notifier.state()]).toEqual([0, 'unknown']);
    await notifier.notify({ ...request, probe: true });
    expect([shown.length, notifier.state()]).toEqual([1, 'ok']);
  });

  it('opens its conversation on click, also from the notification centre of Windows', async () => {
    const { notifier, shown, host } = setup();
    await notifier.notify({ ...request, messageId: 'm' });
    shown[0]?.emit('close', { reason: 'timedOut' });
    shown[0]?.emit('click');
    expect(host.openChannel).toHaveBeenCalledWith(
      expect.objectContaining({ channelId: 'c', messageId: 'm' }),
    );
    // Without a `channelId` there is no conversation to open, so the click falls back to `reveal`.
    await notifier.notify({ title: 'x' });
    shown[1]?.emit('click');
    expect(host.reveal).toHaveBeenCalledOnce();
  });

  it('is closed once its conversation was read, if that is among the last 200 conversations', async () => {
    const { notifier, shown } = setup();
    // This makes 201 conversations, one more than the limit of 200, so adding '200' pushes out
    // '0'. The extra notification for '200' joins the existing one. `clear` therefore closes none
    // for '0', one for '1', two for '200' and none for 'other', which makes 3.
    for (let n = 0; n <= 200; n++) await notifier.notify({ ...request, key: `${n}` });
    await notifier.notify({ ...request, key: '200' });
    expect(notifier.clear(['0', '1', '200', 'other'])).toBe(3);
    expect(shown.filter((notification) => notification.close.mock.calls.length)).toHaveLength(3);
    notifier.clearAll();
    // The notification of '0' lost its key but is still held, so `clearAll` reaches it too.
    // Exactly one call each also shows that those closed by `clear` are not closed again.
    expect(shown.every((notification) => notification.close.mock.calls.length === 1)).toBe(true);
  });
});

it('closes only the notification of a deleted message, not the others of its conversation', async () => {
  const { notifier, shown } = setup();
  for (const messageId of ['a', 'b']) await notifier.notify({ ...request, messageId });
  expect(notifier.clear(['a'])).toBe(1);
  expect(shown.map(({ close }) => close.mock.calls.length)).toEqual([1, 0]);
  // Closing 'a' emitted `close`, and the listener also removed it from the set of the
  // conversation. Only 'b' is left to be counted here.
  expect(notifier.clear(['c:main'])).toBe(1);
});

it('concludes that macOS denies notifications only after the person had time to allow them', async () => {
  vi.useFakeTimers();
  const { notifier, shown, host } = setup({ platform: 'darwin' });
  notifier.askSystem();
  notifier.askSystem();
  // There is one notification, and it was never shown: the second `askSystem` returns early
  // because the first one has set `askedAt`.
  expect(shown.map(({ show }) => show.mock.calls.length)).toEqual([0]);
  const fail = async () => {
    await notifier.notify(request);
    shown.at(-1)?.emit('failed');
    return notifier.state();
  };
  // The notifier reads `host.create` at each call, so this replacement takes effect. Its `show`
  // emits nothing, because otherwise the state would become 'ok' before `failed` arrives.
  host.create = (options) => {
    const notification = new FakeNotification(options);
    notification.show = vi.fn();
    shown.push(notification);
    return notification as unknown as ReturnType<NotifierHost['create']>;
  };
  expect(await fail()).toBe('unknown');
  // The fake timers also move `Date.now()`, so 61 seconds have passed since `askSystem`, just over
  // the 60 that `isAnswered` requires.
  vi.advanceTimersByTime(61_000);
  expect(await fail()).toBe('denied');
  vi.useRealTimers();
});

it('shows no notification that was cleared while its picture was loading', async () => {
  let arrive = (_: null) => {};
  const loadPicture = () => new Promise<null>((resolve) => (arrive = resolve));
  const { notifier, shown } = setup({ loadPicture });
  for (const leave of [() => notifier.clear(['c:main']), () => notifier.clear(['m']), notifier.clearAll]) {
    // `notify` runs synchronously until it awaits the picture. Its ticket is therefore registered,
    // and `arrive` is set, before `leave` runs.
    const coming = notifier.notify({ ...request, messageId: 'm' });
    leave();
    arrive(null);
    expect(await coming).toBe(false);
  }
  expect(shown).toEqual([]);
});

describe('pictures', () => {
  const address = `${BOLM_SITE}/avatar/a.png?v=1`;
  let folder: string;
  beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'pictures-'));
  });
  afterEach(() => rm(folder, { recursive: true }));
  // Zero bytes are enough here, because the loader itself checks only the status, the type and the
  // size, and leaves the content to `decode`.
  const png = (size = 10, type = 'image/png') =>
    new Response(new Uint8Array(size), { headers: { 'content-type': type } });
  // The image is simply the number of bytes, so `image: 10` means that all ten arrived.
  const decode = (bytes: Buffer) => bytes.length;

  it('that load too slowly are left out once and shown the next time', async () => {
    let arrive = (_: Response) => {};
    const fetch = vi.fn(() => new Promise<Response>((resolve) => (arrive = resolve)));
    const load = createPictureLoader({ folder, fetch, decode });
    expect(await load(address, 50)).toBeNull();
    // On a busy disk, the search for a cached picture, which comes before the request, may take longer than 50 ms.
    await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
    arrive(png());
    // The first call gave up waiting, but its promise is still in `running`. This call joins it,
    // so one request serves both.
    expect(await load(address, 10_000)).toMatchObject({ image: 10 });
    expect(fetch).toHaveBeenCalledOnce();
  });

  it('stay on disk for a week', async () => {
    const fetch = vi.fn(async () => png());
    const picture = await createPictureLoader({ folder, fetch, decode })(address);
    // Each new loader starts with an empty memory, so an equal picture without a second request
    // can only come from the disk.
    expect(await createPictureLoader({ folder, fetch, decode })(address)).toEqual(picture);
    expect(fetch).toHaveBeenCalledOnce();
    const old = new Date(Date.now() - 8 * 24 * 60 * 60 * 1000);
    // The loader judges age by the modification time, so moving it back eight days exceeds the
    // limit of seven.
    await utimes(picture!.file, old, old);
    await createPictureLoader({ folder, fetch, decode })(address);
    expect(fetch).toHaveBeenCalledTimes(2);
  });

  // The response of 600 KiB has no `content-length` header, so it passes the first size check and
  // is refused once its bytes have been read.
  it.each([
    ['another type', () => png(10, 'image/jpeg')],
    ['600 KiB', () => png(600 * 1024)],
    ['an error', () => new Response(null, { status: 500 })],
  ])('are refused for %s', async (_, answer) => {
    expect(await createPictureLoader({ folder, fetch: async () => answer(), decode })(address)).toBeNull();
    expect(await readdir(folder)).toEqual([]);
  });
});
