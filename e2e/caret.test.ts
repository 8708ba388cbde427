/*
 * Checks that the caret keeps its place while a form reacts to what is typed. The test types into
 * the middle of a text, lets the page correct it, refuse it or show the password, and types on
 * without clicking the field again. A lost caret or focus then shows up as a letter in the wrong
 * place. Sign-in, the handle setting and the mailbox form follow in this order because each is
 * reached through the one before.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app';
import { PASSWORD } from './person';

/** Types into the middle of a field, as a person who corrects a letter. Returns the field's text. */
async function typeAfterFirst(page: Page, field: Locator, text: string): Promise<string> {
  await field.click();
  // The click leaves the caret wherever the pointer hit, so Home and one step right give a fixed
  // starting point.
  await page.keyboard.press('Home');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.type(text);
  return field.inputValue();
}

/** Shows and hides a password, once by mouse and once by keyboard, and types after each time. */
async function typeAroundEye(page: Page, field: Locator): Promise<string> {
  const eye = field.locator('xpath=../button');
  await typeAfterFirst(page, field, '1');
  await eye.click();
  // Nothing focuses the field again, so the 2 only arrives if the eye button hands focus and caret
  // back.
  await page.keyboard.type('2');
  await eye.press('Enter');
  await page.keyboard.type('3');
  return field.inputValue();
}

test('the caret stays where the person types if a field corrects the text or shows a password', async () => {
  const app = await startApp();
  const page = await app.page();
  await page.locator('input[type=email]').fill('mira@example.com');
  const password = page.locator('[data-pw]');
  await password.fill('ab');
  await expect(typeAroundEye(page, password)).resolves.toBe('a123b');
  await password.fill(PASSWORD);
  await password.press('Enter');
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();

  await page.keyboard.press('Control+,');
  const handle = page.locator('#bolm-handle');
  // Capitals become small and the underscore is dropped, so X_y typed after the m turns mira into
  // mxyira.
  await expect(typeAfterFirst(page, handle, 'X_y')).resolves.toBe('mxyira');
  const save = { path: '/bolm/humans/me', method: 'PUT', times: 1 };
  const refusal = { status: 409, body: { detail: 'Dieser Handle ist vergeben' } };
  // The rule refuses a single save, so the second Enter below gets through.
  app.service.switches.set({ rules: [{ ...save, fail: refusal }] });
  await page.keyboard.press('Enter');
  const error = page.getByRole('alert').getByText('Dieser Handle ist vergeben');
  await error.waitFor();
  // The error was about the old handle.
  await page.keyboard.type('z');
  await error.waitFor({ state: 'detached' });
  await page.keyboard.press('Enter');
  await page.locator('.save-bar').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Zurück zur App' }).click();

  await page.locator('.sidebar').getByText('Ida', { exact: true }).click();
  await page.getByRole('button', { name: 'Profil öffnen' }).first().click();
  const column = page.locator('.agent-col');
  await column.getByRole('button', { name: /^E-Mail/ }).click();
  await column.getByRole('button', { name: 'Postfach einrichten' }).click();
  await column.getByLabel('E-Mail-Adresse').fill('ida@gmail.com');
  const appPassword = column.getByLabel('App-Passwort');
  await appPassword.fill('falsch');
  await expect(typeAroundEye(page, appPassword)).resolves.toBe('f123alsch');
  await appPassword.fill('falsch');
  await column.getByRole('button', { name: /^Erweitert/ }).click();
  // The x is refused and the 0 lands after the first 9, so 993 becomes 9093. Backspace then
  // restores 993.
  await expect(typeAfterFirst(page, column.getByLabel('Port').first(), 'x0')).resolves.toBe('9093');
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Control+Enter');
  await column.getByRole('button', { name: 'Hinzufügen', exact: true }).click();
  await page.keyboard.type('neu@gmx.de');
  await expect(column.getByLabel('E-Mail-Adresse').inputValue()).resolves.toBe('neu@gmx.de');
});
