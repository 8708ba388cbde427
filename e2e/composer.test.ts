/*
 * Drives the message field of a signed-in app from the outside: mentions, undo, attachments,
 * drafts and failed sends, and also what becomes of files in messages, such as turning a 3D model
 * or saving a download. Every test gets its own app and page from the hook, so switches set on the
 * service and drafts left in a channel don't reach the next test. Files enter through synthetic
 * paste and drop events, and the service's rules hold back or fail requests at a chosen moment.
 * Results are mostly polled, because the page updates some time after a key press.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { openChannel, startSignedIn } from './person';

let app: RunningApp;
let page: Page;

beforeEach(async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
});

/**
 * A function, because the page is only assigned in the hook, after this line has run.
 */
const field = () => page.locator('.chat .composer textarea');
const chips = () => page.locator('.bw-attach');

interface Pasted {
  files?: [name: string, type: string][];
  text?: string;
}

const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/** Pastes or drops files or text into the message field. Returns whether the page left the event to the browser. */
const insert = (kind: 'paste' | 'drop', { files = [], text = '' }: Pasted) =>
  field().evaluate(
    (element, [what, list, words, pixel]) => {
      // Every file gets the same picture bytes, whatever its name and type say, so a .txt or .pdf
      // here has no matching content.
      const data = new DataTransfer();
      const bytes = Uint8Array.from(atob(pixel), (letter) => letter.charCodeAt(0));
      for (const [name, type] of list) data.items.add(new File([bytes], name, { type }));
      if (words) data.setData('text/plain', words);
      const options = { bubbles: true, cancelable: true };
      // dispatchEvent returns false once a listener has called preventDefault, which only works
      // because the event is cancelable. False therefore means that the page handled the files
      // itself.
      return element.dispatchEvent(
        what === 'paste'
          ? new ClipboardEvent('paste', { ...options, clipboardData: data })
          : new DragEvent('drop', { ...options, dataTransfer: data }),
      );
    },
    [kind, files, text, PIXEL] as const,
  );

test('a mention is chosen by key, deleted with one Backspace and restored by undo', async () => {
  await field().focus();
  await page.keyboard.type('Hello @nor');
  await page.getByRole('option', { name: /Nora/ }).waitFor();
  await page.keyboard.press('Enter');
  await expect.poll(() => field().inputValue()).toBe('Hello @nora ');
  await page.getByRole('button', { name: 'Who answers: Nora' }).waitFor();

  // A single Backspace must take the whole mention and the space after it, not just the last
  // character.
  await page.keyboard.press('Backspace');
  await expect.poll(() => field().inputValue()).toBe('Hello ');
  await page.keyboard.press('Control+z');
  // The restored text stays when the person continues to type.
  await page.keyboard.type('!');
  await expect.poll(() => field().inputValue()).toMatch(/^Hello @nora? ?!$/);

  await field().fill('Hello  how are you?');
  // Six steps from the start put the caret between the two spaces. The mention must then use the
  // second space instead of adding another, with the caret behind it, which the typed bar makes
  // visible.
  for (const key of ['Home', ...Array(6).fill('ArrowRight')]) await field().press(key);
  await field().pressSequentially('@nor');
  await page.keyboard.press('Tab');
  await page.keyboard.type('|');
  await expect.poll(() => field().inputValue()).toBe('Hello @nora |how are you?');
});

test('a double click or held Enter on a suggested name neither sends the message nor moves the cursor', async () => {
  await field().click();
  await page.keyboard.type('@');
  // The list closes after the first click, so the second one hits whatever was behind it.
  await page.getByRole('option').first().dblclick();
  // The field isn't focused again, so this also fails if the second click took the focus or moved
  // the caret.
  await page.keyboard.type('!');
  await expect.poll(() => field().inputValue()).toMatch(/^@\S+ !$/);

  await field().fill('');
  await page.keyboard.type('@o');
  const names = await page.getByRole('option').allInnerTexts();
  expect(names.length).toBeGreaterThan(1);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.down('Enter');
  // A second down without an up counts as a repeat of the held key. The first one chooses the name
  // and closes the list, so the repeat would send the message if it were taken for a new key
  // press.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect.poll(() => field().inputValue()).toMatch(/^@\S+ $/);
  await page.keyboard.type('@o');
  // ArrowDown had moved to the second name before. A newly opened list must start at the first
  // name again.
  await page.getByRole('option', { selected: true }).getByText(names[0]!.split('\n')[0]!).waitFor();
  await page.keyboard.press('Escape');

  await field().fill('@nora how are you?');
  // The click puts the caret near the start of the text, where the mention is. Enter must still
  // send the message instead of choosing a name.
  await field().click({ position: { x: 20, y: 10 } });
  await page.keyboard.press('Enter');
  await page.locator('.msg', { hasText: 'how are you?' }).waitFor();
});

test('undo removes a chosen agent in one step, and never restores the text of another channel', async () => {
  await field().focus();
  await page.keyboard.type('For this channel only');
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Delete');
  await openChannel(page, 'technik');
  await page.keyboard.press('Control+z');
  // Typing and deleting were two separate steps in the other channel, so a second undo checks that
  // neither of them can be reached from here.
  await page.keyboard.press('Control+z');
  await expect.poll(() => field().inputValue()).toBe('');

  await page.keyboard.type('Who knows?');
  await page.getByRole('button', { name: 'Who answers' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Otto' }).click();
  await page.keyboard.press('Escape');
  // An agent chosen in the menu is written in front of the existing text as a mention, and one
  // undo must remove exactly that.
  await expect.poll(() => field().inputValue()).toBe('@otto Who knows?');
  await page.keyboard.press('Control+z');
  await expect.poll(() => field().inputValue()).toBe('Who knows?');
});

test('a pasted picture is attached, unless the clipboard also contains text', async () => {
  const picture: Pasted['files'] = [['image.png', 'image/png']];
  // With text on the clipboard the page must leave the event alone, so that the browser inserts
  // the words as usual.
  await expect(insert('paste', { files: picture, text: 'Two words' })).resolves.toBe(true);
  await expect(insert('paste', { files: picture })).resolves.toBe(false);
  await page
    .locator('.bw-attach[data-state=done]')
    .getByText(/^Image \d{4}-.*\.png$/)
    .waitFor();
  // One chip after two pastes shows that the first paste attached nothing.
  await expect.poll(() => chips().count()).toBe(1);

  await page.keyboard.press('Enter');
  const sent = page.locator('.msg[id]').getByRole('button', { name: /^Open image: Image / });
  await sent.click();
  await page.getByRole('dialog', { name: /^Image / }).waitFor();
});

test('a message can’t be sent before its attachments are uploaded, and a notice says so', async () => {
  // Simulates a file in a cloud folder, which is slow to read.
  await page.evaluate(() => {
    // The original method is kept, because the replacement has to call it with the same blob after
    // its delay of one second.
    const read = Blob.prototype.arrayBuffer;
    Blob.prototype.arrayBuffer = async function () {
      await new Promise((done) => setTimeout(done, 1000));
      return read.call(this);
    };
  });
  const { state, switches } = app.service;
  // The upload is held until letGo is called, so the first Enter surely comes before the
  // attachment is ready.
  switches.set({ rules: [{ path: '/bolm/attachments', held: 'request', times: 1 }] });
  await field().fill('Here is the plan');
  await insert('paste', { files: [['plan.pdf', 'application/pdf']] });
  await page.keyboard.press('Enter');
  const wait = page.getByText('Wait until everything is uploaded');
  // Gives one number of attachments for each stored message with this text: an empty list means
  // nothing was sent, and [1] means one message with one file.
  const files = () =>
    [...state.messages.values()]
      .flat()
      .filter(({ content }) => content === 'Here is the plan')
      .map(({ attachments }) => attachments?.length);
  // Both values are compared in one poll, so the notice has to be visible while no message has
  // been stored.
  await expect.poll(async () => [files(), await wait.count()]).toEqual([[], 1]);
  switches.letGo();
  await wait.waitFor({ state: 'detached' });
  await page.keyboard.press('Enter');
  // A single entry also shows that the first Enter wasn't remembered and carried out after the
  // upload.
  await expect.poll(files).toEqual([1]);
});

test('only ten of twelve dropped files are attached, and a draft stays in its channel', async () => {
  const files = Array.from({ length: 12 }, (_, n): [string, string] => [`${n}.txt`, 'text/plain']);
  await insert('drop', { files });
  await page.getByText('At most 10 attachments per message').waitFor();
  await expect.poll(() => page.locator('.bw-attach[data-state=done]').count()).toBe(10);

  await field().fill('Not ready yet');
  await openChannel(page, 'ideen');
  await expect.poll(() => field().inputValue()).toBe('');
  await expect.poll(() => chips().count()).toBe(0);
  await openChannel(page, 'allgemein');
  await expect.poll(() => field().inputValue()).toBe('Not ready yet');
  await expect.poll(() => page.locator('.bw-attach[data-state=done]').count()).toBe(10);
  await page.keyboard.press('Enter');
  const sent = page.locator('.msg[id]', { hasText: 'Not ready yet' });
  // The files are named 0.txt to 11.txt, so 9.txt is the tenth. Finding it shows that the first
  // ten were kept in order.
  await sent.getByText('9.txt').waitFor();
});

test('a failed message keeps its picture, and can be sent again or discarded', async () => {
  // Without a limit on its use, the rule fails each attempt to send until the switches are reset.
  const fail = { path: '/bolm/channels/*/messages', method: 'POST', fail: { status: 500 } };
  const failed = page.getByRole('alert').filter({ hasText: 'Not sent' });
  const write = async (text: string) => {
    await insert('paste', { files: [['holiday.png', 'image/png']] });
    await page.locator('.bw-attach[data-state=done]').waitFor();
    await field().fill(text);
    await page.keyboard.press('Enter');
    await failed.waitFor();
  };
  app.service.switches.set({ rules: [fail] });
  await write('First try');
  // The files must not be lost if the person switches channels right after sending.
  await openChannel(page, 'ideen');
  await openChannel(page, 'allgemein');
  const picture = page.locator('.msg[data-pending] .bw-tile img');
  // decode rejects if the picture can't be loaded, so a width of 1 proves that its data is still
  // there after both channel changes.
  const width = () =>
    picture.evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth));
  await expect.poll(width).toBe(1);

  app.service.switches.set({ reset: true });
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.locator('.msg[id]', { hasText: 'First try' }).locator('.bw-tile').waitFor();

  app.service.switches.set({ rules: [fail] });
  await write('Second try');
  await page.getByRole('button', { name: 'Discard' }).click();
  await failed.waitFor({ state: 'detached' });
  await expect.poll(() => page.getByText('Second try').count()).toBe(0);
});

test('a 3D model lets the wheel scroll past it, can be turned with the mouse, and reset', async () => {
  await openChannel(page, 'werkstatt');
  const stage = page.locator('.model-stage');
  await stage.scrollIntoViewIfNeeded();
  const reset = page.getByRole('button', { name: 'Reset view' });
  // Rendering the 3D model takes long on a machine without a graphics card.
  await reset.waitFor({ timeout: 60_000 });
  const top = async () => (await stage.boundingBox())!.y;
  const before = await top();
  // The pointer starts 20 pixels above the model. Scrolling by 50 moves the model up beneath it,
  // so that the pointer is then 30 pixels inside.
  await page.mouse.move((await stage.boundingBox())!.x + 100, before - 20);
  await page.mouse.wheel(0, 50);
  await page.locator('.model-stage:hover').waitFor();
  // The browser continues to scroll the same element if the wheel turns again soon.
  await page.waitForTimeout(1000);
  await page.mouse.wheel(0, 50);
  // The second turn of the wheel happens over the model and must still scroll the page: 50 and 50
  // make 100.
  await expect.poll(top).toBe(before - 100);
  /** Takes a screenshot of the model without its frame, whose round corners aren't drawn identically each time. */
  const picture = async () => {
    const { x, y, width, height } = (await stage.boundingBox())!;
    const clip = { x: x + 40, y: y + 40, width: width - 80, height: height - 80 };
    return (await page.screenshot({ clip })).toString('base64');
  };
  /** Returns a screenshot of the model once it has stopped moving. */
  const view = async () => {
    // The pointer leaves the model first, so that a hover effect can't make two screenshots
    // differ.
    await page.mouse.move(0, 0);
    for (let last = ''; ; ) {
      await page.waitForTimeout(700);
      const now = await picture();
      // Two equal pictures 700 milliseconds apart count as standing still.
      if (now === last) return now;
      last = now;
    }
  };
  const turn = async () => {
    // The position is measured again for each drag, because the page may have scrolled since the
    // last one.
    const box = (await stage.boundingBox())!;
    await page.mouse.move(box.x + 100, box.y + 120);
    await page.mouse.down();
    await page.mouse.move(box.x + 190, box.y + 150, { steps: 4 });
    await page.mouse.up();
  };
  await turn();
  const turned = await view();
  await reset.click();
  const first = await view();
  expect(first).not.toBe(turned);
  await turn();
  await reset.click();
  // Comparing with true keeps two long base64 texts out of the failure message.
  expect((await view()) === first).toBe(true);
});

test('a file from two messages is saved twice in Downloads, but only once for each message', async () => {
  const file = [...app.service.state.files.values()].find(({ record }) => record.name.endsWith('.pdf'))!;
  const save = (messageId: string) =>
    page.evaluate((request) => window.bolmBridge!.downloads.save(request), {
      url: app.service.url + file.record.url,
      name: 'offer.pdf',
      messageId,
      agentId: null,
      agentName: null,
    });
  // The saves run one after another, because the repeated one can only be recognised once the
  // first has finished.
  const [first, again, other] = [
    await save('00000000-0000-4000-8000-000000000001'),
    await save('00000000-0000-4000-8000-000000000001'),
    await save('00000000-0000-4000-8000-000000000002'),
  ];
  // The repeat must name the same path as the first save, so no new file was written for it.
  expect(again).toEqual({ ...first, already: true });
  expect(other.path).not.toBe(first.path);
  const folder = join(first.path!, '..');
  // Three saves leave two files: one for each message id.
  expect((await readdir(folder)).filter((name) => name.startsWith('offer'))).toHaveLength(2);
  await expect(readFile(other.path!)).resolves.toEqual(Buffer.from(file.bytes));
});
