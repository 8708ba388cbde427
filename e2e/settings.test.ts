/*
 * Tests the settings of an organisation and of an account, with the service failing at chosen
 * moments. Rules given to the service make single requests fail, and the tests then check that
 * input is kept, that the message fits the failure and that a second attempt works. The order of
 * the steps matters, since the account can be deleted only after its organisation has another
 * owner.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { signInWith, startSignedIn } from './person';

/**
 * Kept as text and turned into a buffer for the upload, so the test needs no image on the disk.
 */
const LOGO =
  '<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64"><rect width="64" height="64"/></svg>';

let app: RunningApp;
let page: Page;

/**
 * Takes its parameter type from the service's own method, so the two can't drift apart. It reads
 * the application when called, and therefore works only after a test has started one.
 */
const switches = (change: Parameters<RunningApp['service']['switches']['set']>[0]) =>
  app.service.switches.set(change);

test('an organisation gets a new name and logo despite a failed save, and people are invited to it', async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
  const switcher = page.locator('[data-tour=context]');
  await switcher.click();
  await page.getByRole('menuitem', { name: 'Manage organization' }).click();

  const settings = page.getByRole('region', { name: 'Settings' });
  const name = settings.getByLabel('Name');
  await name.fill('Nordlicht & Söhne');
  const file = { name: 'logo.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(LOGO) };
  await settings.locator('input[type=file]').setInputFiles(file);
  await settings.getByRole('button', { name: 'Remove image' }).waitFor();
  // The name and the logo are both still unsaved here, so leaving the settings must raise the
  // question below.
  await settings.getByText('2 changes').waitFor();

  switches({ rules: [{ path: '/orgs/org_nordlicht', method: 'PATCH', times: 1, fail: { status: 503 } }] });
  await settings.getByRole('button', { name: 'Back to app' }).click();
  const question = page.getByRole('alertdialog', { name: 'Discard changes?' });
  await question.getByRole('button', { name: 'Save' }).click();
  // A rule is dropped once it is used up, so an empty list shows that the failing request has
  // reached the service. Going on earlier could leave the rule for the second attempt.
  await expect.poll(() => app.service.switches.rules.length).toBe(0);
  await question.getByRole('button', { name: 'Keep editing' }).click();
  await settings.getByRole('alert').getByText('Organization: The service is briefly unavailable').waitFor();
  // The failed save must not put the old name back.
  await expect.poll(() => name.inputValue()).toBe('Nordlicht & Söhne');

  // Escape must ask the same question as the button did. This time the save succeeds, because the
  // failure applied to one request only.
  await page.keyboard.press('Escape');
  await question.getByRole('button', { name: 'Save' }).click();
  await settings.waitFor({ state: 'detached' });
  // Reads the name together with the number of images, so that the new logo is checked along with
  // the text.
  const shown = async () => [await switcher.innerText(), await switcher.locator('img').count()];
  await expect.poll(() => shown()).toEqual(['Nordlicht & Söhne', 1]);
  await page.reload();
  await expect.poll(() => switcher.innerText()).toBe('Nordlicht & Söhne');

  await page.locator('[data-tour=context]').click();
  await page.getByRole('menuitem', { name: 'Invite people' }).click();
  const dialog = page.getByRole('dialog', { name: /^Invite people to/ });
  const field = dialog.getByLabel('Email addresses');
  await field.fill('anna@example.com,');
  await page.keyboard.type('tom@example.com');
  await page.keyboard.press('Enter');
  // This address isn't confirmed with Enter or a comma, but the button must count it too, which
  // makes three.
  await page.keyboard.type('klara.weiss@example.com');
  await dialog.getByRole('button', { name: 'Send 3 invitations' }).click();
  // Anna is the one who is invited. Tom is refused as a member and Klara because of an earlier
  // invitation, and both reasons must be shown.
  await dialog.getByText('1 sent, 2 not: tom@example.com (This person is already a member.)').waitFor();
  await dialog.getByText('klara.weiss@example.com (An invitation').waitFor();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });

  // The old invitation was withdrawn before the new one failed, so it is no longer listed as open.
  const row = page.locator('.bw-lr').filter({ hasText: 'klara.weiss@example.com' });
  // Has no limit, so each new invitation fails until the reset below.
  switches({ rules: [{ path: '/orgs/*/invitations', method: 'POST', fail: { status: 503 } }] });
  await row.getByRole('button', { name: 'Send again' }).click();
  await page.locator('.bw-toast').getByText('klara.weiss@example.com').waitFor();
  await row.waitFor({ state: 'detached' });
  switches({ reset: true });
});

test('a person turns on two-factor sign-in, saves the recovery codes and deletes the account', async () => {
  ({ app, page } = await startSignedIn());
  await page.keyboard.press('Control+,');
  await page.locator('[data-section=security]').click();
  // While a dialog is open, the switch behind it is hidden from assistive technology, and a search
  // by role would skip it without this option.
  const factor = page.getByRole('switch', { name: 'Zwei-Faktor-Anmeldung', includeHidden: true });
  await factor.click();
  const setup = page.getByRole('dialog', { name: 'Zwei-Faktor-Anmeldung einrichten' });
  const code = setup.getByLabel('Code aus der App');
  await code.waitFor();
  // The field must already have the focus, and must accept the code with the space that apps often
  // show in it.
  await page.keyboard.type('123 456');
  await expect.poll(() => code.inputValue()).toBe('123 456');
  // Entering a code isn't enough, so the switch stays off until the person confirms.
  await expect.poll(() => factor.getAttribute('aria-checked')).toBe('false');
  await setup.getByLabel('Andere Geräte abmelden').check();
  await setup.getByRole('button', { name: 'Einschalten' }).click();

  const codes = page.getByRole('dialog', { name: 'Deine Wiederherstellungscodes' });
  await expect.poll(() => codes.getByRole('listitem').count()).toBe(10);
  const shown = await codes.getByRole('listitem').allInnerTexts();
  // Selects the list as a person would with the mouse. The copied text must hold one code per line
  // and nothing else, such as numbering.
  await codes.getByRole('list').evaluate((list) => getSelection()?.selectAllChildren(list));
  await page.keyboard.press('Control+c');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(shown.join('\n'));
  // Escape must not close this dialog, or the codes would be gone before they are saved. The next
  // click would fail if it did.
  await page.keyboard.press('Escape');
  await codes.getByRole('button', { name: 'Als Datei sichern' }).click();
  const file = join(app.profile, 'Downloads', 'zavi-bolm-recovery-codes.txt');
  // The file doesn't exist until the download has finished. An empty text instead of an error lets
  // the polling continue.
  const saved = () => {
    try {
      return readFileSync(file, 'utf8');
    } catch {
      return '';
    }
  };
  // The empty entries give the blank line below the title and the line break at the end.
  await expect
    .poll(saved)
    .toBe(['Zavi Bolm: Wiederherstellungscodes für mira@example.com', '', ...shown, ''].join('\n'));
  await codes.getByRole('button', { name: 'Ich habe die Codes gesichert' }).click();
  // The service has ended the old session, so the page must load the two-factor status with its new access token.
  await expect.poll(() => factor.getAttribute('aria-checked')).toBe('true');
  await page.getByText('Noch 10 von 10 übrig').waitFor();

  await page.locator('[data-section=account]').click();
  const ask = async () => {
    await page.getByRole('button', { name: 'Mehr zum Konto' }).click();
    await page.getByRole('menuitem', { name: 'Konto löschen' }).click();
  };
  // The first attempt is refused, because the organisation has other members and would be left
  // without an owner.
  await ask();
  const blocked = page.getByRole('dialog', { name: 'Erst Organisationen übergeben' });
  await blocked.getByText('Nordlicht Leuchten · 6 Mitglieder').waitFor();
  await blocked.getByRole('button', { name: 'Zu den Mitgliedern' }).click();
  await page.getByRole('button', { name: 'Rolle von Jonas Petersen' }).click();
  await page.getByRole('menuitem', { name: 'Zum Owner machen' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Zum Owner machen' }).click();
  // The former owner has an admin's rights immediately.
  await page.getByRole('button', { name: 'Mehr zu Tom Lindner' }).waitFor();

  const mismatch = { detail: { code: 'confirm_mismatch', message: '' } };
  // Each rule fails one request. The first hits the check that runs when the dialog opens, the
  // second the deletion itself, so the test needs one retry for each of them.
  switches({
    rules: [
      { path: '/account/deletion-check', times: 1, fail: { status: 500 } },
      { path: '/auth/user/account', times: 1, fail: { status: 400, body: mismatch } },
    ],
  });
  await page.locator('[data-section=account]').click();
  await ask();
  const dialog = page.getByRole('alertdialog');
  await dialog.getByRole('button', { name: 'Erneut versuchen' }).click();
  await dialog.getByRole('textbox').fill('mira@example.com');
  const confirm = dialog.getByRole('button', { name: 'Konto endgültig löschen' });
  await confirm.click();
  await dialog.getByText('Die eingetippte Adresse passt nicht zu deinem Konto.').waitFor();
  // Now the service doesn't answer at all. The page can't know whether the account was deleted, so
  // it must say that instead of reporting a plain failure.
  switches({ dead: true });
  await confirm.click();
  await dialog.getByText('Wir konnten nicht bestätigen', { exact: false }).waitFor();
  switches({ reset: true });
  // The dialog has kept the typed address through both failures, so confirming again is enough.
  await confirm.click();
  await page.locator('input[type=password]').waitFor();
  // The sign-in form alone would also appear after signing out. Only the refusal shows that the
  // account is gone.
  await signInWith(page);
  await page.getByText('E-Mail oder Passwort stimmt nicht.').waitFor();
});
