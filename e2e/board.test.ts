/*
 * Tests the board and the chat beside it, with a new `enter()` for every test. The tests act on
 * the page as a person would, and also change cards or post messages directly in the service, then
 * wait for the open page to follow. Within a test, later steps rely on the cards, focus and scroll
 * position that earlier ones left. Where the page alone can't prove a result, they read the
 * service's request log or measure elements.
 */
import { expect, test } from 'vitest';
import { enter } from './conversation';
import { consentTo, untilSteady } from './person';

test('a card can be finished, restored, merged and answered by key, and moves when its agent changes it', async () => {
  const { page, app, service } = await enter();
  const { board } = service.service;
  const openBoard = () => page.locator('.side-top').getByRole('button', { name: 'Board' }).click();
  const column = (name: string) => page.getByRole('region', { name, exact: true });
  const tile = (title: string) => page.getByRole('button', { name: `Karte öffnen: ${title}` });
  const holm = 'Ersatzschirm für Frau Holm';
  await openBoard();

  // The button's name doesn't say which card it belongs to, and Playwright refuses to click if
  // several match. Hovering over the tile first settles which one is meant.
  const finish = async () => {
    await tile(holm).hover();
    await page.getByRole('button', { name: 'Als erledigt markieren' }).click();
  };
  await finish();
  // Undo is offered for only a few seconds.
  await page.getByRole('button', { name: 'Rückgängig' }).click();
  await column('Wartet auf dich').getByText(holm).waitFor();
  // After the reload, the column comes from the service again, so this shows that the undo was
  // stored and not just displayed.
  await page.reload();
  await column('Wartet auf dich').getByText(holm).waitFor();
  await finish();
  await column('Erledigt').getByText(holm).waitFor();

  // This change comes from the service and not from the page, so the open board has to move the
  // card without a reload.
  board.change(board.rows.get('card_vorlage')!, { stored_state: 'done' });
  await column('Erledigt').getByText('Dänische Antwortvorlage').waitFor();

  await tile('Neue Bohrschablone aus Buche').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Zusammenlegen' }).click();
  const likely = page.getByRole('group', { name: 'Passt wahrscheinlich' }).getByRole('option');
  await expect.poll(() => likely.innerText()).toContain('Gleicher Thread · Gleicher Agent');
  // Both Enter presses go to whatever has the focus. They fail unless the list, and then the
  // dialog, puts the focus on the right element by itself. The poll above makes sure that the
  // suggestions are there first.
  await page.locator(':focus').press('Enter');
  await page.getByRole('dialog').locator(':focus').press('Enter');
  await page.getByText('Zusammengelegt mit „Schiefe Schirme nachbohren“').waitFor();
  await expect.poll(() => tile('Neue Bohrschablone aus Buche').count()).toBe(0);

  await tile('Teppich für den Messestand').click();
  await untilSteady(page.getByRole('button', { name: '2 Moosgrün' }));
  // Only the first answer fails, so key 1 brings up the error and key 2 gets through. The options
  // have to be steady again before the second key.
  service.switches.set({
    rules: [{ path: '/bolm/questions/*', method: 'POST', times: 1, fail: { status: 500 } }],
  });
  await page.keyboard.press('1');
  const error = page.getByText('Die Antwort ging nicht raus');
  // The toast stays while the pointer is over it.
  await error.hover();
  await untilSteady(page.getByRole('button', { name: '2 Moosgrün' }));
  await page.keyboard.press('2');
  await page.getByText('Antwort gesendet').waitFor();
  // Checked once, without polling: when the success message appears, the error must already be
  // gone, although the pointer was keeping it open.
  await expect(error.count()).resolves.toBe(0);
  await column('Läuft').getByText('Teppich für den Messestand').waitFor();
  await page.keyboard.press('Escape');

  // After a typed answer, the emptied list has the focus. Its outline would be a line across the text.
  await tile('Startseite der Strandlaterne: erster Satz').click();
  await page.locator('.bd-need input').fill('Macht Licht, kein Theater.');
  await page.keyboard.press('Enter');
  await page.locator('.bd-need').waitFor({ state: 'detached' });
  const outline = page
    .locator(':focus')
    .evaluate((list) => [list.tagName, getComputedStyle(list).outlineStyle]);
  await expect(outline).resolves.toEqual(['DIV', 'none']);
  await page.keyboard.press('Escape');

  // There are hundreds of cards, but only those near the visible area are rendered.
  const model = board.rows.get('card_husum')!;
  // The full stop keeps the names apart. Names match by substring, so "Karte 1" would also find
  // "Karte 10" and "Karte 100", but "Karte 1." finds one card.
  for (let n = 1; n <= 500; n++)
    board.rows.set(`card_${n}`, { ...model, id: `card_${n}`, title: `Karte ${n}.` });
  // The rows were put straight into the map. This empty change is what makes the open board pick
  // them up.
  board.change(model, {});
  await tile('Karte 1.').waitFor();
  const body = column('Läuft').locator('.bw-scroll');
  await expect.poll(() => body.locator('.bd-tile').count()).toBeLessThan(100);
  await expect
    .poll(async () => {
      // Scrolls again on every poll, because rows rendered on the way can change the height, and a
      // single jump could stop short of the real end.
      await body.evaluate((box) => box.scrollTo(0, box.scrollHeight));
      return body.locator('.bd-tile').last().innerText();
    })
    .toContain('Schiefe Schirme');
  // Just one row in all the columns can be reached with Tab. If every row could, a keyboard user
  // would have to step through hundreds of cards.
  await expect.poll(() => page.locator('.bd-columns [data-row]:not([tabindex="-1"])').count()).toBe(1);
  expect(app.output()).not.toMatch(/Uncaught/);
});

test('visible cards that move to the start of their section don’t move the others', async () => {
  const { page, app, service } = await enter();
  const { board } = service.service;
  const model = board.rows.get('card_husum')!;
  for (let n = 1; n <= 30; n++)
    board.rows.set(`card_${n}`, { ...model, id: `card_${n}`, title: `Karte ${n}.` });
  await page.locator('.side-top').getByRole('button', { name: 'Board' }).click();
  const card = (n: number) => page.locator('.bd-tile').filter({ hasText: `Karte ${n}.` });
  const top = async (n: number) => Math.round((await card(n).boundingBox())!.y);
  const titles = () => page.getByRole('region', { name: 'Läuft' }).locator('.bd-tile-title').allInnerTexts();
  // In a wide window, each column scrolls. In a narrow one, the page does.
  for (const [width, moved, held] of [
    [1280, [7], 8],
    [820, [6], 9],
    [1280, [8, 9], 10],
  ] as const) {
    // In each round, the cards in `moved` jump to the start while `held` must stay at the same
    // height on the screen. The rounds share one board, so later ones start from the order that
    // earlier ones left.
    await app.control.moveWindow({ x: 0, y: 0, width, height: 800 });
    // The wheel scrolls whatever is under the pointer, so it has to be over a card first.
    await card(1).hover();
    await page.mouse.wheel(0, 900);
    // If the scrolling were still under way, its movement would be mistaken for a shift caused by
    // the change.
    await untilSteady(card(held));
    const before = await top(held);
    for (const n of moved) board.change(board.rows.get(`card_${n}`)!, {});
    // Both sides are sorted because the order among the moved cards doesn't matter: 8 and 9 may
    // arrive as 9, 8.
    const expected = moved.map((n) => `Karte ${n}.`).sort();
    await expect.poll(async () => (await titles()).slice(0, moved.length).sort()).toEqual(expected);
    // The first value proves that the held card was within the 800 pixels of the window. Otherwise
    // an unchanged position would say nothing about what the person sees.
    expect([before > 0 && before < 800, await top(held)]).toEqual([true, before]);
  }
});

test('a message opens its card, and the chat in the card’s history can be continued', async () => {
  const { page, open, service, channelOf, agentOf } = await enter();
  await open('shop');
  await page.getByText('Eine Bestellung kam zurück').hover();
  await page.getByRole('button', { name: 'Im Board', exact: true }).click();
  await page.getByRole('heading', { name: 'Rücksendung 2214: eingedrückter Schirm' }).waitFor();

  await page.locator('.side-top').getByRole('button', { name: 'Board' }).click();
  await page.getByRole('button', { name: 'Karte öffnen: Dänische Antwortvorlage' }).click();
  await page.getByRole('button', { name: 'Als Seite öffnen' }).click();
  await page.locator('.bd-chain-open').click();
  const station = page.getByRole('region', { name: 'Chat zwischen dir und Nora' });
  await station.locator('textarea').fill('Ist Hannah schon fertig?');
  await page.keyboard.press('Enter');
  await station.getByText('Seitdem in dieser DM').waitFor();
  await station.getByText('Ist Hannah schon fertig?').waitFor();
  // The drop is built inside the page, because `DataTransfer` and `File` are browser objects that
  // can't be passed in from the test.
  await station.evaluate((panel) => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File(['Brett'], 'plan.txt'));
    panel.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }));
  });
  await station.getByText('plan.txt').waitFor();

  // The panel scrolls to new messages, unless the person has scrolled up to an older one.
  const author = { type: 'agent' as const, id: agentOf('Nora').id };
  const say = async (content: string) => {
    // Waits for `attached` only, since a new message may lie outside the visible area. The exact
    // match keeps "Paket 1" from finding "Paket 10".
    service.say({ channel: channelOf('Nora'), author, content });
    await station.getByText(content, { exact: true }).waitFor({ state: 'attached' });
  };
  // Pixels between the visible part and the end of the chat: with a height of 1000, scrolled by
  // 500 in a box of 400, 100 are left. At the very end it is 0.
  const left = () =>
    station
      .locator('.bw-panel-body')
      .evaluate((box) => Math.round(box.scrollHeight - box.scrollTop - box.clientHeight));
  for (let n = 1; n <= 20; n += 1) await say(`Paket ${n}`);
  await expect.poll(left).toBeLessThan(20);
  await station.getByText('Paket 2', { exact: true }).scrollIntoViewIfNeeded();
  const before = await left();
  await say('Fertig');
  // A new message below adds to the distance, while a jump to the end would bring it close to 0.
  await expect.poll(left).toBeGreaterThanOrEqual(before);
  await station.locator('textarea').fill('Danke!');
  await page.keyboard.press('Enter');
  // The person's own message scrolls to the end even from further up.
  await expect.poll(left).toBeLessThan(20);
});

test('a second click or key press doesn’t answer the next question, which has just moved up', async () => {
  const { page, service, agentOf } = await enter();
  const { board } = service.service;
  const card = board.rows.get('card_teppich')!;
  const channel = service.state.channels.get(card.place.channel_id!)!;
  // Posts a question as a message from Ida and returns the entry that links the card to it. The id
  // is also the text and part of the request path, so "Farbe" is answered at
  // `/bolm/questions/Farbe/answer`.
  const ask = (id: string, ...labels: string[]) => {
    const options = labels.map((label) => ({ id: label, label }));
    const question = { id, question: `${id}?`, options, allow_other: true, multiple: false, answer: null };
    const author = { type: 'agent' as const, id: agentOf('Ida').id };
    const message = service.say({ channel, author, content: id, meta: { question } });
    return { id, agent_id: author.id, text: id, message_id: message.id };
  };
  const needs = [
    ask('Farbe', 'Rot', 'Blau'),
    ask('Rest', 'Behalten', 'Verschrotten'),
    ask('Ort', 'Nord', 'Süd'),
  ];
  board.change(card, { needs });
  await page.locator('.side-top').getByRole('button', { name: 'Board' }).click();
  await page.getByRole('button', { name: 'Karte öffnen: Teppich für den Messestand' }).click();

  const option = (name: string) => page.locator('.bd-need').getByRole('button', { name });
  const answers = () =>
    service.requests.filter(({ path }) => path.endsWith('/answer')).map(({ path }) => path);
  await untilSteady(option('Blau'));
  // Clicks from inside the page, because the browser driver is too slow to simulate a hasty click.
  const again = option('Verschrotten').evaluate(async (next: HTMLElement) => {
    // Remembers where the option of the second question is while the first is still open, then
    // checks every frame until it has moved up. The click and the key follow at once, and both
    // mean "Verschrotten".
    const { y } = next.getBoundingClientRect();
    while (next.getBoundingClientRect().y >= y) await new Promise(requestAnimationFrame);
    next.click();
    window.dispatchEvent(new KeyboardEvent('keydown', { key: '2' }));
  });
  // `again` is already waiting in the page. Awaiting it before this click would hang, because its
  // loop ends only when the answer moves the next question up.
  await option('Blau').click();
  await again;
  await page.getByText('Farbe?').waitFor({ state: 'detached' });
  // The log must hold the first answer alone, so neither the hasty click nor the key was sent.
  expect(answers()).toEqual(['/bolm/questions/Farbe/answer']);
  await consentTo(option('Verschrotten'));
  await page.getByText('Rest?').waitFor({ state: 'detached' });
  // A deliberate answer to the same question does go through. "Ort" stays open, which makes two.
  expect(answers()).toHaveLength(2);
});

test('in the chat beside the board, Tab and the arrow keys lead from message to message and out again', async () => {
  const { page, service, channelOf, agentOf } = await enter();
  await page.locator('.side-top').getByRole('button', { name: 'Board' }).click();
  await page.getByRole('button', { name: 'Karte öffnen: Dänische Antwortvorlage' }).click();
  await page.getByRole('button', { name: 'Als Seite öffnen' }).click();
  await page.locator('.bd-chain-open').click();
  const station = page.getByRole('region', { name: 'Chat zwischen dir und Nora' });
  const author = { type: 'agent' as const, id: agentOf('Nora').id };
  for (let n = 1; n <= 20; n += 1)
    service.say({ channel: channelOf('Nora'), author, content: `Paket ${n}.` });
  await station.getByText('Paket 20.').waitFor();
  await station.locator('textarea').click();
  const focused = () =>
    page.evaluate(() => {
      // A button is known by its label, a message by the part of its text that matches. With
      // neither, the result is undefined and the poll goes on.
      const { ariaLabel, textContent } = document.activeElement!;
      return ariaLabel ?? textContent?.match(/Paket \d+/)?.[0];
    });
  // Every key starts from the focus that the previous one left. Tab goes from message 19 to its
  // copy button, and Shift+Tab from the message leaves the list. The last Tab must return to 19
  // and not to the newest message, so the list remembers its position.
  for (const [key, next] of [
    ['Shift+Tab', 'Paket 20'],
    ['ArrowUp', 'Paket 19'],
    ['ArrowDown', 'Paket 20'],
    ['ArrowUp', 'Paket 19'],
    ['Tab', 'Kopieren'],
    ['Shift+Tab', 'Paket 19'],
    ['Shift+Tab', 'Schließen'],
    ['Tab', 'Paket 19'],
  ] as const) {
    await page.keyboard.press(key);
    await expect.poll(focused, { message: key }).toBe(next);
  }
});
