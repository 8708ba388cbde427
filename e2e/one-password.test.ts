/*
 * Follows one connection to 1Password from choosing a vault through a restart to disconnecting,
 * against a simulated installation. The installation is loaded into the app by environment
 * variables, and the service's `secrets` object asks for a password as a caller would. The secret
 * must reach that caller but show up neither in the app's output nor in the page.
 */
import { pathToFileURL } from 'node:url';
import { expect, test } from 'vitest';
import { SECRET } from '../src/main/integrations/one-password/testing/account';
import { consentTo, startSignedIn } from './person';

/** Returns environment variables that simulate a machine on which 1Password is installed. */
const withOnePassword = () => {
  // The path is resolved against the working directory, so the tests have to be started from the
  // project's root.
  const preload = pathToFileURL('src/main/integrations/one-password/testing/preload.ts').href;
  // `tsx` comes first because the second import is a TypeScript file and needs it to load.
  return { NODE_OPTIONS: `--import ${import.meta.resolve('tsx')} --import ${preload}` };
};

test('1Password can be connected and tested, stays connected after a restart, and can be disconnected', async () => {
  let { app, page } = await startSignedIn({ locale: 'en-US', platform: 'darwin', env: withOnePassword() });
  const { secrets } = app.service.service;
  const ask = () => secrets.ask('u_mira', 'resolve', { item: 'shop', field: 'password' });
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const openModules = () => page.locator('.sidebar').getByRole('button', { name: 'Modules' }).click();

  await openModules();
  await page.getByRole('region', { name: 'Modules', exact: true }).getByRole('textbox').fill('1password');
  await button('Connect: 1Password').click();
  await page.getByText('1Password found').waitFor();
  await page.getByLabel('Account name').fill('Mira');
  await page.keyboard.press('Enter');
  // The vault with this name must be ticked without any click, so the next step can confirm it
  // directly.
  await expect.poll(() => page.getByRole('checkbox', { name: 'Zavi Bolm' }).isChecked()).toBe(true);
  await consentTo(button('Use this vault'));
  await page.getByText('Vault chosen: „Zavi Bolm“').waitFor();
  // The focus is now on the button that starts the test.
  await page.keyboard.press('Enter');
  await page.getByText('Test passed: the password of “Shop” was used without showing it.').waitFor();
  // The caller receives the real value, which gives the searches below their meaning: the secret
  // did pass through the app.
  await expect(ask()).resolves.toMatchObject({ ok: true, value: SECRET });
  expect(app.output()).toContain('[1Password] resolve: ok');
  expect(app.output()).not.toContain(SECRET);
  await expect(page.content()).resolves.not.toContain(SECRET);

  await app.restart();
  // Taken before disconnecting, so that the count of two at the end shows exactly one more entry.
  expect(secrets.left).toHaveLength(1);
  // The restart brings a new page. `button` and `openModules` read the variable on each call, so
  // assigning it here is enough for them to follow.
  page = await app.page();
  await openModules();
  await button(/^1Password/).click();
  await button('More for 1Password').click();
  await page.getByRole('menuitem', { name: /^Disconnect/ }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Disconnect' }).click();
  await page.getByText('1Password disconnected').waitFor();
  await expect(page.evaluate(() => window.bolmBridge?.onePassword.get())).resolves.toMatchObject({
    enabled: false,
    vaults: [],
  });
  expect(secrets.left).toHaveLength(2);
});
