/*
 * Checks that the main window comes back in the right place after it was closed or started out of
 * sight. Each test starts a signed-in application and then tries ways back to the window, such as
 * a link, a notification, a menu or tray item, or another start. The control object tells whether
 * the window is visible and focused, and the page shows whether the right channel or section was
 * opened.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { startSignedIn } from './person';

let app: RunningApp;

const atChannel = async (name: string) => (await app.page()).getByRole('heading', { name }).waitFor();
const inSettings = async () => (await app.page()).getByRole('heading', { name: 'Profil' }).waitFor();

/** Returns the main window, beside which small ones may be open. */
const mainWindow = async () => (await app.control.windows()).find(({ url }) => url.endsWith('index.html'));

/**
 * The inner function runs in the page and can't see the test's variables, so the id is passed as
 * an argument.
 */
const notifyOf = async (channelId: string) =>
  (await app.page()).evaluate(
    (id) => window.bolmBridge?.notify({ title: 'Ada', body: 'Hallo', key: `${id}:main`, channelId: id }),
    channelId,
  );

test('a link that starts the application opens its channel', async () => {
  ({ app } = await startSignedIn());
  // Started with the flag alone, the window would stay hidden. The link given in the same start
  // must override that.
  await app.restart('--hidden', 'zavi-bolm://channel/lager');
  await atChannel('lager');
  await expect.poll(mainWindow).toMatchObject({ visible: true, focused: true });
});

test('on macOS, a closed window is only hidden, and a notification or menu item opens it again', async () => {
  ({ app } = await startSignedIn({ platform: 'darwin' }));
  // The notification is raised while the window is still open, and pressed only after it was
  // closed.
  await notifyOf('ideen');
  await app.control.closeWindow();
  await expect.poll(mainWindow).toMatchObject({ visible: false });
  await app.control.pressNotification();
  await atChannel('ideen');

  await app.control.closeWindow();
  await expect.poll(mainWindow).toMatchObject({ visible: false });
  await app.control.chooseInMenu('Zavi Bolm', 'Einstellungen …');
  await inSettings();
});

test('on Windows, a closed window can be opened again from a notification and the tray', async () => {
  ({ app } = await startSignedIn({ platform: 'win32' }));
  await notifyOf('ideen');
  await app.control.closeWindow();
  await expect.poll(mainWindow).toMatchObject({ visible: false });
  await app.control.pressNotification();
  await atChannel('ideen');
  await expect.poll(mainWindow).toMatchObject({ visible: true, focused: true });
  await app.control.closeWindow();
  await app.control.chooseInTray('Einstellungen …');
  await inSettings();
});

test('a window that started hidden stays maximised, and moves back from a missing display', async () => {
  ({ app } = await startSignedIn());
  await app.control.quit();
  // The file may be edited only after the application has ended, because it could still write its
  // own settings while quitting.
  await app.ended();
  const file = join(app.profile, '.config/zavi-bolm-dev/config.json');
  const stored = JSON.parse(readFileSync(file, 'utf8'));
  // With x at 5000, the window would lie to the right of the display, which is 1920 pixels wide.
  const bolmBounds = { x: 5000, y: 100, width: 900, height: 600 };
  writeFileSync(file, JSON.stringify({ ...stored, bolmBounds, bolmMaximized: true }));
  await app.restart('--hidden');
  await app.page();
  const [hidden] = await app.control.windows();
  // Only the position is corrected, while the stored size remains. The width is still 900 and not
  // 1920, because a hidden window isn't maximised yet.
  expect(hidden).toMatchObject({ visible: false, bounds: { width: 900, height: 600 } });
  expect(hidden?.bounds.x).toBeLessThan(1920);
  // Without the flag the window is shown, and now it must fill the display. This also proves that
  // the hidden run didn't overwrite the stored maximised state.
  await app.restart();
  await expect.poll(async () => (await app.control.windows())[0]?.bounds.width).toBe(1920);
});
