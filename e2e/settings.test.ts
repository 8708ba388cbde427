import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { openChannel, signIn, signInWith } from './person';

let app: RunningApp;
let page: Page;
afterEach(() => app?.close());

const switches = (change: Parameters<RunningApp['service']['switches']['set']>[0]) =>
  app.service.switches.set(change);

async function openSettings(section: string): Promise<void> {
  await page.keyboard.press('Control+,');
  await page.locator(`[data-section=${section}]`).click();
}

test('name and logo of an organisation are saved on the way out, and edits outlive a failure', async () => {
  app = await startApp({ locale: 'en-GB' });
  page = await app.page();
  await signIn(app);
  const switcher = page.locator('[data-tour=context]');
  await switcher.click();
  await page.getByRole('menuitem', { name: 'Manage organization' }).click();

  const settings = page.getByRole('region', { name: 'Settings' });
  const name = settings.getByLabel('Name');
  await name.fill('Nordlicht & Söhne');
  const file = { name: 'logo.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(LOGO) };
  await settings.locator('input[type=file]').setInputFiles(file);
  await settings.getByRole('button', { name: 'Remove image' }).waitFor();
  await settings.getByText('2 changes').waitFor();

  switches({ rules: [{ path: '/orgs/org_nordlicht', method: 'PATCH', times: 1, fail: { status: 503 } }] });
  await settings.getByRole('button', { name: 'Back to app' }).click();
  const question = page.getByRole('alertdialog', { name: 'Discard changes?' });
  await question.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => app.service.switches.rules.length).toBe(0);
  await question.getByRole('button', { name: 'Keep editing' }).click();
  await settings.getByRole('alert').getByText('Organization: The service is briefly unavailable').waitFor();
  expect(await name.inputValue()).toBe('Nordlicht & Söhne');

  await page.keyboard.press('Escape');
  await question.getByRole('button', { name: 'Save' }).click();
  await settings.waitFor({ state: 'detached' });
  const shown = async () => [await switcher.innerText(), await switcher.locator('img').count()];
  expect(await shown()).toEqual(['Nordlicht & Söhne', 1]);
  await app.restart();
  page = await app.page();
  await expect.poll(() => page.locator('[data-tour=context]').innerText()).toBe('Nordlicht & Söhne');
});

const LOGO =
  '<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64"><rect width="64" height="64"/></svg>';

test('invites people, and names whoever could not be reached', async () => {
  app = await startApp({ locale: 'en-GB' });
  page = await app.page();
  await signIn(app);
  await page.locator('[data-tour=context]').click();
  await page.getByRole('menuitem', { name: 'Invite people' }).click();
  const dialog = page.getByRole('dialog', { name: /^Invite people to/ });
  const field = dialog.getByLabel('Email addresses');
  await field.fill('anna@example.com,');
  await page.keyboard.type('tom@example.com');
  await page.keyboard.press('Enter');
  await page.keyboard.type('klara.weiss@example.com');
  await dialog.getByRole('button', { name: 'Send 3 invitations' }).click();
  await dialog.getByText('1 sent, 2 not: tom@example.com (This person is already a member.)').waitFor();
  await dialog.getByText('klara.weiss@example.com (An invitation').waitFor();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });

  // Withdrawn and then refused: it is not shown as open any more.
  const row = page.locator('.bw-lr').filter({ hasText: 'klara.weiss@example.com' });
  switches({ rules: [{ path: '/orgs/*/invitations', method: 'POST', fail: { status: 503 } }] });
  await row.getByRole('button', { name: 'Send again' }).click();
  await page.locator('.bw-toast').getByText('klara.weiss@example.com').waitFor();
  await row.waitFor({ state: 'detached' });
  switches({ reset: true });

  await page.getByRole('button', { name: 'Role of Jonas Petersen' }).click();
  await page.getByRole('menuitem', { name: 'Make owner' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Make owner' }).click();
  // The former owner has an admin's rights at once.
  await page.getByRole('button', { name: 'Role of Jonas Petersen' }).waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'More about Tom Lindner' }).waitFor();
});

test('turns on the second factor, keeps the codes, and goes on with the new session', async () => {
  app = await startApp();
  page = await app.page();
  await signIn(app);
  await openChannel(page, 'allgemein');
  await openSettings('security');
  const factor = page.getByRole('switch', { name: 'Zwei-Faktor-Anmeldung', includeHidden: true });
  await factor.click();
  const setup = page.getByRole('dialog', { name: 'Zwei-Faktor-Anmeldung einrichten' });
  await setup.getByLabel('Code aus der App').fill('123 456');
  expect(await factor.getAttribute('aria-checked')).toBe('false');
  await setup.getByLabel('Andere Geräte abmelden').check();
  await setup.getByRole('button', { name: 'Einschalten' }).click();

  const codes = page.getByRole('dialog', { name: 'Deine Wiederherstellungscodes' });
  const shown = await codes.getByRole('listitem').allInnerTexts();
  expect(shown).toHaveLength(10);
  await page.keyboard.press('Escape');
  await codes.getByRole('button', { name: 'Als Datei sichern' }).click();
  const file = join(app.profile, 'Downloads', 'zavi-bolm-recovery-codes.txt');
  const saved = () => {
    try {
      return readFileSync(file, 'utf8');
    } catch {
      return '';
    }
  };
  await expect
    .poll(saved)
    .toBe(['Zavi Bolm: Wiederherstellungscodes für mira@example.com', '', ...shown, ''].join('\n'));
  await codes.getByRole('button', { name: 'Ich habe die Codes gesichert' }).click();
  // The old token is worth nothing by now.
  await expect.poll(() => factor.getAttribute('aria-checked')).toBe('true');
  await page.getByText('Noch 10 von 10 übrig').waitFor();
});

test('an account is deleted only when nothing stands in the way', async () => {
  app = await startApp({ locale: 'en-GB' });
  page = await app.page();
  const token = await signIn(app);
  await openChannel(page, 'allgemein');
  await openSettings('account');
  const ask = async () => {
    await page.getByRole('button', { name: 'More for your account' }).click();
    await page.getByRole('menuitem', { name: 'Delete account' }).click();
  };
  await ask();
  await page.getByRole('dialog').getByText('Nordlicht Leuchten · 6 members').waitFor();
  await page.keyboard.press('Escape');
  await fetch(`${app.service.url}/orgs/org_nordlicht/members/u_jonas/role`, {
    method: 'PATCH',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${token}` },
    body: JSON.stringify({ role: 'owner' }),
  });

  const mismatch = { detail: { code: 'confirm_mismatch', message: '' } };
  switches({
    rules: [
      { path: '/account/deletion-check', times: 1, fail: { status: 500 } },
      { path: '/auth/user/account', times: 1, fail: { status: 400, body: mismatch } },
    ],
  });
  await ask();
  const dialog = page.getByRole('alertdialog');
  await dialog.getByRole('button', { name: 'Try again' }).click();
  await dialog.getByRole('textbox').fill('mira@example.com');
  const confirm = dialog.getByRole('button', { name: 'Delete account for good' });
  await confirm.click();
  await dialog.getByText('The address you typed doesn’t match your account.').waitFor();
  switches({ dead: true });
  await confirm.click();
  await dialog.getByText('Nothing was deleted.').waitFor();
  switches({ reset: true });
  await confirm.click();
  await page.locator('input[type=password]').waitFor();
  await signInWith(page);
  await page.getByText('Email or password is incorrect.').waitFor();
});
