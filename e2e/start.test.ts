import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app?.close());

test('the window opens on a page that has its configuration from the application process', async () => {
  const page = await app.page();
  expect(await page.title()).toBe('Zavi Bolm');
  const config = await page.evaluate(() => window.bolmBridge?.getConfig());
  expect(config).toMatchObject({ apiBase: app.service.url, locale: 'de-DE' });
});
