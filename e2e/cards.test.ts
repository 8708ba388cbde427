/*
 * Exercises the interactive cards in messages, such as tiles, charts, questions, mail drafts,
 * files, previews and agent screens, in the German interface. All tests share one application and
 * its service, and run in order; some continue in the channel that an earlier test has opened.
 * Many follow the same path: the service refuses one request, the card must show the failure and
 * stay usable, and the second attempt succeeds. Exported files are read from the profile's own
 * download folder.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { consentTo, openChannel, startSignedIn, untilSteady } from './person';

let app: RunningApp;
let page: Page;
let service: RunningApp['service'];

beforeAll(async () => {
  ({ app, page } = await startSignedIn());
  ({ service } = app);
  // A fixed size keeps the checks of layout and pointer positions independent of the window's
  // initial size.
  await app.control.moveWindow({ x: 0, y: 0, width: 1280, height: 800 });
});
afterAll(() => app?.close());

const open = (name: string) => openChannel(page, name);
/**
 * The name must match exactly, so that a button whose longer label contains the same word isn't
 * clicked.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Searches only the main area, so the same text in the sidebar doesn't count. The first match is
 * enough if the text appears several times.
 */
const shown = (text: string) => page.locator('main').getByText(text).first().waitFor();
const saved = (name: string) => join(app.profile, 'Downloads', name);

/** Makes the service refuse the next request to the path. */
const refuse = (path: string) =>
  service.switches.set({
    rules: [
      {
        path,
        method: 'POST',
        times: 1,
        fail: { status: 403, body: { detail: { code: 'owner_only', message: 'Nein.' } } },
      },
    ],
  });

test('a long button label from an agent is fully visible', async () => {
  await open('buchhaltung');
  // Measures a copy with a very long label beside the real button. The copy must not stick out on
  // the left of its parent, and its text must not be wider than the button, which would cut it
  // off.
  const isInside = await button('Erinnern').evaluate((own) => {
    const long = own.cloneNode() as HTMLElement;
    long.textContent = 'Alle Mahnungen der letzten Wochen löschen und '.repeat(3);
    own.after(long);
    const inside = long.getBoundingClientRect().left >= own.parentElement!.getBoundingClientRect().left;
    const isWhole = long.scrollWidth <= long.clientWidth;
    // Removes the copy before the result is returned, so that the following tests find the card
    // unchanged.
    long.remove();
    return inside && isWhole;
  });
  expect(isInside).toBe(true);
});

test('a tile names missing input and shows a refusal, and a double click sends its action only once', async () => {
  await open('buchhaltung');
  // The sentence is still empty here, so the tile must ask for it instead of sending the action.
  await consentTo(button('Erinnern'));
  await shown('Das fehlt noch.');
  const sentence = page.getByLabel('Persönlicher Satz');
  // The many spaces make the text far longer than an ordinary sentence, so the field has to grow
  // with it.
  await sentence.fill(`Bis bald${' '.repeat(200)}an der Förde!`);
  // Gives how much of the field's content lies outside its visible area, across and down. Two
  // zeros mean that nothing has to be scrolled.
  const hidden = (field: HTMLElement) => [
    field.scrollWidth - field.clientWidth,
    field.scrollHeight - field.clientHeight,
  ];
  await expect(sentence.evaluate(hidden)).resolves.toEqual([0, 0]);
  refuse('/bolm/tiles/*');
  await consentTo(button('Erinnern'));
  await shown('Das kann nur der Besitzer des Agents entscheiden.');
  await button('Erinnern').hover();
  // The button must have stopped moving and changing, or the two clicks could hit different
  // things.
  await untilSteady(button('Erinnern'));
  await button('Erinnern').dblclick();
  await page.locator('.tile-card[data-status=done]').waitFor();
  // One request is the refused one and the other comes from the double click. The attempt without
  // a sentence must not have sent any.
  expect(
    service.requests.filter((one) => one.path.includes('/tiles/') && one.method === 'POST'),
  ).toHaveLength(2);
});

test('a chart can be exported as CSV, SVG and PNG, even while its table is shown', async () => {
  // The chart is in the channel that the previous test has left open.
  const chart = page.locator('.chart-card');
  for (const [item, format] of [
    ['Daten als CSV sichern', 'csv'],
    ['Als SVG sichern', 'svg'],
  ] as const) {
    await chart.getByRole('button', { name: 'Exportieren' }).click();
    await page.getByRole('menuitem', { name: item }).click();
    // Saving continues after the click has returned, so the file is awaited.
    await expect.poll(() => existsSync(saved(`Umsatz je Woche.${format}`))).toBe(true);
  }
  // The file holds plain numbers such as 3180, while the table in the chat shows the same value as
  // "3.180 €".
  expect(readFileSync(saved('Umsatz je Woche.csv'), 'utf8')).toMatch(/KW 40.*3180.*1200/);
  // The colours must be written into the file as fixed values, because the application's style
  // sheet isn't available where the picture is opened.
  expect(readFileSync(saved('Umsatz je Woche.svg'), 'utf8')).toMatch(/^<svg[\s\S]*fill="rgb/);
  await chart.getByRole('button', { name: 'Als Tabelle zeigen' }).click();
  await chart.getByRole('cell', { name: '3.180 €' }).waitFor();
  // The message's menu exports the chart as a picture, even while its data is shown as a table.
  await chart.hover();
  await page.locator('.msg', { has: chart }).getByRole('button', { name: 'Mehr' }).click();
  await page.getByRole('menuitem', { name: 'Als PNG sichern' }).click();
  await expect.poll(() => existsSync(saved('Umsatz je Woche.png'))).toBe(true);
  const png = readFileSync(saved('Umsatz je Woche.png'));
  // In a PNG file, the width is stored at byte 16 and the height at byte 20, each as a 32-bit
  // number with the highest byte first.
  expect([png.readUInt32BE(16), png.readUInt32BE(20)].every((side) => side > 300)).toBe(true);
});

test('an answer and a mail can be sent again after a refusal, and an agent’s file can be saved', async () => {
  await open('shop');
  refuse('/bolm/questions/*');
  await page.getByLabel('Eigene Antwort').fill('Beides');
  await consentTo(button('Antworten'));
  await shown('Das kann nur der Besitzer des Agents beantworten.');
  // The refused answer must still be in the field, so that the person needn't type it again.
  await expect.poll(() => page.getByLabel('Eigene Antwort').inputValue()).toBe('Beides');
  await consentTo(button('Antworten'));
  // The sent answer gets the focus so that screen readers announce it, but typing continues in the message field.
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  await expect.poll(focused).toBe('Deine Antwort: Beides');
  await page.keyboard.type('Danke');
  await expect.poll(() => page.locator('main textarea').inputValue()).toBe('Danke');
  // Empties the field for the next steps and leaves "Danke" in the clipboard, which is pasted in
  // another channel further down.
  for (const keys of ['Control+A', 'Control+X']) await page.keyboard.press(keys);

  await open('kundenpost');
  const mail = page.locator('.mail-draft');
  // Sending takes two steps: the button in the draft, then the confirmation. The double click on
  // the confirmation stands for an impatient person, and comes only when the dialog has stopped
  // moving.
  const send = async () => {
    await consentTo(mail.getByRole('button', { name: 'Senden' }));
    const really = page.getByRole('alertdialog').getByRole('button', { name: 'Senden' });
    await untilSteady(really);
    await really.dblclick();
  };
  refuse('/bolm/mail/drafts/*');
  await send();
  // Waits for the failure to be shown before trying again, so that the second attempt doesn't
  // overlap the first.
  await mail.getByRole('alert').waitFor();
  await send();
  await expect.poll(focused).toMatch(/^Gesendet · /);
  // After a click, the focus is invisible, so the message's actions disappear with the pointer.
  await page.mouse.move(0, 0);
  const row = page.locator('main .msg', { has: mail });
  await row.locator('.msg-tools').waitFor({ state: 'hidden' });
  // Pasting goes to the message field too.
  await page.keyboard.press('Control+V');
  await expect.poll(() => page.locator('main textarea').inputValue()).toBe('Danke');
  // The tools are hidden from the pointer at this moment, but the Tab key must still reach them,
  // beginning with the copy button.
  await row.getByRole('button', { name: 'Nora' }).press('Tab');
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Kopieren');

  await open('technik');
  const file = page.locator('.device-file-card');
  await file.getByRole('button', { name: 'In Downloads speichern' }).click();
  await file.getByText(/^Auf diesem Gerät gesichert · /).waitFor();
  expect(readFileSync(saved('bestand.csv'), 'utf8')).toContain('Messingrohr');
});

test('an answer that fails in another channel is reported until the question is answered', async () => {
  const options = ['Rot', 'Blau'].map((label) => ({ id: label, label }));
  const question = { id: 'q_paint', question: 'Welche Farbe?', options };
  // The service knows channels by id, so the one with this name is looked up first.
  const channel = [...service.state.channels.values()].find(({ name }) => name === 'ideen')!;
  service.say({
    channel,
    author: { type: 'agent', id: 'a_ida', name: 'Ida' },
    content: question.question,
    meta: { question },
  });
  await open('ideen');
  // The request is held back until letGo() and then fails. This gives the test time to change the
  // channel before the failure arrives.
  service.switches.set({
    rules: [{ path: '/bolm/questions/*', method: 'POST', times: 1, held: 'request', fail: { status: 500 } }],
  });
  await consentTo(button('Rot'));
  // The answer is shown as given while the service hasn't replied yet.
  await shown('Deine Antwort: Rot');
  await open('technik');
  service.switches.letGo();
  const error = page.getByText('Die Antwort ging nicht raus');
  await error.waitFor();
  await open('ideen');
  // The toast stays while the pointer is over it.
  await error.hover();
  await untilSteady(button('Blau'));
  // Uses the keyboard, because a click would move the pointer away from the error and so could let
  // it disappear for another reason.
  await button('Blau').press('Enter');
  await shown('Deine Antwort: Blau');
  // The pointer would keep the error open, so its disappearance must come from the successful
  // answer.
  await error.waitFor({ state: 'detached' });
});

test('the question before an email to many recipients keeps its buttons in view', async () => {
  const to = Array.from({ length: 60 }, (_, i) => `kundin${i}@${'lang'.repeat(i)}.example`);
  service.say({
    channel: [...service.state.channels.values()].find(({ name }) => name === 'ideen')!,
    author: service.state.author('a_nora'),
    content: '',
    meta: { mail_draft: { id: 'many', to, text: 'Hallo', status: 'pending' } },
  });
  await open('ideen');
  await consentTo(page.locator('.mail-draft').getByRole('button', { name: 'Senden' }));
  const dialog = page.getByRole('alertdialog');
  // Returns the smaller of the distances from the submit button to the right and lower edges of
  // the dialog. A value above zero means that the button lies inside both.
  const spaceAround = (box: HTMLElement) => {
    const [outer, inner] = [box, box.querySelector('[type=submit]')!].map((each) =>
      each.getBoundingClientRect(),
    );
    return Math.min(outer!.right - inner!.right, outer!.bottom - inner!.bottom);
  };
  await expect.poll(() => dialog.evaluate(spaceAround)).toBeGreaterThan(0);
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
});

test('typing and pasting into the text that an agent suggests in a tile happens at the cursor', async () => {
  const inputs = [{ id: 'gruss', label: 'Gruß', value: 'Hallo Ann\nbis morgen' }];
  service.say({
    channel: [...service.state.channels.values()].find(({ name }) => name === 'ideen')!,
    author: service.state.author('a_nora'),
    content: '',
    meta: { tile: { title: 'Grüße', inputs, actions: [{ id: 'send', label: 'Grüßen' }] } },
  });
  await open('ideen');
  const field = page.getByLabel('Gruß');
  await field.press('Control+Home');
  // Control+Home goes to the start of the text and End to the end of its first line, so the cursor
  // stands after "Ann" and not at the end of the field.
  await field.press('End');
  await page.keyboard.type(' und ');
  // The pasted text contains a line break in the middle, an invisible character that changes the
  // writing direction, and a line break at the end.
  await page.evaluate(() => navigator.clipboard.writeText('Ben\nund \u202DCem\n'));
  await field.press('Control+v');
  await page.keyboard.type('!');
  // The inner line break has become a space, and the invisible character and the last break are
  // gone. So "Hallo Ann", " und ", "Ben und Cem" and "!" join into one line, and the second line
  // is untouched.
  await expect(field.inputValue()).resolves.toBe('Hallo Ann und Ben und Cem!\nbis morgen');
  // A single undo must take back the typing and the pasting together and restore the agent's
  // suggestion.
  await field.press('Control+z');
  await expect(field.inputValue()).resolves.toBe('Hallo Ann\nbis morgen');
});

test('a preview opens beside the chat, and can be archived and restored', async () => {
  await open('shop');
  const card = page.locator('.preview-card');
  await card.getByRole('button', { name: 'Strandlaterne · Nordlicht Leuchten öffnen' }).click();
  const panel = page.getByRole('region', { name: 'Vorschau Strandlaterne · Nordlicht Leuchten' });
  await panel.locator('webview').waitFor();
  // A canvas is 300 pixels wide until a script sets another width, so a different value shows that
  // the preview's own script has run.
  await expect
    .poll(() => panel.locator('webview canvas').evaluate((one: HTMLCanvasElement) => one.width))
    .not.toBe(300);

  // The first attempt to archive fails and must leave the button usable for the second.
  refuse('/bolm/previews/*/stop');
  await card.getByRole('button', { name: 'Archivieren' }).click();
  await page.getByText('Beenden fehlgeschlagen').waitFor();
  await card.getByRole('button', { name: 'Archivieren' }).click();
  await panel.getByText('Die Vorschau ist archiviert. Die Dateien sind noch da.').waitFor();
  await panel.getByRole('button', { name: 'Wiederherstellen' }).click();
  await panel.locator('webview').waitFor();

  await panel.getByRole('button', { name: 'Groß zeigen' }).click();
  await page.getByRole('dialog').waitFor();
  // The first Escape closes only the large view, and the panel needs a second one. Waiting in
  // between keeps both keys from reaching the same view.
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  await panel.waitFor({ state: 'detached' });
});

test('an agent’s context can be summarised and cleared in the members panel', async () => {
  await open('buchhaltung');
  await page.getByRole('button', { name: 'Mehr zu #buchhaltung' }).click();
  await page.getByRole('menuitem', { name: 'Mitglieder und Kontext' }).click();
  const more = page.getByRole('button', { name: 'Kontext von Bruno' });
  // The first Escape only clears the selected value of the chart, and the panel stays open.
  await page.locator('.bw-chart-plot').focus();
  await page.keyboard.press('ArrowRight');
  await page.locator('.bw-chart-tip[data-shown]').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('.bw-chart-tip[data-shown]').waitFor({ state: 'detached' });
  // Opens the menu anew for each choice, since choosing an item closes it.
  const choose = async (name: string) => {
    await more.click();
    await page.getByRole('menuitem', { name }).click();
  };
  refuse('/bolm/channels/*/compact');
  await choose('Komprimieren');
  await page.getByText('Zusammenfassen ging nicht').waitFor();
  // The notice about work in progress must not remain after the refusal.
  await expect(page.getByText('Wird zusammengefasst').count()).resolves.toBe(0);
  await choose('Komprimieren');
  await page.locator('main').getByText('Verlauf zusammengefasst').waitFor();
  await choose('Verlauf vergessen …');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Vergessen' }).click();
  await page.locator('main').getByText('Bruno startet ab hier ohne das Bisherige.').waitFor();
  await page.locator('.context-row').getByText('Verlauf vergessen').waitFor();
  // The panel stays open beside another channel, and then names its own.
  await open('shop');
  await page.getByRole('region', { name: 'Mitglieder' }).getByText('#buchhaltung').waitFor();
});

test('an agent’s screen can be watched, taken over and handed back', async () => {
  service.service.agents.tireless.add('a_ida');
  // The list of what the service has received from the viewer. It is read again at the end, so it
  // must remain the same object.
  const { heard } = service.service.screens.of('a_ida');
  await open('shop');
  await page.locator('main textarea').fill('Wie sieht die Seite aus?');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Bildschirm ansehen' }).click();
  const stage = page.getByRole('application');
  await stage.locator('img').waitFor();
  await stage.click();
  await page.getByText('Übernehmen, um selbst zu klicken.').waitFor();
  // Before taking over, a click shows only the hint, and nothing of it may reach the agent's
  // screen.
  expect(heard.filter(({ type }) => type === 'pointer')).toEqual([]);

  await page.getByRole('button', { name: 'Übernehmen' }).click();
  await page.getByText('Du steuerst').waitFor();
  const box = (await stage.boundingBox())!;
  await page.mouse.move(box.x + 100, box.y + 100);
  await page.mouse.down();
  // Leaves the stage on its left side with the button held down. The release outside must still be
  // reported, or the button would stay pressed on the agent's screen.
  await page.mouse.move(box.x - 60, box.y + 100);
  await page.mouse.up();
  await page.keyboard.press('h');
  // While the person is in control, Escape belongs to the agent's screen and must not close the
  // dialog.
  await page.keyboard.press('Escape');
  await page.mouse.move(box.x + 100, box.y + 100);
  await page.mouse.down();
  // Closes the dialog by keyboard because the mouse button is still held. The application must
  // report "up" by itself before it hands the screen back.
  await page.getByRole('dialog').getByRole('button', { name: 'Schließen' }).press('Enter');
  await expect.poll(() => heard.at(-1)?.type).toBe('release');
  // Leaves out pointer movements and "view" entries, so that only the deliberate actions are
  // compared.
  const acts = heard.filter(({ type, action }) => type !== 'view' && action !== 'move');
  // Reduces each entry to its first available detail: a press gives "down", typed text gives "h",
  // and an entry without any of them gives its type.
  expect(acts.map(({ type, action, text, keys }) => action ?? text ?? keys ?? type)).toEqual([
    'take',
    'down',
    'up',
    'h',
    'escape',
    'down',
    'up',
    'release',
  ]);
});
