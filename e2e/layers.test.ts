/*
 * Checks where the keyboard focus goes, and which layer gets the keys, when menus, panels,
 * dialogs, the settings and notifications open or close over a channel. Before each test,
 * `beforeEach` starts a signed-in application in English and fills the shared `app` and `page`.
 * The locators are wrapped in functions because `page` doesn't exist yet when they are defined and
 * changes with each test. Checks of the focus are polled, since it may move a moment after a layer
 * has closed.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { openChannel, startSignedIn } from './person';

let app: RunningApp;
let page: Page;

beforeEach(async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
});

const composer = () => page.locator('[data-tour=composer] textarea');
const inComposer = () => composer().evaluate((field) => field === document.activeElement);
const settings = () => page.getByRole('region', { name: 'Settings' });
const question = () => page.getByRole('alertdialog', { name: 'Discard changes?' });
const heading = (name: string) => page.getByRole('heading', { name });

/** Shows and clicks a notification about a channel. With `orgId`, the channel is in another organisation. */
async function follow(channelId: string, orgId?: string): Promise<void> {
  // `evaluate` can't see variables of the test, so the place is passed as an argument and merged
  // into the notification inside the page.
  await page.evaluate(
    (place) => window.bolmBridge?.notify({ title: 'Ada', body: 'Hello', key: 'x', ...place }),
    { channelId, orgId },
  );
  await app.control.pressNotification();
}

test('after a menu, panel or the settings close, typing continues in the message field', async () => {
  // Types with the page's keyboard and not into the field, so the text arrives only if the focus
  // is really there. Each call needs a new word, because `toContain` would also accept one from an
  // earlier call.
  const write = async (text: string) => {
    await expect.poll(inComposer).toBe(true);
    await page.keyboard.type(text);
    await expect.poll(() => composer().inputValue()).toContain(text);
  };
  const picker = page.getByRole('button', { name: /^Who answers/ });
  await picker.click();
  await page.getByRole('menu').waitFor();
  await page.keyboard.press('Escape');
  await write('one ');
  // The same menu is closed in three ways: with Escape, with a click into the message field and
  // with a second click on its own button.
  await picker.click();
  await page.getByRole('menu').waitFor();
  await composer().click();
  await write('two ');
  await picker.click();
  await page.getByRole('menu').waitFor();
  await picker.click();
  await write('three ');
  await page.keyboard.press('Control+,');
  await settings().waitFor();
  await page.keyboard.press('Escape');
  await write('four ');
  await page.getByRole('button', { name: /^Members:/ }).click();
  await heading('Members').waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await write('five ');
  // Choosing the channel that is already open must focus its message field as well.
  await openChannel(page, 'allgemein');
  await write('six');
});

test('after an agent is removed from a channel, the next member has the focus', async () => {
  await page.getByRole('button', { name: /^Members:/ }).click();
  const more = page.locator('.members').getByRole('button', { name: /^More/ });
  // Read before the removal, because afterwards `nth(1)` would be a different member.
  const next = await more.nth(1).getAttribute('aria-label');
  await more.first().focus();
  await page.keyboard.press('Enter');
  await page.getByRole('menuitem', { name: /^Remove/ }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  await page.getByRole('alertdialog').waitFor({ state: 'detached' });
  // Finds the row through the remembered label and accepts the focus anywhere inside it, whichever
  // of its buttons has it.
  const row = page.locator('.members .bw-lr').filter({ has: page.getByRole('button', { name: next! }) });
  await expect.poll(() => row.evaluate((each) => each.contains(document.activeElement))).toBe(true);
});

test('a notification closes the settings, and asks about unsaved edits first', async () => {
  await page.keyboard.press('Control+,');
  // Without an edit there is no question: the channel opens and the settings close at once.
  await follow('lager');
  await heading('lager').waitFor();
  await settings().waitFor({ state: 'detached' });

  await page.keyboard.press('Control+,');
  await page.getByLabel('Handle').fill('mira-2');
  // The question stays unanswered here, so that the next notification arrives while it is open.
  await follow('general', 'riverside');
  await question().waitFor();
  // The later notification replaces the first one.
  await follow('ideen');
  await question().getByRole('button', { name: 'Discard' }).click();
  await heading('ideen').waitFor();
  await settings().waitFor({ state: 'detached' });
  await expect.poll(inComposer).toBe(true);
});

test('back and forward work in the settings too, and ask about unsaved edits first', async () => {
  // Searches inside the settings, because the page behind them has a `Back` button of its own.
  // `exact` rules out longer names that contain the word.
  const go = (way: 'Back' | 'Forward') => settings().getByRole('button', { name: way, exact: true }).click();
  const section = (name: string) => settings().getByRole('region', { name }).waitFor();
  await page.keyboard.press('Control+,');
  await settings().getByRole('button', { name: 'Appearance' }).click();
  await section('Appearance');
  await go('Back');
  await section('Profile');
  await go('Forward');
  await section('Appearance');
  await go('Back');

  // The history is now channel, Profile, Appearance, with Profile in the middle. There is a step
  // in both directions, so both can be tried with an unsaved edit.
  const handle = page.getByLabel('Handle');
  await handle.fill('mira-2');
  await go('Forward');
  await question().getByRole('button', { name: 'Keep editing' }).click();
  await expect.poll(() => handle.inputValue()).toBe('mira-2');
  await go('Back');
  await question().getByRole('button', { name: 'Discard' }).click();
  // Before Profile came the channel, so this step back leaves the settings altogether.
  await settings().waitFor({ state: 'detached' });
  await expect.poll(inComposer).toBe(true);
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await section('Profile');
});

test('the shortcuts for settings and a new agent don’t interrupt an open dialog or the settings', async () => {
  await page.getByRole('button', { name: 'New channel' }).click();
  await page.keyboard.type('half typed');
  // If one of these keys opened the settings or a dialog on top, or typed into the field, the
  // checks below would notice.
  for (const key of ['Control+,', 'Control+Shift+N', 'Control+K']) await page.keyboard.press(key);
  await expect
    .poll(() => page.getByRole('dialog').getByRole('textbox').first().inputValue())
    .toBe('half typed');
  await expect.poll(() => settings().count()).toBe(0);
  await page.keyboard.press('Escape');
  // The half-typed name counts as an unsaved edit, so Escape asks before the dialog closes.
  await question().getByRole('button', { name: 'Discard' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.keyboard.press('Control+,');
  await settings().waitFor();
  // A single Escape has to close the settings afterwards, which would fail if this shortcut had
  // opened something above them.
  await page.keyboard.press('Control+Shift+N');
  await page.keyboard.press('Escape');
  await settings().waitFor({ state: 'detached' });
  await expect.poll(() => page.locator('.ap-col').count()).toBe(0);
});

test('the focus moves to a work area or settings page when it opens', async () => {
  // Compares the text of the focused element, so it works for headings and buttons alike.
  // `message` names the expected text if the poll runs out of time.
  const isFocused = (name: string) =>
    expect
      .poll(() => page.evaluate(() => document.activeElement?.textContent?.trim()), { message: name })
      .toBe(name);
  const places = page.locator('.sidebar');
  await places.getByRole('button', { name: 'Files' }).click();
  await page.locator('.ar-view').getByRole('heading', { name: 'Files' }).waitFor();
  await openChannel(page, 'lager');
  await expect.poll(inComposer).toBe(true);
  // Goes back in the history from the channel to the files. The focus must move on this way too,
  // and not just after a click in the sidebar.
  await page.keyboard.press('Alt+ArrowLeft');
  await isFocused('Files');
  const marked = () => places.locator('[aria-current]').allInnerTexts();
  await expect.poll(marked).toEqual(['Files']);
  // Unlike the other work areas, the modules leave the channel behind them marked.
  await places.getByRole('button', { name: 'Modules' }).click();
  await expect.poll(marked).toEqual(['Modules', 'allgemein']);

  await page.keyboard.press('Control+,');
  await isFocused('Profile');
  // Unlike in an open dialog, this shortcut does work above the settings.
  await page.keyboard.press('Control+K');
  await page.getByRole('dialog').waitFor();
  await page.keyboard.type('Appearance');
  // Waits for the result of the search. An earlier Enter could choose from a list that doesn't
  // match the typed text yet.
  await page.getByRole('option', { name: /^Appearance/ }).waitFor();
  await page.keyboard.press('Enter');
  await isFocused('Appearance');

  await page.getByRole('button', { name: 'Notifications', exact: true }).click();
  // This button is disabled during its request, but must keep the focus.
  await page.getByRole('button', { name: 'Send a test' }).press('Enter');
  await isFocused('Send a test');
  await page.keyboard.press('Escape');
  // The first click opens a dialog. The second one is outside it, but must not move the focus out of it.
  await places.getByRole('button', { name: /^Search/ }).dblclick();
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.closest('[role=dialog]') !== null))
    .toBe(true);
});
