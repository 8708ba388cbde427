/*
 * Checks in the running application how names in a draft are marked, exempted from replacement and
 * managed in the privacy settings. Before each test, the hook starts a new application, switches
 * on detection for one organisation directly in the service's state, and only then opens the page
 * and signs in. The helpers read the shared page when they are called, so they work on the
 * application the hook started last. The first test goes from the composer to the settings and
 * back, while the second stays in the settings and edits the lists there.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { signIn } from './person';

const ORG = 'org_nordlicht';

let app: RunningApp;
let page: Page;

beforeEach(async () => {
  app = await startApp({ locale: 'en-GB' });
  // Must come before signing in, so that the settings the page then loads already have detection
  // switched on.
  Object.assign(app.service.service.privacy.of(ORG), { enabled: true, auto_detect: true, configured: true });
  page = await app.page();
  await signIn(app);
  await field().waitFor();
});

const field = () => page.locator('.chat .composer textarea');
/**
 * Reads the marks as they are at this moment and gives an empty list if there are none, so the
 * tests poll it instead of calling it once.
 */
const marks = () => page.locator('.composer mark').allTextContents();
const toast = (text: string) => page.locator('.bw-toast').filter({ hasText: text });
const asked = (path: string) => app.service.requests.filter((one) => one.path.endsWith(path)).length;
/**
 * Matches a part of the row's text, so one word can find several rows, and a row can be found by
 * its heading as well as by a name or key in it.
 */
const row = (text: string) => page.locator('.privacy-advanced .bw-lr').filter({ hasText: text });

async function openLists(): Promise<void> {
  await page.evaluate(() => dispatchEvent(new CustomEvent('bolm:open-settings', { detail: 'privacy' })));
  await page.getByRole('button', { name: /^Advanced/ }).press('Enter');
}

async function rejectMark(text: string): Promise<void> {
  // The click goes to a point on the page, so whatever lies on top there receives it, even if that
  // isn't the mark. Five pixels from the corner is still inside the word. There is no box for an
  // invisible mark, so callers wait for the marks first.
  const box = (await page.locator('.composer mark', { hasText: text }).boundingBox())!;
  await page.mouse.click(box.x + 5, box.y + 5, { button: 'right' });
  await page.getByRole('menuitem', { name: 'This is not personal data' }).click();
}

test('names are marked while typing, and are no longer replaced once the person objects', async () => {
  // Inserts the text at once, because a pause between two letters would cause a second request.
  await field().click();
  await page.keyboard.insertText('Please call Anna Berg in Hamburg');
  await expect.poll(marks).toEqual(['Anna Berg', 'Hamburg']);
  expect(asked('/privacy/preview')).toBe(1);

  const { switches } = app.service;
  // Only the next objection fails. The rule is then used up, so the same click succeeds the second
  // time without a reset.
  switches.set({ rules: [{ path: '/orgs/*/privacy/feedback', times: 1, fail: { status: 503 } }] });
  await rejectMark('Anna Berg');
  await toast('Could not be saved').waitFor();
  // After a failed save, the name must be marked again, because the service still replaces it.
  await expect.poll(() => marks()).toEqual(['Anna Berg', 'Hamburg']);

  await rejectMark('Anna Berg');
  await toast('“Anna Berg” is no longer replaced').waitFor();
  await expect.poll(() => marks()).toEqual(['Hamburg']);
  // The toast doesn't disappear while the pointer is on it.
  await toast('“Anna Berg” is no longer replaced').hover();
  await openLists();
  await row('Not replaced').filter({ hasText: 'Anna Berg' }).waitFor();
  await toast('“Anna Berg” is no longer replaced').getByRole('button', { name: 'Undo' }).click();
  // Anna Berg was the only exempted name, so undoing leaves no such row at all.
  await row('Not replaced').waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  // The draft stayed in the composer while the settings were open, and its marks must follow the
  // undo.
  await expect.poll(marks).toEqual(['Anna Berg', 'Hamburg']);

  await field().press('Enter');
  const sent = page.locator('.msg[data-look=mine]').last();
  await expect.poll(() => sent.locator('.bw-pseudo').allTextContents()).toEqual(['Anna Berg', 'Hamburg']);
  // After a reload, the page knows the replaced names only from the service.
  await page.reload();
  await expect.poll(() => sent.locator('.bw-pseudo').allTextContents()).toEqual(['Anna Berg', 'Hamburg']);
});

test('terms can be added and removed, and the keys of replaced names can be edited', async () => {
  // The result is dropped, as the call only has to give Clara Holm a key that can be edited below.
  // It runs before the lists are opened, so that they include her.
  app.service.service.pseudonyms.keyOf(ORG, 'Clara Holm', 'PER');
  await openLists();
  await page.getByRole('switch', { name: 'Pseudonymization' }).click();
  await page.getByText('The preview shows the saved settings').waitFor();
  const add = async (term: string) => {
    await page.getByRole('button', { name: 'Add term' }).click();
    const name = page.getByRole('dialog').getByRole('textbox').first();
    await name.fill(term);
    await name.press('Enter');
  };
  await add('Frau Amrum');
  // The term can occur in more than one row, and Playwright refuses to wait for a locator with
  // several matches.
  await row('Frau Amrum').first().waitFor();
  await add('Polarstern');
  await row('Polarstern').waitFor();
  // Differs from the existing term only in its spaces and its capital letter, and must still count
  // as the same one. The refused text stays in the dialog, which is why Escape then asks whether
  // to discard it.
  await add(' polarstern ');
  const dialog = page.getByRole('dialog');
  await dialog.getByText('This term already exists.').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Discard' }).click();
  await dialog.waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Actions for “Polarstern”' }).click();
  await page.getByRole('menuitem', { name: 'Remove' }).click();
  await row('Polarstern').waitFor({ state: 'detached' });
  // The button that had opened the menu disappears with its row. The focus must move to the
  // neighbouring row, or someone using the keyboard would lose their place.
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'));
  await expect.poll(focused).toBe('Actions for “Frau Amrum”');
  await toast('“Polarstern” removed').getByRole('button', { name: 'Undo' }).click();
  await row('Polarstern').waitFor();

  const edit = async () => {
    await page.getByRole('button', { name: 'Actions for “Clara Holm”' }).click();
    await page.getByRole('menuitem', { name: 'Edit' }).click();
  };
  await edit();
  const key = dialog.getByLabel('Key');
  // PER_AB12 is refused and PER_ab12 is accepted, so the case of the characters after the prefix
  // matters.
  await key.fill('PER_AB12');
  await key.press('Enter');
  await dialog.getByText('The key must match the type').waitFor();
  await key.fill('PER_ab12');
  await key.press('Enter');
  await row('PER_ab12').getByText('changed').waitFor();
  await page.getByRole('button', { name: 'Actions for “Clara Holm”' }).click();
  await page.getByRole('menuitem', { name: 'Stop replacing' }).click();
  // The row was found by its key, which goes away once the name is exempted. From then on, the
  // name itself is found under the exempted ones.
  await row('PER_ab12').waitFor({ state: 'detached' });
  await row('Not replaced').filter({ hasText: 'Clara Holm' }).waitFor();
});
