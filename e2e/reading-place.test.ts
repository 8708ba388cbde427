/*
 * Checks that a conversation keeps the text that a person reads in place, and that it follows new
 * messages when the person is at its end. Most tests fill a channel through `reader` or
 * `withCard`, scroll with real wheel events, change messages on the service's side and then
 * compare positions. `left` is the distance to the list's end in px, while `id` and `offset` name
 * a visible row and its place. Positions are mostly read after `restingPlace`, since rows that are
 * still rendering would falsify them, and `expect.poll` covers changes that take effect later.
 */
import type { Locator, Page } from 'playwright-core';
import { lampPicture } from 'service-standin/demo/files/png';
import { storeFile } from 'service-standin/world/files';
import { expect, test } from 'vitest';
import { enter, place, restingPlace } from './conversation';
import { consentTo } from './person';

/**
 * Counts the rows in the document. That can be fewer than the channel's messages, because older
 * ones load on demand and are unloaded again.
 */
const rowCount = (page: Page) => page.locator('main .msg[id]').count();

/** Scrolls to `top`, or up by that distance if it is negative. Returns the first fully visible row and its position. */
const scrollTo = (page: Page, top: number) =>
  page.locator('main [data-scroll-box]').evaluate((box, to) => {
    // The browser limits the result to the list's range. With `to` at -1500, a list at 2000 goes
    // to 500, and one at 1000 stops at 0.
    box.scrollTop = to < 0 ? box.scrollTop + to : to;
    const edge = box.getBoundingClientRect().top;
    // Found in the same task as the scrolling, so the position is the one before the page reacts
    // to it. `shiftOf` compares later positions with it.
    const row = [...box.querySelectorAll('.msg[id]')].find((one) => one.getBoundingClientRect().top >= edge)!;
    return { id: row.id, top: row.getBoundingClientRect().top };
  }, top);

/** Returns how far a row has moved once everything around it has been rendered, in px. */
async function shiftOf(page: Page, { id, top }: { id: string; top: number }): Promise<number> {
  // Rows above may get their real height only now, and that is the movement to be measured. The
  // row must still be in the document afterwards, or the lookup below fails.
  await restingPlace(page);
  return page.evaluate(
    ([row, before]) =>
      Math.abs(document.querySelector(`main [id="${row}"]`)!.getBoundingClientRect().top - before),
    [id, top] as const,
  );
}

/** Opens a channel with messages of many heights, without the browser's own scroll anchoring. */
async function reader(messages: number) {
  const person = await enter();
  const { page, write, open } = person;
  // The number at the start identifies a message: `/^2 /` finds number 2 but not 29, thanks to the
  // space. The count of words varies from 0 to 49, for example 7 for message 1, 49 for message 7
  // and 6 for message 8, so the rows wrap to different heights.
  for (let n = 0; n < messages; n += 1) write('ideen', `${n} ${'word '.repeat((n * 7) % 50)}`);
  // Also returned to the tests, for use after a reload or a visit to another channel. It waits for
  // the message numbered `messages - 1`, so a test that shortens the history must leave or write a
  // message that begins with this number.
  const enterChannel = async () => {
    await open('ideen');
    await page
      .locator('main')
      .getByText(new RegExp(`^${messages - 1} `))
      .waitFor();
    // Repeated at each entry, because a reload discards the inline style. Without the browser's
    // anchoring, a row can stay in place only if the application itself corrects the scroll
    // position.
    await page.locator('main [data-scroll-box]').evaluate((box) => {
      (box as HTMLElement).style.overflowAnchor = 'none';
    });
    // While the rows are still settling, hovering over one would scroll the list.
    await restingPlace(page);
  };
  await enterChannel();
  const box = page.locator('main [data-scroll-box]');
  return { ...person, box, enterChannel };
}

test('visible messages stay in place while others arrive and while the window is resized', async () => {
  const { app, page, box, write } = await reader(200);
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  write('ideen', 'followed');
  await page.getByText('followed').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);

  await box.hover();
  await page.mouse.wheel(0, -1400);
  // `wheel` returns before the page has scrolled, so the test has to wait for the effect. The
  // place noted next would otherwise still be the one at the list's end.
  await expect.poll(async () => (await place(page)).left).toBeGreaterThan(1000);
  const { id, offset } = await restingPlace(page);
  write('ideen', 'unseen 1');
  write('ideen', 'unseen 2');
  await expect.poll(() => page.locator('main .bw-jump').allInnerTexts()).toEqual(['2 neue Nachrichten']);
  await expect.poll(() => restingPlace(page)).toMatchObject({ id, offset });
  await app.control.moveWindow({ x: 0, y: 0, width: 920, height: 800 });
  // The narrower list wraps its text into more lines, which changes the heights above the visible
  // row. Waiting for the new width ensures that the comparison below doesn't pass on the old
  // layout.
  await expect.poll(() => box.evaluate((element) => element.clientWidth)).toBeLessThan(700);
  await expect.poll(() => place(page)).toMatchObject({ id, offset });

  // Going to the end also counts as having seen the new messages, so the button that announced
  // them must disappear.
  await page.keyboard.press('Control+ArrowDown');
  await expect.poll(async () => (await place(page)).left).toBe(0);
  await expect.poll(() => page.getByRole('button', { name: /neue Nachrichten/ }).count()).toBe(0);
});

/** Scrolls up until the list stays at its top. Rows that are rendered on the way push it down again. */
async function restAtTop(page: Page) {
  for (;;) {
    await scrollTo(page, 0);
    await restingPlace(page);
    // The first scroll makes rows render, and their real heights may push the list away from 0.
    // This second one takes the row to return once they have settled. If the list then stays at 0,
    // the row's position is valid, otherwise the loop starts over.
    const first = await scrollTo(page, 0);
    await restingPlace(page);
    const top = await page.locator('main [data-scroll-box]').evaluate((box) => box.scrollTop);
    if (top === 0) return first;
  }
}

test('at the top of the list, one older page loads at a time, and visible messages don’t move', async () => {
  const { page, service } = await reader(400);
  const { switches, requests } = service;
  const pages = () => requests.filter(({ path }) => path.includes('before=')).length;
  for (let round = 0; round < 2; round += 1) {
    // Older messages must not load before the list is at its top.
    switches.set({ rules: [{ path: '*/messages', fail: { status: 500 } }] });
    const first = await restAtTop(page);
    switches.reset();
    // Counted after the failing rule is gone, so requests refused while the list was on its way to
    // the top aren't taken for the page that the button loads.
    const before = pages();
    await page.getByRole('button', { name: 'Ältere Nachrichten laden' }).click();
    // The older page is in the list once another row is the first one. Measuring the shift before
    // that would compare the unchanged list with itself.
    await expect.poll(() => page.locator('main .msg[id]').first().getAttribute('id')).not.toBe(first.id);
    await expect.poll(() => shiftOf(page, first)).toBeLessThanOrEqual(1);
    // Exactly one more request: having loaded a page at the top must not set off the next one by
    // itself.
    expect(pages()).toBe(before + 1);
  }
});

test('the text that the person reads stays in place while its message grows, and one below it is visible', async () => {
  const { page, box, service, channelOf, agentOf, write } = await reader(3);
  const paragraphs = (n: number) =>
    Array.from({ length: n }, (_, i) => `Absatz ${i}. ${'Wort '.repeat(40)}`).join('\n\n');
  const author = service.state.author(agentOf('Otto').id);
  // The answer starts with paragraphs 0 to 11. The loop below replaces its whole content, so
  // `paragraphs(13)` adds number 12 and leaves the earlier text as it was.
  const answer = service.say({ channel: channelOf('ideen'), author, content: paragraphs(12) });
  write('ideen', 'below');
  await page.getByText('below', { exact: true }).waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  await box.hover();
  // A small step away from the end is enough to stop the list from following, while paragraph 8
  // and the message below remain near the lower edge.
  await page.mouse.wheel(0, -40);
  await expect.poll(async () => (await restingPlace(page)).left).toBe(40);
  const read = async () => Math.round((await page.getByText('Absatz 8.').boundingBox())!.y);
  const before = await read();
  for (const n of [13, 14, 15]) {
    service.service.talk.update(answer, { content: paragraphs(n) });
    // `attached` instead of visible, because the new paragraph is added below the text being read
    // and may be out of sight.
    await page.getByText(`Absatz ${n - 1}.`).waitFor({ state: 'attached' });
    await restingPlace(page);
    await expect(read()).resolves.toBe(before);
  }
});

test.each(['auto', 'none'])(
  'a deletion above doesn’t move visible text (`overflow-anchor: %s`)',
  async (value) => {
    const { page, box, service, channelOf } = await reader(60);
    // Replaces the `none` that `reader` has set. With `auto`, the browser may correct the scroll
    // position as well, and the two corrections must not add up.
    await box.evaluate((element, anchor) => element.style.setProperty('overflow-anchor', anchor), value);
    await box.hover();
    await page.mouse.wheel(0, -700);
    await expect.poll(async () => (await restingPlace(page)).left).toBe(700);
    const { id, offset } = await restingPlace(page);
    const all = service.state.messages.get(channelOf('ideen').id)!;
    // Removes the message two places before the first visible one. If that one is at index 45,
    // number 43 goes. Its row turns into a short notice, so the height above the visible text
    // changes.
    service.service.talk.remove(all[all.findIndex((message) => `msg-${message.id}` === id) - 2]!);
    await page.getByText('Nachricht gelöscht').waitFor({ state: 'attached' });
    await expect(restingPlace(page)).resolves.toMatchObject({ id, offset });
  },
);

test('a picture that loads right after a jump doesn’t lead back', async () => {
  const { page, box } = await reader(60);
  await box.hover();
  await page.mouse.wheel(0, -700);
  await expect.poll(async () => (await restingPlace(page)).left).toBe(700);
  // In one task, because the browser reports the scrolling only in the next frame.
  await box.evaluate((list) => {
    list.scrollBy(0, -500);
    // `appendChild` returns the picture, so the event is sent from inside the first row. It
    // doesn't bubble, just like a real `load` event, so a listener on the list receives it only
    // while capturing.
    list.querySelector('.msg')!.appendChild(new Image()).dispatchEvent(new Event('load'));
  });
  // 700 px from the wheel and 500 from `scrollBy` add up to 1200. A list that returned to the
  // place it had noted before the jump would be at 700 again.
  await expect.poll(async () => (await restingPlace(page)).left).toBe(1200);
});

test('the wheel scrolls the conversation over text, code, a table and a card', async () => {
  const { page, service, channelOf, agentOf } = await reader(30);
  const channel = channelOf('ideen');
  const author = service.state.author(agentOf('Otto').id);
  // Builds a table row of 20 cells, wide enough to need its own horizontal scrolling. Such an
  // element could keep the wheel for itself.
  const cells = (text: string) => `|${`${text}|`.repeat(20)}`;
  service.say({ channel, author, content: `~~~\n${'long line '.repeat(50)}\n~~~` });
  service.say({ channel, author, content: [cells('Amount'), cells('---'), cells('9,50')].join('\n') });
  service.ask({ agent: agentOf('Otto'), channel, summary: 'look', seconds: 60 });
  const code = page.locator('main .md-pre');
  const table = page.locator('main .bw-table-scroll');
  for (const part of [page.getByText(/^29 /), code, table, page.locator('.os-approval pre')]) {
    await part.hover();
    // Read again for each part, because `hover` scrolls an element into view first and may itself
    // have moved the list.
    const { left } = await restingPlace(page);
    await page.mouse.wheel(0, -50);
    await expect.poll(async () => (await restingPlace(page)).left, { message: `${part}` }).toBe(left + 50);
  }
  await code.hover();
  // A horizontal turn must still reach the code block, although the vertical one was passed on to
  // the conversation.
  await page.mouse.wheel(90, 0);
  await expect.poll(() => code.evaluate((element) => element.scrollLeft)).toBe(90);

  await table.hover();
  await page.getByRole('button', { name: 'Tabelle im Vollbild' }).click();
  // The wide table must not push the dialog's close button beyond the right edge.
  const close = await page.getByRole('dialog').getByRole('button', { name: 'Schließen' }).boundingBox();
  expect(close!.x).toBeLessThan(1280);
});

test('after a reconnect, changed messages are updated without moving the visible ones', async () => {
  const { page, box, service, channelOf } = await reader(400);
  await box.hover();
  await expect
    .poll(async () => {
      // Each attempt turns the wheel again, since one turn may load no more than one older page.
      // It goes on until more than 300 rows are there.
      await page.mouse.wheel(0, -3000);
      return rowCount(page);
    })
    .toBeGreaterThan(300);
  const { id, offset } = await restingPlace(page);
  // `offset` and this position serve different checks. This one is measured from the window's edge
  // and shows whether the row moves on the screen when the notice appears.
  const top = await page.locator(`main [id="${id}"]`).evaluate((row) => row.getBoundingClientRect().top);
  const all = service.state.messages.get(channelOf('ideen').id)!;
  const at = all.findIndex((message) => `msg-${message.id}` === id);
  // Must come before the update. With the connections cut and new ones refused, the page can learn
  // of the corrected text only after `reset`, when it connects again.
  service.switches.set({ refuseSockets: 'early', cutSockets: true });
  // The notice may cover the first two messages.
  service.service.talk.update(all[at + 3]!, { content: 'corrected meanwhile' });
  const notice = page.locator('.notice-strip');
  await notice.waitFor();
  await expect.poll(() => shiftOf(page, { id: id!, top })).toBeLessThanOrEqual(1);
  service.switches.reset();
  await page.getByText('corrected meanwhile').waitFor();
  await notice.waitFor({ state: 'detached' });
  // The corrected message may have another height, but it is below the first visible one.
  await expect(restingPlace(page)).resolves.toMatchObject({ id, offset });
  // Scrolling down must reach the newest message, without a gap in the list.
  await expect
    .poll(async () => {
      // Turns the wheel until the end is reached, because parts of the list may load or change
      // their height on the way down.
      await page.mouse.wheel(0, 3000);
      return (await restingPlace(page)).left;
    })
    .toBe(0);
  // Being at the end of the list isn't enough, as it could end before the newest message. The last
  // of the 400 has number 399.
  await page.getByText(/^399 /).waitFor();
});

test.each([30, 3])('among %i messages, an open menu stays under the pointer while more arrive', async (n) => {
  const { page, write, service, channelOf, enterChannel } = await reader(30);
  const { messages } = service.state;
  const { id } = channelOf('ideen');
  // Keeps the newest messages. With 3, these are 27, 28 and 29, so the row used below and the one
  // that `enterChannel` waits for exist in both cases. The page takes over the shorter history
  // through the reload.
  messages.set(id, messages.get(id)!.slice(-n));
  await page.reload();
  await enterChannel();
  await page.getByText(/^28 /).hover();
  await page.locator('main .msg:hover').getByRole('button', { name: 'Mehr' }).click();
  const entry = page.getByRole('menuitem').last();
  // The position of the last entry stands for the whole menu. It would change if the row to which
  // the menu belongs were scrolled.
  const top = async () => Math.round((await entry.boundingBox())!.y);
  const before = await top();
  for (const text of ['one', 'two', 'three']) write('ideen', text);
  await page.getByText('three', { exact: true }).waitFor({ state: 'attached' });
  // The list never scrolls by itself right after a click, so wait until it could.
  await page.waitForTimeout(600);
  await expect(top()).resolves.toBe(before);
  await page.keyboard.press('Escape');
  // Once the menu is closed, nothing has to be held any more, and the list catches up with the
  // three messages.
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
});

/** Shows a card with a field and a button, below a message that can grow. */
async function withCard() {
  const person = await reader(30);
  const { page, service, channelOf, agentOf } = person;
  const channel = channelOf('ideen');
  const author = service.state.author(agentOf('Otto').id);
  // Sent before the card, so that its growth pushes the card down unless the list compensates for
  // it.
  const above = service.say({ channel, author, content: 'Above' });
  const inputs = ['Notiz', 'Grund'].map((label) => ({ id: label, label, type: 'textarea' }));
  const actions = [{ id: 'send', label: 'Abschicken' }];
  const tile = { id: 'form', title: 'Formular', state: 'open', rev: 1, inputs, actions };
  const card = service.say({ channel, author, content: '', meta: { tile } });
  const grow = async (lines: number) => {
    // `lines` is the total and not an addition, because the update replaces the content. `grow(3)`
    // followed by `grow(5)` leaves five paragraphs, and the count below waits until they are
    // rendered.
    service.service.talk.update(above, { content: 'Above\n\n'.repeat(lines) });
    await expect.poll(() => page.getByText('Above').count()).toBe(lines);
  };
  /** Returns the place of an element's lower edge. The list never scrolls by itself right after a click or a key press. */
  const bottomOf = async (element: Locator) => {
    await page.waitForTimeout(600);
    // The lower edge is compared because a text field grows while lines are added. A field at 300
    // with a height of 40 ends at 340, and so does one that has grown to 160 and begins at 180.
    const { y, height } = (await element.boundingBox())!;
    return Math.round(y + height);
  };
  // The higher `rev` marks a newer state of the same card. Without inputs and actions, its field
  // and button disappear when `decide` sends it.
  const done = { ...tile, state: 'done', rev: 2, inputs: [], actions: [] };
  const decide = () => service.service.talk.updateMeta(card, { tile: done });
  const send = page.getByRole('button', { name: 'Abschicken' });
  return { ...person, field: page.getByLabel('Notiz'), send, grow, bottomOf, decide };
}

test('a card’s field stays in place while the person writes in it, but not if it only has the focus', async () => {
  const { page, box, service, write, field, send, grow, bottomOf } = await withCard();
  await field.focus();
  // Long enough to push the card out of sight, which is right here: the field has the focus, but
  // nothing has been typed, so the list follows to its end.
  const followed = write('ideen', 'followed '.repeat(1000));
  await page.getByText('followed').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  // Shortened again so that the card returns to sight before the person starts to write.
  service.service.talk.update(followed, { content: 'followed' });
  await page.getByText('followed', { exact: true }).waitFor();

  await page.keyboard.type('Hallo');
  const before = await bottomOf(field);
  // Each line makes the field higher. Its lower edge has to stay where it is, so the field grows
  // upwards.
  for (let line = 0; line < 8; line += 1) await page.keyboard.press('Enter');
  await expect(bottomOf(field)).resolves.toBe(before);
  await grow(3);
  write('ideen', 'long answer '.repeat(1000));
  await page.getByText('long answer').waitFor({ state: 'attached' });
  await expect(bottomOf(field)).resolves.toBe(before);
  // The next field must not move away either.
  await page.keyboard.press('Tab');
  await expect(bottomOf(field)).resolves.toBe(before);

  // At the list's end, the text in the field would be out of sight.
  await page.getByText('Formular').click();
  // The click on the title takes the focus from the field. The list still doesn't follow, and the
  // button for jumping to the end shows that newer text waits below.
  await page.locator('main .bw-jump').waitFor();
  await expect(bottomOf(field)).resolves.toBe(before);
  // A button doesn't move away from the pointer.
  await send.hover();
  const button = await bottomOf(send);
  // Now the pointer holds the place instead of the written text. Two more paragraphs above must
  // not move the button from under it.
  await grow(5);
  await expect(bottomOf(send)).resolves.toBe(button);

  // A sent message is in sight, whatever is written in the card.
  await page.locator('main .composer textarea').fill('Danke');
  await page.keyboard.press('Enter');
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  // The card doesn't hold the list any more once the person has scrolled on.
  await field.click();
  await page.keyboard.type('!');
  await box.hover();
  await page.mouse.wheel(0, -900);
  await expect
    .poll(() => field.evaluate((element) => element.getBoundingClientRect().top))
    .toBeGreaterThan(800);
  // The field is now below the visible part. From here on, the first visible row must keep its
  // place, even when the message above the card grows from five to nine paragraphs.
  const { id, offset } = await restingPlace(page);
  await grow(9);
  await expect(restingPlace(page)).resolves.toMatchObject({ id, offset });
});

test.each([
  ['Otto', 'a new message arrives'],
  ['Im Thread antworten', 'the message field grows'],
])('after “%s” has opened a panel, the newest message stays in place until %s', async (name, next) => {
  const { page, box, service, channelOf, agentOf, write } = await reader(30);
  // Removes what `reader` has set, so that the browser's own anchoring takes part as it does for a
  // person.
  await box.evaluate((element) => element.style.removeProperty('overflow-anchor'));
  const field = page.locator('main .composer textarea');
  // In the narrower channel, the draft has more lines, too.
  await field.fill('draft '.repeat(60));
  const author = service.state.author(agentOf('Otto').id);
  service.say({ channel: channelOf('ideen'), author, content: 'many words '.repeat(80) });
  const message = page.locator('main .msg', { hasText: 'many words' });
  await message.waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  const top = async () => Math.round((await message.boundingBox())!.y);
  const before = await top();
  await message.hover();
  await message.getByRole('button', { name, exact: true }).click();
  // The panel makes the channel narrower and the text wraps into more lines. The message keeps its
  // upper edge, so its additional lines end up below the visible part, and the list is no longer
  // at its end.
  await expect.poll(async () => (await restingPlace(page)).left).toBeGreaterThan(15);
  await expect(top()).resolves.toBe(before);
  // A clicked message keeps its place for two seconds. It must not move afterwards either.
  await page.waitForTimeout(2500);
  await expect(top()).resolves.toBe(before);
  // Either event must bring the list back to its end. The second text is half as long again as the
  // draft, 90 words instead of 60, so the message field grows and leaves less room for the list.
  if (next === 'a new message arrives') write('ideen', 'the next one');
  else await field.fill('draft '.repeat(90));
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  // After any other change of its width, the list goes to its end immediately.
  const panel = page.locator('.panel, .ap-col');
  await panel.getByRole('button', { name: 'Schließen' }).click();
  await panel.waitFor({ state: 'detached' });
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
});

test('the visible text of a long answer stays in place when its author’s name opens a panel', async () => {
  const { page, service, channelOf, agentOf } = await reader(3);
  const author = service.state.author(agentOf('Otto').id);
  // Paragraphs have 20 to 69 repeated words, for example 20 in number 0 and 69 in number 7, so a
  // new width changes their heights by different amounts.
  const paragraph = (_: unknown, n: number) => `Absatz ${n}. ${'Wort '.repeat(20 + ((n * 7) % 50))}`;
  const content = Array.from({ length: 40 }, paragraph).join('\n\n');
  service.say({ channel: channelOf('ideen'), author, content });
  await page.getByText('Absatz 39.').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  /** Returns the first paragraph that begins in sight. */
  const first = () =>
    page.locator('main [data-scroll-box]').evaluate((box) => {
      const { top } = box.getBoundingClientRect();
      // The answer is higher than the list, so its row alone can't show what is being read. The
      // paragraph at the upper edge can.
      const begun = [...box.querySelectorAll('p')].find((one) => one.getBoundingClientRect().top >= top);
      // Ten characters hold the whole number: `Absatz 39.` is exactly that long. The text after it
      // is the same word over and over.
      return begun?.textContent?.slice(0, 10);
    });
  const before = await first();
  await page.locator('main .msg').last().getByRole('button', { name: 'Otto', exact: true }).click();
  await expect.poll(async () => (await restingPlace(page)).left).toBeGreaterThan(15);
  await expect(first()).resolves.toBe(before);
});

test('a jump that opens a thread leads to its first message, even right after a click on another message', async () => {
  const { app, page, box, service, channelOf, write } = await reader(60);
  await box.evaluate((element) => element.style.removeProperty('overflow-anchor'));
  const channel = channelOf('ideen');
  // With the space, the prefix matches message 20 and no other number. It lies far enough above
  // the end that the jump has to scroll.
  const root = service.state.messages.get(channel.id)!.find(({ content }) => content.startsWith('20 '))!;
  const author = { type: 'user', id: 'someone', name: 'Someone' } as const;
  const reply = service.say({ channel, author, content: 'Pineapple', threadRootId: root.id });
  const notification = async () => {
    const place = { channelId: channel.id, messageId: reply.id, threadRootId: root.id };
    await page.evaluate((to) => window.bolmBridge?.notify({ title: 'Ida', body: 'Neu', ...to }), place);
    // The click on the last message comes directly before the jump, because a list that holds a
    // clicked message in place could work against the jump to the thread's first one.
    await page.locator('main .msg').last().hover();
    await page.locator('main .msg').last().getByRole('button', { name: 'Kopieren' }).click();
    await app.control.pressNotification();
  };
  const search = async () => {
    await page.keyboard.press('Control+K');
    await page.getByRole('combobox').pressSequentially('Pineapple');
    await page.getByRole('option', { name: 'Pineapple' }).first().waitFor();
    await page.keyboard.press('Enter');
  };
  for (const jump of [notification, search]) {
    // The function's name makes the text different in each round. Otherwise the second wait could
    // be satisfied by the message of the first round.
    write('ideen', `before the ${jump.name}`);
    await page.getByText(`before the ${jump.name}`).waitFor();
    await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
    await jump();
    await page.locator('.panel').getByText('Pineapple').waitFor();
    // The highlight goes out after the jump, so the position is read when the list no longer
    // moves. The root only has to be well in sight, not at an exact height.
    await page.locator('main .flash').waitFor({ state: 'detached' });
    const { y } = (await page.locator(`main [id="msg-${root.id}"]`).boundingBox())!;
    expect(y > 60 && y < 600, `${jump.name}: ${y}`).toBe(true);
    await page.keyboard.press('Escape');
    await page.locator('.panel').waitFor({ state: 'detached' });
    // Returns to the end, where the next round expects to start.
    await page.keyboard.press('Control+ArrowDown');
  }
});

test('a button stays under the pointer while two answers above it grow and messages arrive', async () => {
  const { page, box, service, channelOf, agentOf, write } = await reader(30);
  await box.evaluate((element) => element.style.removeProperty('overflow-anchor'));
  const channel = channelOf('ideen');
  const author = service.state.author(agentOf('Otto').id);
  // One growing answer lies above four long messages and one directly above the request, so the
  // list has to compensate for growth outside and inside the visible part at the same time.
  const outOfSight = service.say({ channel, author, content: 'More' });
  for (let n = 0; n < 4; n += 1) write('ideen', 'between '.repeat(40));
  const inSight = service.say({ channel, author, content: 'More' });
  service.ask({ agent: agentOf('Otto'), channel, summary: 'look', seconds: 60 });
  const allow = page.getByRole('button', { name: 'Erlauben' });
  await allow.hover();
  await restingPlace(page);
  const { y } = (await allow.boundingBox())!;
  for (let lines = 2; lines < 6; lines += 1) {
    for (const answer of [outOfSight, inSight])
      service.service.talk.update(answer, { content: 'More\n\n'.repeat(lines) });
    write('ideen', `new ${lines}`);
    await page.getByText(`new ${lines}`).waitFor({ state: 'attached' });
    await restingPlace(page);
    // One px is allowed for rounding. The comparison uses the position from before the loop, so
    // small shifts can't add up unnoticed over the four rounds.
    expect(Math.abs((await allow.boundingBox())!.y - y)).toBeLessThanOrEqual(1);
  }
});

test('unfolding updates by click or by key doesn’t move their heading', async () => {
  const { page, service, open, channelOf, agentOf } = await enter();
  const author = service.state.author(agentOf('Otto').id);
  // The shared identifier makes the twelve updates appear as one group under a single heading.
  const meta = { event_session_id: 'order' };
  for (let n = 0; n < 12; n++)
    service.say({ channel: channelOf('lager'), author, content: `Update ${n}`, meta });
  await open('lager');
  const fold = page.locator('.bw-fold-head');
  const top = async () => {
    await restingPlace(page);
    return Math.round((await fold.boundingBox())!.y);
  };
  const before = await top();
  // Both ways of opening are tried in turn. The click at the end of each round folds the group
  // again, so the second round starts from the same state.
  for (const open of [() => fold.click(), () => fold.press('Enter')]) {
    await open();
    await page.getByText('Update 0').waitFor();
    // The list never scrolls by itself right after a click, so wait until it could.
    await page.waitForTimeout(600);
    await expect(top()).resolves.toBe(before);
    await fold.click();
    await expect.poll(top).toBe(before);
  }
  // The list is at its end again.
  service.say({ channel: channelOf('lager'), author, content: 'Danke.\n\nFertig.' });
  await page.getByText('Fertig.').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
});

test('a list of messages still scrolls to new ones after a click or a selection in it', async () => {
  const { page, channelOf, agentOf, service, write } = await reader(60);
  await restingPlace(page);
  // A click may hold the list for a short time, but it must not keep it from following the
  // messages that come next.
  await page.locator('main .msg[id] > .msg-body').last().click();
  write('ideen', 'long answer '.repeat(200));
  await page.getByText('long answer').waitFor();
  service.ask({ agent: agentOf('Otto'), channel: channelOf('ideen'), summary: 'look', seconds: 60 });
  await page.getByRole('button', { name: 'Erlauben' }).waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);

  const author = service.state.author(agentOf('Otto').id);
  const answer = service.say({ channel: channelOf('ideen'), author, content: 'Growing' });
  // One click places the cursor and a double click selects the word. The updates leave 10 and then
  // 20 lines, and the different counts show that the page has rendered the current one.
  for (const clickCount of [1, 2]) {
    await page.getByText('Growing').click({ clickCount });
    const lines = clickCount * 10;
    service.service.talk.update(answer, { content: `Growing${'\n\nmore'.repeat(lines)}` });
    await expect.poll(() => page.getByText('more', { exact: true }).count()).toBe(lines);
    await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  }
});

test('the person can read on below the card in which they write', async () => {
  const { page, box, write, field } = await withCard();
  await field.click();
  await page.keyboard.type('Hallo');
  for (let n = 0; n < 3; n += 1) write('ideen', `answer ${n} ${'and more '.repeat(400)}`);
  await page.getByText('answer 2').waitFor({ state: 'attached' });
  await box.hover();
  await page.mouse.wheel(0, 900);
  // Below 0, the card has left the window at the top. The wheel step is small compared with the
  // three long answers, so the list isn't at its end either, and the next message must not pull it
  // there.
  await expect.poll(() => field.evaluate((it) => it.getBoundingClientRect().bottom)).toBeLessThan(0);
  const { id, offset } = await restingPlace(page);
  // The list never scrolls by itself right after the wheel, so wait until it could.
  await page.waitForTimeout(600);
  write('ideen', 'the last one');
  await page.getByText('the last one').waitFor({ state: 'attached' });
  await expect(restingPlace(page)).resolves.toMatchObject({ id, offset });
});

test('after a touch of the touchpad on a request’s button, and a click on it, the next request is in sight', async () => {
  const { page, service, channelOf, agentOf, write } = await reader(30);
  const ask = () =>
    service.ask({ agent: agentOf('Otto'), channel: channelOf('ideen'), summary: 'look', seconds: 60 });
  ask();
  const allow = page.getByRole('button', { name: 'Erlauben' });
  await allow.waitFor();
  await restingPlace(page);
  // The pointer must be on the button before the long answer arrives. That is what keeps the
  // request in sight while the text is added below.
  await allow.hover();
  write('ideen', 'long answer '.repeat(400));
  await page.getByText('long answer').waitFor({ state: 'attached' });
  // A few px, as a finger resting on the touchpad produces them. The list must not take this for
  // the wish to stay here, or it would not follow to the next request.
  await page.mouse.wheel(0, 4);
  await consentTo(allow);
  // The next request has a button with the same name. Unless the first one is gone, the later wait
  // could find the old button.
  await allow.waitFor({ state: 'detached' });
  ask();
  await allow.waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
});

test('after a card has been filled in and sent, the answer is in sight', async () => {
  const { page, write, field, send, decide } = await withCard();
  await field.click();
  for (let line = 0; line < 8; line += 1) await page.keyboard.press('Enter');
  write('ideen', 'meanwhile '.repeat(30));
  await page.getByText('meanwhile').waitFor({ state: 'attached' });
  await consentTo(send);
  // Plays the part of the service, which confirms the sent form with the finished card. The card
  // shrinks, and the list must no longer hold the place of the field that was in it.
  decide();
  write('ideen', 'long answer '.repeat(1000));
  await page.getByText('long answer').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
});

test('a short list has no gap at its end after a card in it has become smaller', async () => {
  const { page, box, service, channelOf, enterChannel, write, field, decide } = await withCard();
  const { messages } = service.state;
  const { id } = channelOf('ideen');
  // Keeps the message `Above` and the card, so that the list is short. The text written next
  // begins with 29 because `enterChannel` waits for that number after the reload.
  messages.set(id, messages.get(id)!.slice(-2));
  write('ideen', '29 below');
  await page.reload();
  await enterChannel();
  await field.click();
  await page.keyboard.type('Hallo');
  write('ideen', 'meanwhile');
  await page.getByText('meanwhile').waitFor({ state: 'attached' });
  // Somebody else decides.
  decide();
  await field.waitFor({ state: 'detached' });
  // Measures from the end of the content to the lower edge of the list. Space that was reserved to
  // hold the field in place would show up here as a value above 0 once the field is gone.
  const gap = (list: Element) =>
    list.getBoundingClientRect().bottom - list.firstElementChild!.getBoundingClientRect().bottom;
  await expect.poll(() => box.evaluate(gap)).toBe(0);
});

test('after the settings close, the newest message is still visible, even after a click on an older card', async () => {
  const { page, channelOf, agentOf, service, write } = await reader(30);
  service.ask({ agent: agentOf('Otto'), channel: channelOf('ideen'), summary: 'look', seconds: 60 });
  await consentTo(page.getByRole('button', { name: 'Ablehnen' }));
  // The focus stays inside the answered card. The long answer then moves this card out of sight,
  // and closing the settings must not scroll back to it.
  await page.locator('.os-approval :focus').waitFor();
  write('ideen', 'long answer '.repeat(1000));
  await page.getByText('long answer').waitFor();
  await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  const settings = page.getByRole('region', { name: 'Einstellungen' });
  await page.keyboard.press('Control+,');
  await settings.waitFor();
  await page.keyboard.press('Escape');
  await settings.waitFor({ state: 'detached' });
  // Checked once and without polling, because the list must be at its end as soon as it rests, not
  // after a later correction.
  expect((await restingPlace(page)).left).toBe(0);
});

test('the list is at its very end once a sent message is marked as delivered', async () => {
  const { page, open, send } = await enter({ pace: 100 });
  for (const channel of ['lager', 'kundenpost', 'technik']) {
    await open(channel);
    await send('Bin gleich da.');
    // The mark is added when the message is already in the list. If the row becomes higher through
    // it, the list has to follow once more.
    await page.locator('main .msg[id]').last().getByText('Zugestellt').waitFor();
    await expect.poll(async () => (await restingPlace(page)).left).toBe(0);
  }
});

test('a channel opens at its newest message, however much of it is loaded', async () => {
  const { page, box, open, enterChannel } = await reader(200);
  await box.hover();
  for (let pages = 0; pages < 2; pages += 1) {
    const rows = await rowCount(page);
    await expect
      .poll(async () => {
        // The rows are counted after each turn of the wheel, and the round ends when an older page
        // has been added. Two rounds leave far more rows than a freshly opened channel has.
        await page.mouse.wheel(0, -3000);
        return rowCount(page);
      })
      .toBeGreaterThan(rows);
  }
  for (let round = 0; round < 5; round += 1) {
    await open('lager');
    await enterChannel();
    expect((await restingPlace(page)).left).toBe(0);
    // The older pages must have been dropped on leaving the channel. Repeated visits show that
    // neither the number of rows nor the place depends on what was loaded before.
    await expect.poll(() => rowCount(page)).toBeLessThan(100);
  }
});

test('old messages are unloaded as new ones arrive, and load again without a jump', async () => {
  const { page, write } = await reader(40);
  for (let n = 0; n < 300; n += 1) write('ideen', `later ${n} ${'word '.repeat((n * 7) % 50)}`);
  await page.getByText(/^later 299 /).waitFor();
  // The channel has 340 messages by now, so at least 96 of them must not be in the document.
  // Otherwise the list would grow without limit in a busy channel.
  await expect.poll(() => rowCount(page)).toBeLessThan(245);
  expect((await restingPlace(page)).left).toBe(0);

  const rows = await rowCount(page);
  while ((await rowCount(page)) <= rows) {
    // `scrollTo` runs first and hands its row to `shiftOf`, so each step upwards is checked by
    // itself. The loop ends once unloaded messages have come back and the count exceeds the one
    // before.
    await expect(shiftOf(page, await scrollTo(page, -1500))).resolves.toBeLessThanOrEqual(1);
  }
});

test('a long thread loads its older replies when the person scrolls up', async () => {
  const { page, service, channelOf, write, open } = await enter();
  const root = write('ideen', 'Wurzel');
  const author = { type: 'user', id: 'someone', name: 'Someone' } as const;
  for (let n = 0; n < 230; n += 1)
    service.say({ channel: channelOf('ideen'), author, content: `Antwort ${n}.`, threadRootId: root.id });
  await open('ideen');
  await page.getByRole('button', { name: '230 Antworten' }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  await thread.getByText('Antwort 229.').waitFor();
  await thread.locator('[data-scroll-box]').hover();
  await expect
    .poll(async () => {
      // Turns the wheel again with each attempt until the oldest reply is there. `exact` matters,
      // because the loose search would be satisfied by texts that merely contain this one.
      await page.mouse.wheel(0, -2500);
      return thread.getByText('Antwort 0.', { exact: true }).count();
    })
    .toBe(1);
  const texts = (rows: Element[]) => rows.map((row) => row.textContent);
  // Comparing the complete list finds replies that are absent, doubled or out of order where two
  // loaded pages meet. The thread's first message comes before the replies.
  await expect
    .poll(() => thread.locator('.msg[id] > .msg-body').evaluateAll(texts))
    .toEqual(['Wurzel', ...Array.from({ length: 230 }, (_, n) => `Antwort ${n}.`)]);
});

test('a message that fails after a jump to older ones stays visible with its retry button', async () => {
  const { app, page, service, channelOf, write, send, open } = await enter();
  for (let n = 0; n < 1500; n += 1) write('ideen', `line ${n}${'\n\nand more'.repeat((n * 7) % 30)}`);
  const { id: channelId } = channelOf('ideen');
  await open('ideen');
  await page.getByText('line 1499', { exact: true }).waitFor();
  // The second jump starts at the target of the first.
  for (const line of ['line 700', 'line 100']) {
    const old = service.state.messages.get(channelId)!.find(({ content }) => content.startsWith(line))!;
    await page.evaluate(
      (place) => window.bolmBridge?.notify({ title: 'Ada', body: 'Hello', key: 'x', ...place }),
      { channelId, messageId: old.id },
    );
    await app.control.pressNotification();
    // By the time the highlight ends, the list has stopped scrolling.
    const lit = page.locator('main .flash');
    await lit.waitFor();
    await lit.waitFor({ state: 'detached' });
    // An element that isn't visible has no box. The default of 0 then fails the check below with
    // its own message instead of an error about `null`.
    const { y = 0 } = (await page.getByText(line, { exact: true }).boundingBox()) ?? {};
    expect(y > 60 && y < 600, `${line} at ${y}`).toBe(true);
  }
  service.switches.set({ dead: true });
  await send('from the past');
  const failed = page.getByRole('button', { name: 'Erneut versuchen' });
  // Compares the lower edge with the window's height, so the whole button must be above the
  // window's lower edge.
  const inSight = () => failed.evaluate((button) => button.getBoundingClientRect().bottom < innerHeight);
  await failed.waitFor();
  await expect.poll(inSight).toBe(true);
  service.switches.reset();
  // After the connection is back, the newest messages are loaded around the failed one. Its button
  // must not be pushed out of sight by them.
  await page.getByText('line 1499', { exact: true }).waitFor();
  await expect.poll(inSight).toBe(true);
});

test('a picture of unknown size doesn’t change its message’s height when it loads', async () => {
  const { page, service, channelOf, open } = await enter();
  await open('ideen');
  const { id: channelId } = channelOf('ideen');
  const file = { channelId, ownerId: 'u_mira', name: 'lampe.png', mime: 'image/png', bytes: lampPicture() };
  // Removes the size from the stored picture's data, so the page can't derive the height from the
  // message and has to reserve it in another way.
  const { width: _, height: __, ...picture } = storeFile(service.state, file);
  service.switches.set({ rules: [{ path: '*/content', held: 'request' }] });
  service.say({
    channel: channelOf('ideen'),
    author: service.state.author('u_mira'),
    content: 'Die neue Lampe',
    attachments: [picture],
  });
  const row = page.locator('main .msg', { hasText: 'Die neue Lampe' });
  const look = () =>
    row.evaluate((it) => ({ height: it.clientHeight, drawn: it.querySelector('img[data-known]') !== null }));
  const before = await look();
  // Proves that the first height was taken while the picture was held back. Without this, two
  // measurements of a loaded picture would agree and show nothing.
  expect(before.drawn).toBe(false);
  // Ends the rule that holds the picture's content, so it can load now.
  service.switches.reset();
  await row.locator('img[data-known]').waitFor();
  const after = await look();
  expect(after).toEqual({ height: before.height, drawn: true });
});
