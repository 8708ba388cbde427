/*
 * Checks the list of threads, the thread panel beside a channel, and the labels, in the running
 * app. Most steps follow one pattern: the test makes the service say something or fail, then polls
 * the page until it has caught up, because changes arrive there with a delay. Several tests type
 * with the bare keyboard instead of filling a field. The words then land wherever the focus is,
 * and the messages or field contents show whether it was in the right place. Each test enters its
 * own app, so threads and read marks from one don't reach the next.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter } from './conversation';

/**
 * The button's label holds the number of unread replies, for example “2 neue Antworten”, and has
 * no “neue” in it when everything is read.
 */
const badge = (page: Page) =>
  page
    .locator('.side-top')
    .getByRole('button', { name: /^Threads/ })
    .getAttribute('aria-label');
const rows = (page: Page) => page.locator('.thr-row').allInnerTexts();
const openThreads = async (page: Page) => {
  await page
    .locator('.side-top')
    .getByRole('button', { name: /^Threads/ })
    .click();
  await page.getByRole('region', { name: 'Threads' }).waitFor();
};

test('a reply moves its thread to the top, and counts as unread until it is opened', async () => {
  const { page, service, channelOf } = await enter();
  const shop = channelOf('shop');
  const root = service.state.messages.get(shop.id)!.find(({ content }) => content.startsWith('Wie kommt'))!;
  await openThreads(page);
  await expect.poll(() => badge(page)).toContain('2 neue Antworten');
  // Another thread is at the top first. Without this check, the move of the shop thread below
  // would prove nothing.
  await expect.poll(async () => (await rows(page))[0]).toContain('Welches Kabel');

  const author = service.state.author('a_ida');
  service.say({ channel: shop, author, threadRootId: root.id, content: 'Jetzt sind es 39 Bestellungen.' });
  // The `s` flag lets the dot match line breaks, which separate the parts of a row in `innerText`.
  await expect.poll(async () => (await rows(page))[0]).toMatch(/39 Bestellungen.*4 Antworten/s);
  await expect.poll(() => badge(page)).toContain('3 neue Antworten');

  const unread = page.getByRole('button', { name: '#shop: 1 neue Antwort' });
  // Opens the thread by keyboard, so that there is a focused row to which Escape can return.
  await unread.focus();
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: /Im Thread antworten/ }).waitFor();
  // The badge counts replies and not threads: opening this one takes away its single new reply, 3
  // − 1 = 2.
  await expect.poll(() => badge(page)).toContain('2 neue Antworten');
  await unread.waitFor({ state: 'detached' });
  // The focus returns to the same thread in the list.
  await page.keyboard.press('Escape');
  // The label is now plain `#shop`, because the part with the new reply went away when the thread
  // was read.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.getAttribute('aria-label')))
    .toBe('#shop');

  await page.getByRole('tab', { name: /Ungelesen/ }).click();
  // The locator must match exactly one row, or hovering fails. So the one unread thread left holds
  // both remaining replies.
  await page.locator('.thr-row').hover();
  await page.getByRole('button', { name: 'Mehr', exact: true }).click();
  await page.getByRole('menuitem', { name: 'Als gelesen markieren' }).click();
  await page.getByText('Alles gelesen').waitFor();
  await expect.poll(() => badge(page)).not.toContain('neue');
  // Marking a thread as read from the menu mustn't open it.
  await expect.poll(() => page.locator('.panel').count()).toBe(0);
});

test('what the person writes after opening a thread is sent there, even if the thread was already open', async () => {
  const { app, page, service, channelOf, open } = await enter();
  const { id: channelId } = channelOf('shop');
  const messages = service.state.messages.get(channelId)!;
  const root = messages.find(({ content }) => content.startsWith('Wie kommt'))!;
  const reply = messages.find(({ thread_root_id }) => thread_root_id === root.id)!;
  const row = page.locator(`main [id="msg-${root.id}"]`);
  // Waits for the matching option before pressing Enter, which would otherwise act on a list that
  // is still empty or out of date.
  const search = async (text: string) => {
    await page.keyboard.press('Control+K');
    await page.getByRole('combobox').pressSequentially(text);
    await page.getByRole('option', { name: text }).first().waitFor();
    await page.keyboard.press('Enter');
  };
  const notification = async () => {
    // Names the reply as well as its root, so pressing the notification has to open the thread and
    // not just the channel.
    await page.evaluate((place) => window.bolmBridge?.notify({ title: 'Ida', body: 'Antwort', ...place }), {
      channelId,
      messageId: reply.id,
      threadRootId: root.id,
    });
    await app.control.pressNotification();
  };
  // Each way must lead to the same thread. The name is also the text that is sent, so the list of
  // sent messages tells which way failed.
  const ways: [string, () => Promise<unknown>][] = [
    ['the replies', () => row.getByRole('button', { name: /Antworten$/ }).click()],
    [
      'the context menu',
      async () => {
        await row.click({ button: 'right' });
        await page.getByRole('menuitem', { name: 'Im Thread antworten' }).click();
      },
    ],
    ['a reply in the search', () => search('Liebeserklärung')],
    ['a notification', notification],
    [
      'a notification over the settings',
      async () => {
        // With the settings in front, the notification has to bring back the conversation before
        // the thread's field can take the focus.
        await page.keyboard.press('Control+,');
        await page.locator('#bolm-handle').waitFor();
        await notification();
      },
    ],
  ];
  // Gives the place of the composer that has the focus, as `channel:root` for a thread, or
  // undefined if the focus is outside of every composer.
  const composer = () =>
    page.evaluate(() => document.activeElement?.closest<HTMLElement>('.composer')?.dataset.place);
  // Doesn't click into the field. It waits until the app itself has put the focus there, and then
  // types.
  const write = async (text: string) => {
    await expect.poll(composer, { message: text }).toBe(`${channelId}:${root.id}`);
    await page.keyboard.type(text);
    await page.keyboard.press('Enter');
  };
  await open('shop');
  // Covers the closed thread. From here on the thread stays open, which is the case the loop is
  // about.
  await row.getByRole('button', { name: '3 Antworten' }).click();
  await write('the closed thread');
  for (const [name, openThread] of ways) {
    // Takes the focus away from the thread. Otherwise, a way that doesn't move the focus at all
    // would pass as well.
    await page.locator('main .composer textarea').click();
    await openThread();
    await write(name);
  }

  // While the channel is loading, the words go nowhere, and also if it can't be loaded.
  const tooEarly = async (fail?: { status: number }) => {
    await open('lager');
    // The reload drops the messages the page has in memory. Opening the shop then needs a request,
    // which the rule below holds up for two seconds.
    await page.reload();
    await open('lager');
    const path = `/bolm/channels/${channelId}/messages`;
    service.switches.set({ rules: [{ path, delay: 2000, times: 1, fail }] });
    await search('Wie kommt der Newsletter');
    // The heading shows that the channel has changed, while its messages are still on their way.
    // The words are typed in this gap.
    await page.getByRole('heading', { name: 'shop' }).waitFor();
    await page.keyboard.type('too early');
  };
  await tooEarly({ status: 500 });
  // The rule applies once, so a later request succeeds and the row appears. Even then, the focus
  // mustn't jump into a composer.
  await row.waitFor();
  await expect(composer()).resolves.toBeUndefined();
  await tooEarly();
  await write('a thread in the search');

  const texts = ['the closed thread', ...ways.map(([name]) => name), 'a thread in the search'];
  // Counts exact texts in this thread. If “too early” had ended up in front of another text, that
  // one wouldn't match and would be missing from the list.
  const sent = () =>
    service.state.messages
      .get(channelId)!
      .flatMap((one) => (one.thread_root_id === root.id && texts.includes(one.content) ? one.content : []));
  await expect.poll(sent).toEqual(texts);
  // The loop clicked into this field before each way, so words that missed the thread would have
  // been left here.
  await expect(page.locator('main .composer textarea').inputValue()).resolves.toBe('');
});

test('nothing is written into the channel’s field while a thread hides it', async () => {
  const { app, page, service, channelOf, open } = await enter();
  const { id: channelId } = channelOf('shop');
  // Takes a message that isn't a reply, so that the notification points into the channel behind
  // the thread.
  const messageId = service.state.messages.get(channelId)!.findLast((one) => !one.thread_root_id)!.id;
  await app.control.moveWindow({ x: 0, y: 0, width: 960, height: 800 });
  await open('shop');
  await page.locator('main').getByRole('button', { name: '3 Antworten' }).first().click();
  // In this narrow window, the End key gives the panel so much room that the channel's field is
  // hidden.
  await page.locator('.panel-resizer [role=separator]').press('End');
  await page.locator('.panel .composer textarea').click();

  await page.evaluate((place) => window.bolmBridge?.notify({ title: 'Ida', body: 'Neu', ...place }), {
    channelId,
    messageId,
  });
  await app.control.pressNotification();
  // The highlight shows that the jump to the message has happened. Typing earlier would test the
  // focus from before it.
  await page.locator(`main [id="msg-${messageId}"].flash`).waitFor();
  await page.keyboard.type('Danke');
  await expect(page.locator('.panel .composer textarea').inputValue()).resolves.toBe('Danke');

  // The focus is nowhere before the settings open, so it can't return when they close.
  await page.locator('.panel .msg').last().click();
  await page.keyboard.press('Control+,');
  await page.locator('#bolm-handle').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('#bolm-handle').waitFor({ state: 'detached' });
  await page.keyboard.type('Niemand');
  // The words had no field to go to. They mustn't turn up in the hidden one, where the person
  // wouldn't see them.
  await expect(page.locator('main .composer textarea').inputValue()).resolves.toBe('');
});

test('a thread that moves to the top doesn’t move the visible ones', async () => {
  const { page, service, channelOf } = await enter();
  const shop = channelOf('shop');
  const author = service.state.author('a_ida');
  // Enough threads to make the list scroll. The newest is at the top, so twelve of these are above
  // “Regal 12.” and twelve below.
  const roots = Array.from({ length: 25 }, (_, n) => {
    const root = service.say({
      channel: shop,
      author: service.state.author('u_mira'),
      content: `Regal ${n}.`,
    });
    service.say({ channel: shop, author, threadRootId: root.id, content: 'Gezählt.' });
    return root;
  });
  await openThreads(page);
  const row = page.locator('.thr-row').filter({ hasText: 'Regal 12.' });
  await row.locator('[data-row]').focus();
  // Rounded, so that fractions of a pixel don't count as a movement.
  const top = async () => Math.round((await row.boundingBox())!.y);
  await page.locator('.ar-body').evaluate((list) => list.scrollTo(0, 500));
  const before = await top();
  // These are the two oldest of the new threads. Each jumps from below the watched row to above
  // it, which would push the row down if the list didn't adjust its scroll position.
  for (const root of roots.slice(0, 2)) {
    service.say({ channel: shop, author, threadRootId: root.id, content: `Wieder ${root.content}` });
    // Waits for the new order first. Until then the row is in its old place anyway, and the next
    // check would pass too early.
    await expect.poll(async () => (await rows(page))[0]).toContain(`Wieder ${root.content}`);
    await expect.poll(top).toBe(before);
    // The first round runs with the focus in the watched row, the second without it, so the
    // position can't depend on the focus.
    await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  }
  // A search shows its first result at the top, and also finds threads that aren't loaded yet.
  const search = page.getByRole('textbox', { name: 'Threads suchen' });
  await search.fill('Regal');
  await expect.poll(() => page.locator('.ar-body').evaluate((list) => list.scrollTop)).toBe(0);
  // None of the threads made above contains this word, so the search has to find an older one, and
  // nothing else.
  await search.fill('Sägewerk');
  await expect.poll(() => rows(page)).toEqual([expect.stringContaining('Sägewerk')]);
});

test('labels can be renamed, restored and merged, and a click on one finds everything with it', async () => {
  const { page, open } = await enter();
  await openThreads(page);
  await page.getByRole('button', { name: 'Alle Labels' }).click();
  await page.getByRole('radio', { name: 'Verwalten' }).click();
  const search = page.getByRole('combobox', { name: 'Labels suchen' });
  await search.fill('Backup');
  await search.press('Enter');
  // The field's name contains the old label, so this also checks that the search picked the right
  // one.
  await page.getByRole('textbox', { name: 'Neuer Name für „Backup“' }).fill('Sicherung');
  await page.keyboard.press('Enter');
  await page.getByText('Umbenannt in „Sicherung“').waitFor();
  await page.getByRole('button', { name: 'Rückgängig' }).click();
  await page.locator('.lab-name').getByText('Backup').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Zu „Rechnungen“ zusammenlegen' }).click();
  await page.getByText('2 Labels zu „Rechnungen“ zusammengelegt').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  // After the reload, the page can't rely on what it remembered, so the hits below show what the
  // service has stored.
  await page.reload();
  await open('technik');
  await page.locator('main').getByRole('button', { name: 'Backup' }).click();
  // Finding the message under its old label shows that the renaming was really taken back.
  await page.getByText('1 Treffer mit „Backup“').waitFor();
  await page.getByRole('button', { name: '„Backup“ aus dem Filter nehmen' }).click();
  await page.getByRole('button', { name: /^Rechnungen/ }).click();
  await page.getByText('4 Treffer mit „Rechnungen“').waitFor();
});

test('the list loads more threads near its end, but after a failure only on request', async () => {
  const { page, service, channelOf } = await enter();
  const channel = channelOf('ideen');
  const author = service.state.author('u_mira');
  for (let n = 1; n <= 70; n++) {
    const root = service.say({ channel, author, content: `Idee ${n}` });
    service.say({ channel, author, threadRootId: root.id, content: 'Ausprobieren!' });
  }
  // Without the reload, the list would already contain all threads.
  await page.reload();
  await openThreads(page);
  // Threads come in steps of 30. The 70 new ones and those that were there before therefore need
  // at least three requests.
  await expect.poll(() => rows(page).then((all) => all.length)).toBe(30);
  // Counts requests for further threads, which carry `before`. The first request of the list has
  // no such parameter.
  const pages = () => service.requests.filter(({ path }) => path.includes('/bolm/threads?before')).length;
  service.switches.set({ rules: [{ path: '/bolm/threads', fail: { status: 500 } }] });
  await page.locator('.thr-row').last().scrollIntoViewIfNeeded();
  await page.getByText(/Weitere Threads ließen sich nicht laden/).waitFor();
  const tries = pages();
  // The end of the list is still in view, which would normally load more. Half a second without a
  // new request shows that the failure has stopped this.
  await page.waitForTimeout(500);
  expect(pages()).toBe(tries);
  service.switches.reset();
  await page.getByRole('button', { name: 'Erneut versuchen' }).click();
  // One click brings one step, from 30 to 60, and doesn't load everything at once.
  await expect.poll(() => rows(page).then((all) => all.length)).toBe(60);
  // One scroll may not be enough, because the focus moves to the start of the list when the retry button disappears.
  const scrolled = async () => {
    await page.locator('.thr-row').last().scrollIntoViewIfNeeded();
    return (await rows(page)).length;
  };
  await expect.poll(scrolled).toBeGreaterThan(70);
});
