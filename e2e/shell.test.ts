/*
 * Drives the desktop shell from outside and checks its windows, tray, notifications, links and
 * log. A test acts through the page's `window.bolmBridge` or through `app.control`, then reads the
 * result from `control.windows()` or from files in the profile. The tests outside the group start
 * their own application, since they restart it, end it or need special options. Those in the group
 * share one, so each must leave it running with a single window.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { signIn } from './person';

/**
 * Gives undefined while there is no window, which is why callers read `bounds` with `?.`.
 */
const mainWindow = async ({ control }: RunningApp) => (await control.windows())[0];

/** Returns the contents of all JSON files in the profile as one text. */
const written = (folder: string): string =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && entry.name.endsWith('.json'))
    .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'utf8'))
    .join('\n');

test('the session and the window’s position are kept over a restart, until the person signs out', async () => {
  const app = await startApp();
  await app.page();
  // Before sign-in the window is 460 × 700. `toMatchObject` leaves `x` and `y` open.
  expect((await mainWindow(app))?.bounds).toMatchObject({ width: 460, height: 700 });

  const token = await signIn(app);
  await (await app.page()).evaluate(() => window.bolmBridge?.setAuthWindow(false));
  // Wait for the window to grow before moving it, or a late resize could change the bounds that
  // the restart has to bring back.
  await expect.poll(async () => (await mainWindow(app))?.bounds.width).toBeGreaterThan(460);
  const bounds = { x: 40, y: 60, width: 1000, height: 640 };
  await app.control.moveWindow(bounds);
  await app.restart();

  const config = await (await app.page()).evaluate(() => window.bolmBridge?.getConfig());
  expect(config?.token).toBe(token);
  expect((await mainWindow(app))?.bounds).toEqual(bounds);
  // Both checks are needed: without the first, the second would also pass if nothing had been
  // stored at all.
  expect(written(app.profile)).toContain('authTokenEnc');
  expect(written(app.profile)).not.toContain(token);

  await (await app.page()).evaluate(async () => {
    // Set to 3 so that the 0 expected below shows the effect of signing out, not a badge that was
    // never there.
    await window.bolmBridge?.setBadge(3);
    await window.bolmBridge?.logout();
  });
  await expect.poll(async () => (await app.control.told()).badge).toBe(0);
  expect(written(app.profile)).not.toContain('authTokenEnc');
  await app.restart();
  await app.page();
  expect((await mainWindow(app))?.bounds).toMatchObject({ width: 460, height: 700 });
});

test('a window returns to a visible display if its own was unplugged while it was hidden or small', async () => {
  const app = await startApp({ platform: 'win32' });
  const left = { x: 0, y: 0, width: 1920, height: 1080 };
  // The displays stand side by side: the left one covers x from 0 to 1919, the other from 1920 to
  // 3839. `away` spans 2400 to 3400 and so lies wholly on the second.
  const both = [{ bounds: left }, { bounds: { ...left, x: 1920 } }];
  const away = { x: 2400, y: 100, width: 1000, height: 640 };
  const bounds = async () => (await mainWindow(app))?.bounds;
  const small = async (on: boolean) =>
    (await app.page()).evaluate((small) => window.bolmBridge?.setAuthWindow(small), on);
  await signIn(app);
  await small(false);
  await app.control.setDisplays(both);
  await app.control.moveWindow(away);
  await app.control.closeWindow();
  // The display goes while the window is closed, so its position has to be corrected when the tray
  // shows it again.
  await app.control.setDisplays([{ bounds: left }]);
  await app.control.pressTray();
  // 920 is 1920 − 1000, the largest `x` at which the whole window fits on the left display. `y`
  // stays, because 100 + 640 is less than 1080.
  await expect.poll(bounds).toEqual({ ...away, x: 920 });

  await app.control.setDisplays(both);
  await app.control.moveWindow(away);
  // Here the window has its small size when the display goes, so it is the remembered large bounds
  // that have to be corrected on the way back.
  await small(true);
  await app.control.setDisplays([{ bounds: left }]);
  await small(false);
  await expect.poll(bounds).toEqual({ ...away, x: 920 });
});

test('on Windows, a notification from before a restart shows the window', async () => {
  const app = await startApp({ platform: 'win32', args: ['--hidden'] });
  await app.page();
  // Without this check, the last one would also pass for a window that had been visible from the
  // start.
  await expect.poll(() => mainWindow(app)).toMatchObject({ visible: false });
  await app.control.pressOldNotification();
  await expect.poll(() => mainWindow(app)).toMatchObject({ visible: true, focused: true });
});

test('an application that starts at login waits in the tray, and quits when its window is closed', async () => {
  const app = await startApp({ args: ['--hidden'] });
  const page = await app.page();
  await expect.poll(() => page.evaluate(() => window.bolmBridge?.isFocused())).toBe(false);
  await expect.poll(() => mainWindow(app)).toMatchObject({ visible: false });
  await app.control.pressTray();
  await expect.poll(() => mainWindow(app)).toMatchObject({ visible: true, focused: true });
  await app.control.closeWindow();
  // Closing ends the application here, whereas the signed-in one in the display test above comes
  // back from the tray.
  await expect(app.ended()).resolves.toBe(0);
});

test('Ctrl+W doesn’t close the window, but the menu item does, and ends the application', async () => {
  const app = await startApp();
  const page = await app.page();
  await page.keyboard.press('Control+W');
  // This round trip gives the page time to handle the key press. Otherwise the windows might be
  // counted before a wrong close had taken effect.
  await page.evaluate(() => window.bolmBridge?.isFocused());
  await expect.poll(() => app.control.windows()).toHaveLength(1);
  await app.control.chooseInMenu('Datei', 'Fenster schließen');
  await expect(app.ended()).resolves.toBe(0);
});

test('a link that starts the application shows a window that would otherwise stay hidden', async () => {
  const app = await startApp({ args: ['--hidden', 'zavi-bolm://channel/c1'] });
  await expect.poll(() => mainWindow(app)).toMatchObject({ visible: true, focused: true });
});

describe('while the application runs', () => {
  let app: RunningApp;
  beforeAll(async () => {
    app = await startApp();
  });
  // `app` is still unset if the start failed, and `?.` keeps that error from being joined by a
  // second one.
  afterAll(() => app?.close());

  test('a second start passes its link to the running window only once', async () => {
    const page = await app.page();
    // The callback runs in the page and can't reach the test's variables, so the links are
    // collected on `window`, where a later `evaluate` finds them.
    await page.evaluate(() => {
      const links: string[] = [];
      Object.assign(window, { links });
      window.bolmBridge?.onDeepLink((link) => links.push(link));
    });
    await app.control.minimizeWindow();
    // Of two links the first one counts. Its scheme is recognised in capitals, and its text
    // arrives unchanged.
    await app.startAgain('--flag', 'ZAVI-BOLM://dm/ada', 'zavi-bolm://dm/bo');
    await expect.poll(() => mainWindow(app)).toMatchObject({ visible: true, focused: true });
    // A start without a link must neither add an entry nor deliver the earlier link again.
    await app.startAgain();
    await expect
      .poll(() => page.evaluate(() => (window as unknown as { links: string[] }).links))
      .toEqual(['ZAVI-BOLM://dm/ada']);
    await expect.poll(() => app.control.windows()).toHaveLength(1);
  });

  test('links never replace the application’s page, and web links open in the browser', async () => {
    const page = await app.page();
    const home = page.url();
    await page.evaluate((address) => {
      for (const href of [address, 'https://a.example/']) {
        const link = Object.assign(document.createElement('a'), { href, textContent: href });
        // Lifts the links above the application's own content, which might otherwise receive the
        // clicks.
        link.style.cssText = 'position: relative; z-index: 99999; display: block';
        document.body.prepend(link);
      }
    }, `file://${app.profile}/evil.html`);
    await page.getByText('evil.html').click();
    await page.getByText('https://a.example/').click();
    await page.evaluate(() => window.open(location.href, 'zavi-other'));
    // Neither the file link nor `window.open` may leave an entry here, so the list holds just the
    // web address.
    await expect
      .poll(async () => (await app.control.opened()).map(({ target }) => target))
      .toEqual(['https://a.example/']);
    expect(page.url()).toBe(home);
    await expect.poll(() => app.control.windows()).toHaveLength(1);
  });

  test('an error in the page is logged as a single line', async () => {
    const page = await app.page();
    await page.evaluate(() =>
      window.bolmBridge?.logRendererError({
        kind: 'caught',
        message: 'no\rway',
        componentStack: 'at Row\rforged',
      }),
    );
    const log = () =>
      readdirSync(app.profile, { recursive: true, encoding: 'utf8' })
        .filter((path) => path.endsWith('renderer.log'))
        .map((path) => readFileSync(join(app.profile, path), 'utf8'))
        .join('');
    // The carriage return is escaped in the message and becomes a space in the component stack.
    // Without the `m` flag, `^` and `$` stand for the whole log, so a second line would fail the
    // match.
    await expect.poll(log).toMatch(/^\S+ \[caught\] v\S+ "no\\rway" \| at Row forged\n$/);
  });
});
