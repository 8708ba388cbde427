/*
 * Copies messages by button, menu, keyboard and mouse selection, and compares what arrives
 * elsewhere. MESSAGE is the source of a message and TEXT is the plain text expected for it, while
 * paste() fetches the clipboard through a real paste event. Each copy replaces the one before, so
 * a result has to be pasted before the next copy is made.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter } from './conversation';
import { atOnce, holdClock } from './person';

/**
 * Used for the source table and for the expected text, so both have the same 30 rows.
 */
const ROWS = Array.from({ length: 30 }, (_, i) => `${i + 1}`);
const MESSAGE = `- [x] bestellt
- [ ] bezahlt

3. Siehe **[Bericht](https://example.com/b)**
   - (https://a.example.org/1, https://b.example.org/2)
4. Dann
   ~~~
   cd a
     make
   ~~~

Artikel	Preis
Lampe	9,50

| Nr | Was |
|---|---|
${ROWS.map((n) => `| ${n} | Zeile |`).join('\n')}`;

/**
 * A link with a label is followed by its address in brackets, but a bare address isn't repeated.
 * The fences of the code block vanish while its indentation stays, and table cells are separated
 * by tabs.
 */
const TEXT = `☑ bestellt
☐ bezahlt

3. Siehe Bericht (https://example.com/b)
   - https://a.example.org/1, https://b.example.org/2
4. Dann
   cd a
     make

Artikel	Preis
Lampe	9,50

Nr\tWas
${ROWS.map((n) => `${n}\tZeile`).join('\n')}`;

/** Returns the text and the HTML that another program would receive from the clipboard. */
async function paste(page: Page) {
  await page.evaluate(() => {
    const field = Object.assign(document.createElement('textarea'), { id: 'elsewhere' });
    document.body.append(field);
    field.addEventListener('paste', ({ clipboardData }) => {
      field.dataset.text = clipboardData?.getData('text/plain');
      field.dataset.html = clipboardData?.getData('text/html');
    });
    field.focus();
  });
  await page.keyboard.press('Control+v');
  // The attribute is set only by the paste handler, so this locator waits until the paste has
  // arrived.
  const field = page.locator('#elsewhere[data-html]');
  const { text, html } = await field.evaluate((element: HTMLElement) => {
    // Frees the id for the next call, and keeps the field out of later selections. Its dataset can
    // still be read after the removal.
    element.remove();
    return { ...element.dataset } as { text: string; html: string };
  });
  // Line breaks may come back from the clipboard as "\r\n", but the expected texts contain only
  // "\n".
  return { text: text.replaceAll('\r', ''), html };
}

test('copied messages are complete, and contain nothing of the window around them', async () => {
  const { page, agentOf, channelOf, service, write } = await enter();
  await holdClock(page);
  const { id, name } = agentOf('Nora');
  service.say({ channel: channelOf('allgemein'), author: { type: 'agent', id, name }, content: MESSAGE });
  const row = page.locator('.msg', { hasText: 'bezahlt' });
  await row.hover();
  // "Kopiert" is visible only for a moment.
  await atOnce(page, async () => {
    await row.getByRole('button', { name: 'Kopieren' }).last().click();
    await row.getByRole('button', { name: 'Kopiert' }).waitFor();
  });
  const copied = await paste(page);
  expect(copied.text).toBe(TEXT);
  // The header and 30 rows. The lines about the lamp are separated by tabs and must not become a
  // table.
  expect(copied.html.match(/<tr>/g)).toHaveLength(31);
  expect(copied.html).toContain('<strong><a href="https://example.com/b">Bericht</a></strong>');

  // Screen readers also announce the copy when it was made from the menu, where no button changes.
  await expect.poll(() => row.getByRole('status').textContent()).toBe('');
  // The status was empty just before, so the announcement awaited below belongs to this second
  // copy.
  await row.click({ button: 'right' });
  await atOnce(page, async () => {
    await page.getByRole('menuitem', { name: 'Nachricht kopieren' }).click();
    await row.getByRole('status').getByText('Kopiert').waitFor();
  });

  // A triple click also selects the next line's checkbox, which must not be copied.
  await row.getByText('bestellt').click({ clickCount: 3 });
  await page.keyboard.press('Control+c');
  expect((await paste(page)).text.trim()).toBe('bestellt');

  write('allgemein', 'Danke, **gut** so.');
  const answer = page.locator('.msg', { hasText: 'gut so.' });
  // Hovering over the message renders its time and buttons, which must not be copied.
  await answer.hover();
  await page.evaluate(() => {
    // Selects from the first body cell of the table to the end of the message after it.
    const [first, last] = [...document.querySelectorAll('.msg')].slice(-2);
    getSelection()?.setBaseAndExtent(first!.querySelector('td')!, 0, last!, last!.childNodes.length);
  });
  await page.keyboard.press('Control+c');
  const marked = await paste(page);
  // The table header is missing because the selection starts below it. Each author's name follows
  // the text of the message.
  expect(marked.text).toBe(
    `${ROWS.map((n) => `${n}\tZeile`).join('\n')}\n\nNora\n\nDanke, gut so.\n\nSomeone`,
  );
  expect(marked.html).toContain('<strong>gut</strong>');
  expect(marked.html).not.toContain('style');

  await page.keyboard.press('Control+,');
  await page.locator('[data-section=previews]').click();
  await page.getByText('Strandlaterne · Nordlicht').waitFor();
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+c');
  // The line breaks on both sides require the parts of this row to be copied as one line of their
  // own.
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toContain('\nStrandlaterne · Nordlicht Leuchten Läuft\n');
});

test('a selection that is dragged beyond the conversation ends at its edge', async () => {
  const { page, open, write } = await enter();
  await open('ideen');
  write('ideen', 'Eine neue Lampe');
  const words = page.getByText('Eine neue Lampe');
  const { x, y, width, height } = (await words.boundingBox())!;
  const middle = y + height / 2;
  // Starts one pixel inside the right end of the text and drags to the left.
  await page.mouse.move(x + width - 1, middle);
  await page.mouse.down();
  // Ends near the left edge of the window, outside the conversation. The steps produce movements
  // in between, as a real drag would.
  await page.mouse.move(20, middle, { steps: 5 });
  await expect.poll(() => page.evaluate(() => getSelection()?.toString())).toBe('Eine neue Lampe');
  await page.mouse.up();
  await page.keyboard.press('Control+c');
  expect((await paste(page)).text).toBe('Eine neue Lampe');
});
