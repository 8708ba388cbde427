/*
 * Checks what the app shows when the service refuses, breaks or can't be reached, and that it
 * recovers without a restart. Each test sets switches on the running service, waits for the
 * message or gap this causes, then resets them and waits for the real content. The order matters:
 * if the switches were reset before the trouble is visible, the recovery would prove nothing.
 */
import type { SwitchChange } from 'service-standin/switches';
import { expect, test } from 'vitest';
import { startApp } from './app';
import { openChannel, signInWith, startSignedIn } from './person';

const forbidden: SwitchChange = { rules: [{ path: '/bolm/*', fail: { status: 403 } }] };
/**
 * Answers with an HTML page where the app expects data, as a server in front of the service might
 * do.
 */
const broken: SwitchChange = {
  rules: [{ path: '*', fail: { status: 500, html: '<!doctype html><h1>Internal Server Error</h1>' } }],
};
const dead: SwitchChange = { dead: true };

test.each([
  ['de-DE', 'Kein Zugriff', 'Zavi antwortet nicht', 'Keine Verbindung', 'Erneut versuchen'],
  ['en-GB', 'No access', 'Zavi isn’t responding', 'No connection', 'Try again'],
])(
  '%s: denied access, a broken service and no connection have their own texts and can be retried',
  async (...row) => {
    const [locale, refused, failing, offline, retry] = row;
    const { app, page } = await startSignedIn({ locale });

    const states = [
      [forbidden, refused],
      [broken, failing],
      [dead, offline],
    ] as const;
    for (const [trouble, words] of states) {
      app.service.switches.set(trouble);
      await page.reload();
      await page.getByText(words).filter({ visible: true }).waitFor();
      // Exactly one of the three texts may be visible. A general message next to the specific one
      // would fail here.
      for (const other of [refused, failing, offline]) {
        await expect
          .poll(() => page.getByText(other).filter({ visible: true }).count(), { message: other })
          .toBe(other === words ? 1 : 0);
      }
      // Keeps the live connection closed, because reconnecting would also reload the page's data.
      app.service.switches.set({ reset: true, refuseSockets: 'early' });
      // The page also retries by itself. If that succeeds first, the button disappears.
      const back = () => page.getByRole('heading', { name: 'allgemein' }).waitFor();
      // Either way back is enough. If the button disappears before the click, that attempt fails,
      // but `Promise.any` ignores it as long as the heading appears.
      await Promise.any([back(), page.getByRole('button', { name: retry }).click().then(back)]);
    }
  },
);

test('a message sent while others load is visible, and a view that failed offline loads by itself', async () => {
  const { app, page } = await startSignedIn();
  // The old messages take far longer than the new one, so the sent message has to be visible
  // before the channel has loaded.
  app.service.switches.set({
    rules: [
      { path: '*/messages', method: 'GET', delay: 60_000 },
      { path: '*/messages', method: 'POST', delay: 5000 },
    ],
  });
  await openChannel(page, 'ideen');
  await page.locator('main textarea').fill('Schon unterwegs');
  await page.locator('main textarea').press('Enter');
  await page.locator('main [data-pending=true]', { hasText: 'Schon unterwegs' }).waitFor();

  // Also lifts the delays from above, so that from here on the lost connection is the only
  // trouble.
  app.service.switches.set({ reset: true, dead: true, cutSockets: true });
  await page.locator('.sidebar').getByText('Dateien', { exact: true }).click();
  const failed = page.getByText('Dateien ließen sich nicht laden');
  await failed.waitFor();
  app.service.switches.reset();
  // Nothing is clicked between the reset and this line, so the view has to load again by itself.
  await failed.waitFor({ state: 'detached' });
  await page.getByText('bestand.csv').first().waitFor();
});

test('a picture that failed to load appears once the connection is back', async () => {
  // Starts the app without signing in, so that the rule is in place before the first picture is
  // requested.
  const app = await startApp();
  const page = await app.page();
  app.service.switches.set({ rules: [{ path: '*/content', fail: { status: 503 } }] });
  await signInWith(page);
  const missing = page.locator('main .bw-picture-missing');
  await missing.first().waitFor();
  // Cutting the live connection makes the page connect again, which is its sign to fetch the
  // missing pictures.
  app.service.switches.set({ reset: true, cutSockets: true });
  await expect.poll(() => missing.count()).toBe(0);
  // An image that hasn't loaded has a natural width of 0, even if its element is already on the
  // page.
  const width = (it: HTMLImageElement) => it.naturalWidth;
  await expect.poll(() => page.locator('main .bw-tile img').first().evaluate(width)).toBeGreaterThan(0);
});

test('an organisation that can’t be reached offers a retry, and opens once the service is back', async () => {
  const { app, page } = await startSignedIn();
  app.service.switches.set(dead);
  // Switches to an organisation while the service is down, so its content has to come from a later
  // try. No click follows the reset.
  await page.keyboard.press('Control+2');
  await page.getByRole('button', { name: 'Erneut versuchen' }).waitFor();
  app.service.switches.reset();
  await page.getByRole('heading', { name: 'general' }).waitFor();
  await page.getByRole('button', { name: /^Riverside/ }).waitFor();
});
