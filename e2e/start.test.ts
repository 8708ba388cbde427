/*
 * Starts one application for both tests and checks that its page receives the configuration and
 * that its minimised window can be brought back.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app?.close());

test('the page receives its configuration from the application process', async () => {
  const page = await app.page();
  await expect.poll(() => page.title()).toBe('Zavi Bolm');
  const config = await page.evaluate(() => window.bolmBridge?.getConfig());
  expect(config).toMatchObject({ apiBase: app.service.url, locale: 'de-DE' });
});

const isVisible = async () => (await app.control.windows())[0]?.visible;

test('the tray and a second start bring the hidden window back', async () => {
  await expect.poll(isVisible).toBe(true);
  await app.control.minimizeWindow();
  // Must be hidden before each attempt, or the window would count as brought back without having
  // been away.
  await expect.poll(() => isVisible()).toBe(false);
  await app.control.chooseInTray('Zavi Bolm öffnen');
  await expect.poll(isVisible).toBe(true);

  await app.control.minimizeWindow();
  // The second process ends by itself with 0, while the first keeps running and shows its window.
  await expect(app.startAgain()).resolves.toBe(0);
  await expect.poll(isVisible).toBe(true);
});
