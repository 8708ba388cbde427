/*
 * Takes different accounts through sign-in with the English interface, up to the workspace or to
 * the step that holds them back. Each test gets its own application in the shared `app`, which the
 * helpers read when called, so they work only after `beforeEach` has run. The email address
 * decides what follows the password: `mira` reaches the workspace directly, `jonas` is asked for a
 * code, and `lea` has to confirm her address.
 */
import { beforeEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { PASSWORD } from './person';

const COMPACT = { width: 460, height: 700 };

let app: RunningApp;
beforeEach(async () => {
  app = await startApp({ locale: 'en-GB' });
});

/**
 * Reaches the password field with Tab and types into whatever has the focus, so a changed tab
 * order breaks it. It returns without waiting for a result, because the next screen depends on the
 * account.
 */
async function signIn(email: string) {
  const page = await app.page();
  await page.getByLabel('Email').fill(email);
  await page.keyboard.press('Tab');
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press('Enter');
  return page;
}

const size = async () => {
  const [window] = await app.control.windows();
  return { width: window?.bounds.width, height: window?.bounds.height };
};

const workspace = async () => (await app.page()).waitForSelector('.shell');

test('signing in opens the workspace in a window of its previous size', async () => {
  await app.page();
  await expect.poll(() => size()).toEqual(COMPACT);
  await signIn('mira@example.com');
  await workspace();
  // Wait for the change first: `large` could otherwise record the compact size, and the comparison
  // at the end would prove nothing.
  await expect.poll(size).not.toEqual(COMPACT);
  const large = await size();

  await (await app.page()).evaluate(() => window.bolmBridge?.logout());
  await expect.poll(size).toEqual(COMPACT);
  await signIn('mira@example.com');
  await workspace();
  await expect.poll(size).toEqual(large);
});

test('wrong codes count down until the form locks', async () => {
  const page = await signIn('jonas@example.com');
  const digit = page.getByLabel('Digit 1');
  // The fifth wrong code locks the form: four are counted down here, from 4 to 1 left, and one
  // more follows the loop. Waiting for each text keeps the next code from being typed too early.
  for (const left of ['4 attempts', '3 attempts', '2 attempts', '1 attempt']) {
    await digit.click();
    await page.keyboard.type('000000');
    await page.getByText(`${left} left`).waitFor();
  }
  await page.keyboard.type('000000');
  await page.getByText('Too many wrong codes').waitFor();
  await expect.poll(() => digit.isDisabled()).toBe(true);
});

test('a recovery code works instead of the authenticator app', async () => {
  const page = await signIn('jonas@example.com');
  await page.getByText('Use a recovery code').click();
  await page.keyboard.type('LAMP-elam-pela-mpe2');
  await page.keyboard.press('Enter');
  await workspace();
});

test('an unconfirmed email address must be confirmed before the workspace opens, even after a restart', async () => {
  await signIn('lea@example.com');
  const title = { name: 'Confirm your email address' };
  await (await app.page()).getByRole('heading', title).waitFor();
  await expect.poll(() => size()).toEqual(COMPACT);
  // The restart must lead back to the confirmation, not to the workspace or an empty sign-in form.
  await app.restart();
  const page = await app.page();
  await page.getByRole('heading', title).waitFor();
  await page.keyboard.type('000000');
  await page.getByText('This code is not correct.').waitFor();
  await page.keyboard.type('123456');
  await page.getByText('Email address confirmed').waitFor();
  await workspace();
});

test('a passkey sign-in can fail, time out and then succeed in the browser', async () => {
  const page = await app.page();
  /** Starts the sign-in, then does what the browser's page does when the person has chosen a passkey. */
  async function answer(outcome: string) {
    // Addresses from earlier attempts stay in the list, so one more than before means that the
    // last entry belongs to this attempt.
    const before = (await app.control.opened()).length;
    await page.getByRole('button', { name: 'Sign in with a passkey' }).click();
    await expect.poll(async () => (await app.control.opened()).length).toBe(before + 1);
    const address = new URL((await app.control.opened()).at(-1)?.target ?? '');
    // `cc` is in the fragment of the address, and `slice(1)` removes the `#` in front of it.
    const cc = new URLSearchParams(address.hash.slice(1)).get('cc');
    const response = await fetch(`${app.service.url}/auth/passkey/finish`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ cc, outcome }),
    });
    await app.control.openUrl(((await response.json()) as { link: string }).link);
  }
  await answer('unknown');
  await page.getByText('This passkey doesn').waitFor();
  // Each failure has to leave the button usable, because the next attempt clicks it on the same
  // page.
  await answer('late');
  await page.getByText('That took too long.').waitFor();
  await answer('code');
  await workspace();
});
