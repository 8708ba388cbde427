import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Result } from 'axe-core';
import type { Page } from 'playwright-core';
import { lampPicture } from 'service-standin/demo/files/png';
import { storeFile } from 'service-standin/world/files';
import { expect, test } from 'vitest';
import { startApp } from './app';
import { openChannel, signInWith, startSignedIn } from './person';

const OPTIONS = {
  resultTypes: ['violations'],
  // This rule wrongly expects visible initials and keyboard shortcuts in a control's accessible name.
  rules: { 'label-content-name-mismatch': { enabled: false } },
};

/**
 * Read as text, because the library is evaluated inside the page and not in the test's own
 * process.
 */
const axe = readFileSync(fileURLToPath(import.meta.resolve('axe-core')), 'utf8');

/** Returns the accessibility problems that axe finds in the page, each with its element. */
async function accessibilityProblems(page: Page): Promise<string[]> {
  // During a fade, colours have too little contrast.
  await page.waitForTimeout(400);
  const session = await page.context().newCDPSession(page);
  // The page's security policy forbids foreign scripts, but the browser driver can run them.
  await session.send('Runtime.evaluate', { expression: axe });
  // The result is a promise for objects inside the page. `awaitPromise` waits for it, and
  // `returnByValue` brings back a copy of the data instead of a reference.
  const { result } = await session.send('Runtime.evaluate', {
    expression: `axe.run(${JSON.stringify(OPTIONS)}).then(({ violations }) => violations)`,
    awaitPromise: true,
    returnByValue: true,
  });
  await session.detach();
  // One rule broken by three elements gives three entries, so a failed test names each element.
  return (result.value as Result[]).flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
}

test.each([
  ['de-DE', 'light'],
  ['en-GB', 'dark'],
] as const)(
  '%s, %s: sign-in, channel, search and settings have no accessibility problems',
  async (locale, colorScheme) => {
    const app = await startApp({ locale, colorScheme });
    const page = await app.page();
    await page.locator('form').first().waitFor();
    await expect.poll(() => accessibilityProblems(page)).toEqual([]);
    await signInWith(page);
    await page.getByRole('heading', { name: 'allgemein' }).waitFor();
    await expect.poll(() => accessibilityProblems(page)).toEqual([]);
    await page.keyboard.press('Control+k');
    await page.getByRole('dialog').waitFor();
    await expect.poll(() => accessibilityProblems(page)).toEqual([]);
    await page.keyboard.type('e');
    // Wait until results have arrived, so that the scan covers them and not just an empty search.
    await page
      .getByRole('option', { name: /^\+ \d+ / })
      .first()
      .waitFor();
    await expect.poll(() => accessibilityProblems(page)).toEqual([]);
    await page.keyboard.press('Escape');
    await page.keyboard.press('Control+,');
    await page.getByRole('heading', { name: /^Profil/ }).waitFor();
    await expect.poll(() => accessibilityProblems(page)).toEqual([]);
  },
);

test('work areas, agent creation and all settings pages have no accessibility problems', async () => {
  const { page } = await startSignedIn({ locale: 'en-GB', colorScheme: 'dark' });
  // Problems are collected by page and compared once at the end, so that a problem on one page
  // doesn't keep the later ones from being checked.
  const found: Record<string, string[]> = {};
  const look = async (name: string, place: string) => {
    await page.locator(place).getByRole('heading').first().waitFor();
    const problems = await accessibilityProblems(page);
    if (problems.length > 0) found[name] = problems;
  };
  for (const area of ['Threads', 'Board', 'Files', 'Memory', 'Modules']) {
    await page.locator('.sidebar').getByRole('button', { name: area }).first().click();
    await look(area, '.ar-view');
  }
  await page.keyboard.press('Control+Shift+N');
  await look('New agent', '.ap-col');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Control+,');
  const sections = page.locator('.d1s-nav-item[data-section]');
  // `all()` doesn't wait for elements. Without this line, the loop could run over an empty list
  // and check nothing.
  await sections.first().waitFor();
  for (const section of await sections.all()) {
    await section.click();
    await look(await section.innerText(), '.settings-page');
  }
  expect(found).toEqual({});
});

/**
 * Picks the comparable pieces out of the list's snapshot. The time must follow "Today" but isn't
 * part of the match, so "Nora: Today, 10:15" gives "Nora: Today" at any time of day.
 */
const SAID = /((Nora|You): )?Today(?=, \d)|lamp|shines|Written/g;

test('a screen reader announces messages of others once, with their author, but not behind a dialog', async () => {
  const { app, page } = await startSignedIn({ locale: 'en-GB' });
  await page.getByText('Perfekt, danke!').waitFor();
  await page.evaluate(() => {
    const heard: string[] = [];
    // Chromium ignores announcements of a message's row, which has just been added.
    document.ariaNotify = (text) => void heard.push(text);
    // Put the array on `window`, so that later calls of `evaluate` can read what has been
    // announced up to then.
    Object.assign(window, { heard });
  });
  const { state, say } = app.service;
  const channel = [...state.channels.values()].find(({ name }) => name === 'allgemein')!;
  for (const content of ['The **lamp** has arrived.', 'It shines.'])
    say({ channel, author: state.author('a_nora'), content });
  // Sent in the person's own name. It has to appear in the list but not among the announcements.
  say({ channel, author: state.author('u_mira'), content: 'Written by myself elsewhere.' });
  await page.getByText('Written by myself elsewhere.').waitFor();
  const heard = () => page.evaluate(() => (window as unknown as { heard: string[] }).heard);
  const announcement = (what: string) => expect.stringMatching(new RegExp(`^Nora:\\s+${what}$`));
  // The comparison covers the whole array, so a repeated announcement or one of the own message
  // would fail. The asterisks around "lamp" must be gone as well.
  await expect.poll(heard).toEqual([announcement('The lamp has arrived.'), announcement('It shines.')]);
  // Unlike the announcements, the message list names the author only once for a group, but the time for each message.
  const said = async () => (await page.locator('main .msg-stream').ariaSnapshot()).match(SAID)?.slice(-6);
  // Two pieces for each of the three messages. The second one has no name before "Today", because
  // it belongs to the same group as the first.
  const expected = ['Nora: Today', 'lamp', 'Today', 'shines', 'You: Today', 'Written'];
  await expect.poll(said).toEqual(expected);

  await page.keyboard.press('Control+k');
  await page.getByRole('dialog').waitFor();
  say({ channel, author: state.author('a_nora'), content: 'Behind the search.' });
  // Wait until the message is in the list behind the dialog. Otherwise the dialog could close
  // first, and the message would rightly be announced.
  await page.getByText('Behind the search.', { exact: true }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  say({ channel, author: state.author('a_nora'), content: 'In sight again.' });
  say({ channel, author: state.author(null), content: 'Call Tom.', meta: { kind: 'reminder_set' } });
  const reminder = expect.stringMatching(/^Reminder\s+Call Tom\.$/);
  // Skips the two announcements checked above. If the message behind the search had been
  // announced, it would come first here and the test would fail.
  await expect
    .poll(async () => (await heard()).slice(2))
    .toEqual([announcement('In sight again.'), reminder]);
  await expect(page.locator('main .msg-event').last().ariaSnapshot()).resolves.toMatch(
    /Today, \d\d:\d\d Reminder/,
  );

  // Missed messages aren't new, even if they appear only after scrolling up or after a jump.
  const ideas = [...state.channels.values()].find(({ name }) => name === 'ideen')!;
  // The channel isn't open while these arrive, so they count as missed and none of them may be
  // announced later.
  const missed = Array.from({ length: 200 }, (_, n) =>
    say({ channel: ideas, author: state.author('a_nora'), content: `Missed ${n}` }),
  );
  await openChannel(page, 'ideen');
  const message = (text: string) => page.locator('main').getByText(text, { exact: true });
  // The wheel acts on what is under the pointer, so move it over the message list first.
  await message('Missed 199').hover();
  await expect
    .poll(async () => {
      // Scroll again at each attempt, because older messages get into the page only as the list is
      // scrolled up.
      await page.mouse.wheel(0, -2000);
      return message('Missed 120').count();
    })
    .toBe(1);
  const file = { channelId: ideas.id, ownerId: 'u_mira', name: 'lamp.png', mime: 'image/png' };
  const attachments = [storeFile(state, { ...file, bytes: lampPicture() })];
  say({ channel: ideas, author: state.author('a_nora'), content: '', attachments });
  const picture = page.getByRole('button', { name: 'lamp.png' });
  // Being in the page is enough here: the list is scrolled up, so the new picture lies below the
  // visible part.
  await picture.waitFor({ state: 'attached' });
  // The notification points to the oldest missed message. Pressing it makes the list jump there,
  // far from the newest messages.
  await page.evaluate((to) => window.bolmBridge?.notify({ title: 'Nora', body: 'Look', ...to }), {
    channelId: ideas.id,
    messageId: missed[0]!.id,
  });
  await app.control.pressNotification('Nora');
  await message('Missed 0').waitFor();
  // The picture has to leave the page before the list returns to the end, so that it is really
  // added a second time.
  await picture.waitFor({ state: 'detached' });
  await page.keyboard.press('Control+ArrowDown');
  await picture.waitFor();
  // Four announcements were checked before. The picture adds exactly one, although it appeared
  // twice, and the missed messages add none.
  await expect.poll(async () => (await heard()).slice(4)).toEqual([announcement('Open image: lamp.png')]);
});

test('a dialog receives the focus even if its first field is hidden', async () => {
  const { page } = await startSignedIn({ locale: 'en-GB' });
  await page.locator('.sidebar').getByRole('button', { name: 'Modules' }).press('Enter');
  await page.locator('.ar-view').getByRole('textbox').fill('visitor');
  await page.getByRole('button', { name: 'Connect: Visitor stats' }).press('Enter');
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  // Any element inside the dialog will do, as will the dialog itself, because `contains` is also
  // true for the element it is called on.
  await expect.poll(() => dialog.evaluate((box) => box.contains(document.activeElement))).toBe(true);
});

test('the focus moves into a dialog or channel opened by keyboard, and returns when a dialog closes', async () => {
  const { page } = await startSignedIn({ locale: 'en-GB' });
  // Identifies the focused element by its `aria-label`. An element without this attribute gives
  // null.
  const focused = () => page.evaluate(() => (document.activeElement as HTMLElement).ariaLabel);
  await openChannel(page, 'lager');
  // Choosing the channel that is already open must focus its message field as well.
  await page.locator('.side-search').focus();
  await page.keyboard.press('Enter');
  const search = page.getByRole('combobox');
  // Search for something that doesn't exist first, so that the later choice is made from a list
  // that was empty in between.
  await search.fill('xqzzy');
  await page.getByRole('status').getByText('No results').waitFor();
  await search.fill('lager');
  // Tab and Shift+Tab move the focus away and back, so Enter also shows that the choice survives
  // this.
  for (const key of ['Tab', 'Shift+Tab', 'Enter']) await page.keyboard.press(key);
  await expect.poll(focused).toMatch(/^Message #lager/);

  await page.locator('.sidebar').getByRole('button', { name: 'Memory' }).press('Enter');
  await page.getByRole('button', { name: 'New entry' }).press('Enter');
  await expect
    .poll(() => page.getByLabel('Name').evaluate((name) => name === document.activeElement))
    .toBe(true);
  await page.keyboard.press('Escape');
  // Closing the dialog has to give the focus back to the button that opened it, or a keyboard user
  // would lose their place.
  await expect.poll(focused).toBe('New entry');
});
