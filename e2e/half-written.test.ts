import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp, StartOptions } from './app';
import { startSignedIn } from './person';

let app: RunningApp;

/** In the settings, with a handle that isn't saved. */
async function writeHandle(options?: StartOptions): Promise<Page> {
  const { app: started, page } = await startSignedIn(options);
  app = started;
  await page.keyboard.press('Control+,');
  await page.locator('#bolm-handle').fill('mira-morgen');
  await page.getByText('1 Änderung').waitFor();
  return page;
}

/** Begins a moment later, so that it can be told. */
const HANG = 'setTimeout(() => { for (const end = Date.now() + 6000; Date.now() < end; ); })';

const question = (page: Page) => page.getByRole('alertdialog', { name: 'Änderungen verwerfen?' });
const mainWindow = async () => (await app.control.windows()).find(({ url }) => url.endsWith('index.html'));

test.each<[string, StartOptions['platform'], () => Promise<unknown>]>([
  ['closing the window', undefined, () => app.control.closeWindow()],
  ['quitting', undefined, () => app.control.quit()],
  ['quitting with a closed window', 'darwin', () => app.control.closeWindow().then(() => app.control.quit())],
])('%s asks about what is half written', async (_way, platform, leave) => {
  const page = await writeHandle({ platform });
  await leave();
  await question(page).getByRole('button', { name: 'Weiter bearbeiten' }).click();
  await question(page).waitFor({ state: 'detached' });
  await expect.poll(mainWindow).toMatchObject({ visible: true });
  await expect(page.locator('#bolm-handle').inputValue()).resolves.toBe('mira-morgen');
  await leave();
  await question(page).getByRole('button', { name: 'Verwerfen' }).click();
  await expect(app.ended()).resolves.toBe(0);
});

test.each<[string, (page: Page) => Promise<unknown>]>([
  ['the system, which shuts down', () => app.control.power('shutdown')],
  ['a page that hangs', (page) => page.evaluate(HANG)],
])('nothing that is half written holds up %s', async (_who, happens) => {
  await happens(await writeHandle());
  await app.control.quit();
  await expect(app.ended()).resolves.toBe(0);
});
