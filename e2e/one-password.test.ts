import { pathToFileURL } from 'node:url';
import { afterEach, expect, test } from 'vitest';
import { SECRET } from '../src/main/integrations/one-password/testing/account';
import { type RunningApp, startApp } from './app';
import { signInWith } from './person';

let app: RunningApp | undefined;
afterEach(() => app?.close());

/** A machine on which 1Password is installed. */
const withOnePassword = () => {
  const preload = pathToFileURL('src/main/integrations/one-password/testing/preload.ts').href;
  return { NODE_OPTIONS: `--import ${import.meta.resolve('tsx')} --import ${preload}` };
};

async function enter(locale = 'en-US') {
  app = await startApp({ locale, platform: 'darwin', env: withOnePassword() });
  const page = await app.page();
  await signInWith(page);
  await page
    .locator('.sidebar')
    .getByRole('button', { name: /^(Modules|Module)$/ })
    .click();
  await page
    .getByRole('region', { name: /^(Modules|Module)$/, exact: true })
    .getByRole('textbox')
    .fill('1password');
  await page.getByRole('button', { name: /^(Connect|Verbinden): 1Password$/ }).click();
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  return { app, page, button, secrets: app.service.service.secrets };
}

test('a person links 1Password, tries it out, goes over to a token and unlinks it', async () => {
  const { app: running, page, button, secrets } = await enter();
  const ask = () => secrets.ask('u_mira', 'resolve', { item: 'shop', field: 'password' });
  await page.getByText('1Password found').waitFor();
  await page.getByLabel('Account name').fill('Mira');
  await page.keyboard.press('Enter');
  await expect.poll(() => page.getByRole('checkbox', { name: 'Zavi Bolm' }).isChecked()).toBe(true);
  await button('Use this vault').click();
  await page.getByText('Vault chosen: „Zavi Bolm“').waitFor();
  await button('Start test run').click();
  await page.getByText('Test passed: the password of “Shop” was used without showing it.').waitFor();
  expect(await ask()).toMatchObject({ ok: true, value: SECRET });
  expect(running.output()).toContain('[1Password] resolve: ok');
  expect(running.output()).not.toContain(SECRET);
  expect(await page.content()).not.toContain(SECRET);

  await running.restart();
  const link = (await running.page()).evaluate(() => window.bolmBridge!.onePassword.get());
  expect(await link).toMatchObject({ enabled: true });
  expect(secrets.left).toHaveLength(1);
});
