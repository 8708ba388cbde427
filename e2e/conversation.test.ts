/*
 * Plays through conversations in the running application and checks what is on screen and where
 * the keyboard focus lands. Every test begins with enter(), which signs a person in and gives
 * access to the service behind the window. Messages, approvals and edits are then either put into
 * that service directly or made by hand in the page. Changes reach the page with a delay, so most
 * checks poll. Where a check doesn't poll, the state must already be right at that moment.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter, place, restingPlace, signedIn } from './conversation';
import { consentTo } from './person';

test('when a page of messages contains almost only thread replies, an older page is loaded as well', async () => {
  const { page, service, channelOf, write, open } = await enter();
  const channel = channelOf('shop');
  const author = { type: 'user', id: 'someone', name: 'Someone' } as const;
  // Replies carry a thread_root_id and don't get a row of their own in the main list, so only the
  // other messages count as rows.
  const earlier = (service.state.messages.get(channel.id) ?? []).filter((one) => !one.thread_root_id).length;
  const threadRootId = write('shop', 'Wurzel').id;
  // With their root, these replies are the newest 50 messages of the channel, and only the root
  // gets a row. They are written before the channel is opened, so the page has to load them as
  // history.
  for (let n = 0; n < 49; n += 1) service.say({ channel, author, content: `Antwort ${n}`, threadRootId });
  // If the channel had no earlier messages, the root alone would satisfy the last check, and
  // nothing would show that an older page was loaded.
  expect(earlier).toBeGreaterThan(0);
  await open('shop');
  await expect.poll(() => page.locator('main .msg[id]').count()).toBe(earlier + 1);
});

test('an approval expires by itself, and another one can be allowed by key', async () => {
  const { page, service, channelOf, agentOf, open } = await enter();
  await open('werkstatt');
  const ask = { agent: agentOf('Otto'), channel: channelOf('werkstatt') };
  // Ten seconds is short enough to wait for the real expiry, and still leaves time to read the
  // running countdown first.
  const first = service.ask({ ...ask, summary: 'rm -r old', tool: 'os_run_command', seconds: 10 });
  const card = page.locator(`[id="msg-${first.message.id}"]`);
  // The pattern also fixes the order: who asks for what, the countdown, then the command.
  // `[\s\S]*` may cross line breaks, while `.*` keeps the first part on one line.
  await expect
    .poll(() => card.innerText())
    .toMatch(/Otto möchte .*Shell-Befehl[\s\S]*abgelehnt in 0:\d\d[\s\S]*rm -r old/);
  await expect.poll(() => card.innerText()).toContain('Abgelaufen. Nicht ausgeführt');
  // The expired card stays in the conversation, but can no longer be allowed.
  await expect.poll(() => card.getByRole('button', { name: 'Erlauben' }).count()).toBe(0);

  const second = service.ask({ ...ask, summary: 'look', seconds: 60 });
  const other = page.locator(`[id="msg-${second.message.id}"]`);
  // Every open approval has a button of this name, so the accessible description has to say which
  // request it decides.
  await consentTo(
    other.getByRole('button', { name: 'Erlauben', description: /Otto möchte .* look/ }),
    'Enter',
  );
  await expect(second.outcome).resolves.toBe('approved');
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toContain('Erlaubt am');
});

test('agents hand over work, can be stopped, and answer in a thread', async () => {
  const { page, service, open, send } = await enter();
  // Comes before the message is sent, because the agents react to that message.
  service.service.agents.tireless.add('a_mats');
  await open('werkstatt');
  await send('@otto und @mats, rechnet bitte nach');
  await page.locator('main').getByText('übernimmst du den Rest?').waitFor();
  await consentTo(page.getByRole('button', { name: 'Mats anhalten' }));
  await expect.poll(() => page.getByRole('button', { name: 'Mats anhalten' }).count()).toBe(0);

  await page.getByRole('button', { name: /3 Antworten/ }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  // The thread shows its root as well, so three replies make four rows.
  await expect.poll(() => thread.locator('.msg[id]').count()).toBe(4);
  await send('Danke!', '.thread');
  await expect.poll(() => thread.getByText('Danke!').isVisible()).toBe(true);
  // Sending the reply must also update the count at the root in the main list, so the label for
  // three replies disappears.
  await expect.poll(() => page.getByRole('button', { name: /3 Antworten/ }).count()).toBe(0);
});

test('after a decision in a thread, its outcome is in sight and typing goes to that thread', async () => {
  const { page, service, channelOf, agentOf, write, open } = await enter();
  const channel = channelOf('ideen');
  const author = { type: 'user', id: 'someone', name: 'Someone' } as const;
  const threadRootId = write('ideen', 'Wurzel').id;
  // A command of 99 lines makes the card far taller than the window once it is unfolded, so the
  // decision is made a long way below the top of the card.
  service.ask({ agent: agentOf('Otto'), channel, threadRootId, summary: 'ls\n'.repeat(99), seconds: 60 });
  for (let n = 0; n < 30; n += 1) service.say({ channel, author, content: `Antwort ${n}`, threadRootId });
  await open('ideen');
  // The approval is itself a reply, so it adds one to the 30 written after it.
  await page.getByRole('button', { name: '31 Antworten' }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  // The order matters: the card is unfolded first, so that it shrinks from its full height when it
  // is allowed.
  for (const name of ['Alles anzeigen', 'Erlauben']) await consentTo(thread.getByRole('button', { name }));
  await expect.poll(() => thread.locator(':focus').textContent()).toMatch(/^Erlaubt am Mac/);
  const [outcome, list] = [thread.locator(':focus'), thread.locator('[data-scroll-box]')];
  const [shown, edge] = [await outcome.boundingBox(), await list.boundingBox()];
  // An outcome above the upper edge of the list would be scrolled out of sight, although it has
  // the focus.
  expect(shown!.y).toBeGreaterThan(edge!.y);
  // Nothing is clicked before typing. The focus is still on the outcome, and the keys have to
  // reach the field of the thread.
  await page.keyboard.type('Danke');
  await expect.poll(() => thread.locator('textarea').inputValue()).toBe('Danke');
});

test('messages can be reached, deleted, unfolded and sent again by keyboard alone', async () => {
  const { page, open, send, write, service, agentOf, channelOf } = await enter();
  await open('allgemein');
  await page.locator('main textarea').press('Shift+Tab');
  // Buttons inside a message have no id, so an empty result below means that the focus has moved
  // from the message to one of its buttons.
  const focused = () => page.evaluate(() => document.activeElement?.id ?? '');
  // The ids are in document order, so the last one is the newest message. The list stays valid
  // after the deletion below, because a deleted message keeps its row.
  const ids = await page.locator('main .msg[id]').evaluateAll((rows) => rows.map((row) => row.id));
  await expect.poll(() => focused()).toBe(ids.at(-1));
  // Moving the focus out of the list and back must not scroll it.
  await page.keyboard.press('Shift+Tab');
  // `left` is the distance to the end of the list, so 0 means that it is still scrolled all the
  // way down.
  expect((await place(page)).left).toBe(0);
  await page.keyboard.press('Tab');
  // From its first button, the focus returns to the message, not to a button of the one before it.
  await page.keyboard.press('Tab');
  await expect.poll(() => focused()).toBe('');
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => focused()).toBe(ids.at(-1));
  const own = page.locator('main .msg[data-look="mine"]').last();
  const ownId = await own.getAttribute('id');
  // Limited to ten steps, so that a focus that is stuck fails the next check instead of looping
  // forever.
  for (let n = 0; n < 10 && (await focused()) !== ownId; n += 1) await page.keyboard.press('ArrowUp');
  await expect.poll(() => focused()).toBe(ownId);
  await own.getByRole('button', { name: 'Mehr' }).press('Enter');
  await page.getByRole('menuitem', { name: 'Löschen' }).press('Enter');
  await page
    .getByRole('alertdialog')
    .or(page.getByRole('dialog'))
    .getByRole('button', { name: 'Löschen' })
    .press('Enter');
  await expect.poll(() => page.locator(`[id="${ownId}"]`).innerText()).toContain('Nachricht gelöscht');
  // The focus returns to an older message only while that one is visible, not after a jump to the end.
  await page.locator('main textarea').press('Shift+Tab');
  // Going from the newest to the oldest of these rows takes one press less than there are ids, so
  // the focus ends far above the message field.
  for (let n = 0; n < ids.length; n += 1) await page.keyboard.press('ArrowUp');
  const read = await focused();
  // In the Tab order, the button that jumps to the newest messages is between the message field and the list.
  await page.locator('main textarea').press('Shift+Tab');
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => focused()).toBe(read);
  await page.keyboard.press('Control+End');
  await expect.poll(async () => (await place(page)).left).toBe(0);
  await page.locator('main textarea').press('Shift+Tab');
  await expect.poll(() => focused()).toBe(ids.at(-1));
  // After scrolling, the focus continues at the last message in sight.
  const box = page.locator('main [data-scroll-box]');
  for (const key of ['ArrowUp', 'Tab']) {
    // The newest message has the focus the first time, and the list itself the second time.
    if (key === 'Tab') await box.focus();
    // Each press has to take effect before the next one: the list must be more than 500 pixels
    // from its end, then more than 1000.
    for (const left of [500, 1000]) {
      await page.keyboard.press('PageUp');
      await expect.poll(async () => (await place(page)).left).toBeGreaterThan(left);
    }
    // The row in sight is worked out from positions on screen. If the list were still moving, the
    // key press could meet a different last row than the one measured.
    await restingPlace(page);
    // A row counts as soon as its top is above the lower edge, even if it is cut off. With the
    // edge at 700 and tops at 620, 690 and 760, the second row is chosen.
    const inSight = await box.evaluate((element) => {
      const { bottom } = element.getBoundingClientRect();
      const rows = [...element.querySelectorAll('.msg[id]')];
      return rows.findLast((row) => row.getBoundingClientRect().top < bottom)?.id;
    });
    await page.keyboard.press(key);
    await expect.poll(focused).toBe(inSight);
    await page.keyboard.press('Control+End');
    await expect.poll(async () => (await place(page)).left).toBe(0);
    await page.keyboard.press('Tab');
    await expect.poll(focused).toBe(ids.at(-1));
  }

  // Messages between agents are folded, and can be unfolded by keyboard as well.
  const { id, name } = agentOf('Mats');
  // The numbers end at 8, so "Karton 1" in the check below can't match a "Karton 10".
  for (let n = 1; n < 9; n += 1)
    service.say({
      channel: channelOf('lager'),
      author: { type: 'agent', id, name },
      content: `Karton ${n}`,
      meta: { hop: 1 },
    });
  await open('lager');
  await page.locator('main textarea').press('Shift+Tab');
  for (const key of ['ArrowUp', 'ArrowUp', 'Enter', 'ArrowDown']) await page.keyboard.press(key);
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toContain('Karton 1');

  // A failed message can be sent again by keyboard as well.
  service.switches.set({
    rules: [{ path: '/bolm/channels/*/messages', method: 'POST', fail: { status: 403 } }],
  });
  // The rule set above answers this message with status 403, so it stays in the list as not sent.
  await send('Bitte nachzählen');
  await page.getByText('Nicht gesendet').waitFor();
  // Has to be lifted before the retry, which would otherwise be refused as well.
  service.switches.set({ reset: true });
  await page.locator('main textarea').press('Shift+Tab');
  for (const key of ['Tab', 'Enter']) await page.keyboard.press(key);
  await page.locator('main .msg[id]', { hasText: 'Bitte nachzählen' }).waitFor();

  // In a thread, the first message has a list of its own. Once that is out of sight, no key leads back to it.
  const channel = channelOf('ideen');
  const author = { type: 'agent', id, name } as const;
  const threadRootId = write('ideen', 'Wurzel').id;
  // The first nine replies are about 540 characters longer than the others. That makes the upper
  // part of the list tall enough to scroll by 400 pixels without reaching the end.
  for (let n = 0; n < 30; n += 1)
    service.say({
      channel,
      author,
      content: `Antwort ${n}${' und mehr'.repeat(n < 9 ? 60 : 0)}`,
      threadRootId,
    });
  await open('ideen');
  await page.getByRole('button', { name: '30 Antworten' }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  const replies = thread.locator('[data-scroll-box]');
  const top = () => replies.evaluate((list) => list.scrollTop);
  // From its end, Tab leads to the first message, even if the pointer rests over the list.
  await replies.hover();
  // A thread opens at its newest reply, so the list must be well away from its top before Tab can
  // prove anything.
  await expect.poll(top).toBeGreaterThan(400);
  await thread.getByRole('button', { name: 'Schließen' }).press('Tab');
  await expect.poll(top).toBe(0);
  // The list never scrolls by itself right after a key press, so wait until it could.
  await page.waitForTimeout(600);
  // Checked once and not polled, because the position has to have stayed at 0 during the wait.
  await expect(top()).resolves.toBe(0);
  // Both rounds focus the first message and scroll it out of sight. Tab then moves on to a reply,
  // while ArrowDown leaves the focus where it is. Neither may pull the list back above 400.
  for (const [key, next] of [
    ['Tab', 'Antwort'],
    ['ArrowDown', 'Wurzel'],
  ] as const) {
    await replies.hover();
    await page.mouse.wheel(0, -9999);
    await expect.poll(top).toBe(0);
    await thread.getByRole('button', { name: 'Schließen' }).press('Tab');
    await expect.poll(() => thread.locator(':focus').textContent()).toContain('Wurzel');
    await page.mouse.wheel(0, 400);
    await expect.poll(top).toBe(400);
    await page.keyboard.press(key);
    await expect.poll(() => thread.locator(':focus').textContent()).toContain(next);
    await expect(top()).resolves.toBeGreaterThanOrEqual(400);
  }

  // After a search, the focus continues at the message that was found.
  await page.keyboard.press('Control+K');
  await page.getByRole('combobox').pressSequentially('Antwort 17');
  await page.getByRole('option', { name: 'Antwort 17' }).first().press('Enter');
  // Both are needed before the next key: the found message is highlighted, and the focus is in the
  // field from which Shift+Tab starts.
  for (const ready of ['.flash', 'textarea:focus']) await thread.locator(ready).waitFor();
  await page.keyboard.press('Shift+Tab');
  await expect.poll(() => thread.locator(':focus').textContent()).toContain('Antwort 17');
});

test('two people see the same conversation, near its end and 300 messages back', async () => {
  const mira = await enter();
  const { service, channelOf, write } = mira;
  // "Sternschnuppe" is the oldest of the 300, followed by "Zeile 1" to "Zeile 299".
  for (let n = 0; n < 300; n += 1) write('ideen', n === 0 ? 'Sternschnuppe' : `Zeile ${n}`);
  // Passing on the service is what puts both windows into the same conversation.
  const hannah = await signedIn('hannah@example.com', { service });
  await mira.open('ideen');
  await hannah.open('ideen');
  const shown = (page: Page) =>
    page.locator('main .msg[id] > .msg-body').evaluateAll((rows) => rows.map((row) => row.textContent ?? ''));

  await mira.send('Von Mira');
  await expect.poll(async () => (await shown(hannah.page)).at(-1)).toBe('Von Mira');
  // Sent only after Mira's message has arrived here, which settles the order expected below.
  await hannah.send('Von Hannah');
  await expect.poll(async () => (await shown(mira.page)).slice(-2)).toEqual(['Von Mira', 'Von Hannah']);
  expect((await shown(hannah.page)).slice(-2)).toEqual(['Von Mira', 'Von Hannah']);

  const sent = (service.state.messages.get(channelOf('ideen').id) ?? []).find(
    (message) => message.content === 'Von Hannah',
  )!;
  service.service.talk.update(sent, { content: 'Neu', edited_at: service.state.now() });
  for (const { page } of [mira, hannah])
    await expect.poll(async () => (await shown(page)).at(-1)).toBe('Neu (bearbeitet)');

  // Once the thread is open, the same message id exists in the main list and in the thread, and a
  // locator that matches two elements can't be clicked. Hence `first()` here, and `main` in the
  // selectors further down.
  const row = mira.page.locator(`[id="msg-${sent.id}"]`).first();
  await row.hover();
  await row.getByRole('button', { name: 'Im Thread antworten' }).click();
  await mira.send('Gern', '.thread');
  await hannah.page.getByRole('button', { name: '1 Antwort' }).click();
  await expect.poll(() => hannah.page.locator('.thread').getByText('Gern', { exact: true }).count()).toBe(1);

  const own = hannah.page.locator(`main [id="msg-${sent.id}"]`);
  await own.hover();
  await own.getByRole('button', { name: 'Mehr' }).click();
  await hannah.page.getByRole('menuitem', { name: 'Löschen' }).click();
  await hannah.page.getByRole('alertdialog').getByRole('button', { name: 'Löschen' }).click();
  // A deleted message that has replies keeps its place, so that its thread can still be reached.
  await expect
    .poll(() => mira.page.locator(`main [id="msg-${sent.id}"]`).innerText())
    .toMatch(/Nachricht gelöscht\s*1 Antwort/);

  // A jump to an old message loads only the messages around it. Scrolling down from there must skip none.
  const old = [...service.state.messages.get(channelOf('ideen').id)!].find(
    (one) => one.content === 'Sternschnuppe',
  )!;
  await hannah.open('lager');
  await hannah.page.evaluate(
    ([channelId, messageId]) =>
      window.bolmBridge?.notify({
        title: 'Someone',
        body: '',
        key: `${channelId}:main`,
        channelId,
        messageId,
      }),
    [old.channel_id, old.id] as const,
  );
  await hannah.app.control.pressNotification('Someone');
  await expect.poll(() => hannah.page.locator('main').getByText('Sternschnuppe').isVisible()).toBe(true);
  // Written while the other window is at the old messages. It must not appear directly below them,
  // but only after everything in between.
  await mira.send('Zum Schluss');
  const box = hannah.page.locator('main [data-scroll-box]');
  await box.hover();
  // Collects the texts while scrolling, because rows far above the end are unloaded.
  const read = new Set<string>();
  // Each attempt notes the texts on screen before it scrolls on, so the rows at the starting point
  // are included too.
  await expect
    .poll(async () => {
      const texts = await shown(hannah.page);
      for (const text of texts) read.add(text);
      await hannah.page.mouse.wheel(0, 3000);
      return texts.at(-1);
    })
    .toBe('Zum Schluss');
  const lines = [...read].filter((text) => text.startsWith('Zeile'));
  // A Set keeps the order in which texts were added. The comparison therefore finds a missing line
  // as well as one that was shown in the wrong order.
  expect(lines).toEqual(Array.from({ length: 299 }, (_, n) => `Zeile ${n + 1}`));
});
