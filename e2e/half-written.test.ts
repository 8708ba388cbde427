/*
 * Checks what becomes of an unsaved settings edit when something interferes: closing the window,
 * quitting, a shutdown, a hung page or an ended session. The tests begin with `writeHandle`, which
 * signs in, stores the started application in the shared `app` and leaves one pending change.
 * `question` and `mainWindow` then look up the confirmation dialog and the window at the time of
 * use. `mainWindow` and the table callbacks read `app`, so `writeHandle` has to come first.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp, StartOptions } from './app';
import { signIn, startSignedIn } from './person';

let app: RunningApp;

/** Opens the settings and leaves an unsaved edit there. */
async function writeHandle(options?: StartOptions): Promise<Page> {
  const { app: started, page } = await startSignedIn(options);
  app = started;
  await page.keyboard.press('Control+,');
  await page.locator('#bolm-handle').fill('mira-morgen');
  // The counter shows that the page has registered the edit. Leaving before that could find
  // nothing to ask about.
  await page.getByText('1 Änderung').waitFor();
  return page;
}

/** Blocks the page for six seconds, but only after `evaluate` has returned. */
const HANG = 'setTimeout(() => { for (const end = Date.now() + 6000; Date.now() < end; ); })';

const question = (page: Page) => page.getByRole('alertdialog', { name: 'Änderungen verwerfen?' });
const mainWindow = async () => (await app.control.windows()).find(({ url }) => url.endsWith('index.html'));

// The callbacks read `app` when they are called, because this table is built before a test has
// assigned it.
test.each<[string, StartOptions['platform'], () => Promise<unknown>]>([
  ['closing the window', undefined, () => app.control.closeWindow()],
  ['quitting', undefined, () => app.control.quit()],
  ['quitting with a closed window', 'darwin', () => app.control.closeWindow().then(() => app.control.quit())],
])('%s asks about unsaved edits', async (_way, platform, leave) => {
  const page = await writeHandle({ platform });
  await leave();
  await question(page).getByRole('button', { name: 'Weiter bearbeiten' }).click();
  await question(page).waitFor({ state: 'detached' });
  // Continuing to edit must leave a visible window, also in the `darwin` case, where the window
  // was closed before quitting.
  await expect.poll(mainWindow).toMatchObject({ visible: true });
  await expect(page.locator('#bolm-handle').inputValue()).resolves.toBe('mira-morgen');
  // Leaving again must ask again: the first answer isn't remembered.
  await leave();
  await question(page).getByRole('button', { name: 'Verwerfen' }).click();
  await expect(app.ended()).resolves.toBe(0);
});

test.each<[string, (page: Page) => Promise<unknown>]>([
  ['the system shuts down', () => app.control.power('shutdown')],
  ['the page hangs', (page) => page.evaluate(HANG)],
])('unsaved edits don’t prevent the application from quitting when %s', async (_who, happens) => {
  await happens(await writeHandle());
  // Nobody answers a question here, so quitting has to finish without one.
  await app.control.quit();
  await expect(app.ended()).resolves.toBe(0);
});

test('unsaved edits stay after the session has ended, until the person signs in again', async () => {
  let page = await writeHandle();
  const { token } = (await page.evaluate(() => window.bolmBridge?.getConfig())) ?? {};
  app.service.service.accounts.signOut(token ?? '');
  app.service.switches.set({ cutSockets: true });
  const again = page.getByRole('region', { name: 'Hinweise' }).getByRole('button', { name: 'Neu anmelden' });
  await again.click();
  await question(page).getByRole('button', { name: 'Weiter bearbeiten' }).click();
  // Without a session, saving can't succeed. The page asks for a new sign-in instead, and the
  // typed handle must survive the attempt.
  await page.keyboard.press('Control+S');
  await page.getByText('Melde dich neu an').waitFor();
  await expect(page.locator('#bolm-handle').inputValue()).resolves.toBe('mira-morgen');
  await again.press('Enter');
  await question(page).getByRole('button', { name: 'Verwerfen' }).press('Enter');
  await signIn(app, 'tom@example.com');
  page = await app.page();
  await page.locator('.sidebar').waitFor();
  await expect(again.count()).resolves.toBe(0);
  await page.keyboard.press('Control+,');
  // Another account is signed in now, so the discarded handle must not reappear in its settings.
  await expect.poll(() => page.locator('#bolm-handle').inputValue()).toMatch(/^tom/);
});
