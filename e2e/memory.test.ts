/*
 * Exercises the view of the agents' memories as a net and as a list. The first test works with the
 * existing entries: it turns the net by mouse and keyboard, opens an agent and adds an entry. The
 * second writes many entries into the service's state before the view is opened, then checks the
 * list's keyboard handling and where the net places the open agent. Both get positions from
 * `faceOf`, which has to be called again after each movement because a face doesn't stay where it
 * was.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startSignedIn } from './person';

/** Returns the centre of an agent's face in the net of memories. */
async function faceOf(page: Page, name: string) {
  // The box is measured in the viewport, as are the mouse's coordinates, so the centre can be
  // clicked directly. A box at x 100 with width 40 gives 120.
  const box = await page.locator('.mem-hub', { hasText: name }).locator('.mem-hub-face').boundingBox();
  return { x: box!.x + box!.width / 2, y: box!.y + box!.height / 2 };
}

test('the net of memories can be turned, opens an agent’s entries and shows new ones', async () => {
  const { page } = await startSignedIn();
  // Stops the net's own movement, so that a click can hit a face.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.getByRole('button', { name: 'Gedächtnis' }).click();
  const net = page.getByRole('img', { name: 'Netz des Gedächtnisses mit 34 Einträgen' });
  // Waits until a hub is drawn and not selected, so that the first measurement doesn't run into a
  // missing box.
  await expect.poll(() => page.locator('.mem-hub').first().getAttribute('data-selected')).toBe('false');

  const before = await faceOf(page, 'Bruno');
  const stage = (await net.boundingBox())!;
  await page.mouse.move(stage.x + 8, stage.y + 60);
  await page.mouse.down();
  // Drags 152 pixels to the right in four moves of 38, so the net receives movements in between
  // and not just one jump.
  await page.mouse.move(stage.x + 160, stage.y + 60, { steps: 4 });
  await page.mouse.up();
  // The distance counts in either direction, and the threshold of 20 pixels rules out small
  // shifts.
  await expect.poll(async () => Math.abs((await faceOf(page, 'Bruno')).x - before.x)).toBeGreaterThan(20);
  // Arrow keys go to the focused element, so the net needs the focus. The position is then taken
  // anew, since the drag has changed it.
  await net.focus();
  const turned = await faceOf(page, 'Bruno');
  await page.keyboard.press('ArrowRight');
  await expect.poll(async () => (await faceOf(page, 'Bruno')).x).not.toBe(turned.x);

  const panel = page.locator('.ar-panel');
  const fromNora = panel.getByText('Von Nora gelernt.');
  // Clicks again if the first click misses the face, because the net may still be moving.
  await expect
    .poll(async () => {
      const nora = await faceOf(page, 'Nora');
      await page.mouse.click(nora.x, nora.y);
      // Turns the outcome into a value for the poll: true when the text appears, false after three
      // seconds without it. The next attempt measures the face again.
      return fromNora.waitFor({ timeout: 3000 }).then(
        () => true,
        () => false,
      );
    })
    .toBe(true);
  await panel.getByText('cafe-husum').click();
  await panel.getByText('Ansprechpartnerin ist Frau Petersen.').waitFor();
  await panel.getByRole('button', { name: 'Zurück zu Nora' }).click();
  await fromNora.waitFor();

  await page.getByRole('button', { name: 'Neuer Eintrag' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Name').fill('preisliste');
  await dialog.getByLabel('Beschreibung').fill('Preise für Händler');
  await dialog.getByLabel('Inhalt').fill('Siehe strandlaterne.');
  await dialog.getByRole('button', { name: 'Speichern' }).click();
  // The name is taken, so the dialog stays open with its other fields filled in, and only the name
  // has to be replaced.
  await dialog.getByText('„preisliste“ gibt es schon.').waitFor();
  await dialog.getByLabel('Name').fill('händlerpreise');
  await page.keyboard.press('Enter');
  await panel.getByRole('heading', { name: 'händlerpreise' }).waitFor();
  // The new entry's content mentions `strandlaterne`, the name of another entry, which the panel
  // offers as a button.
  await panel.getByRole('button', { name: 'strandlaterne' }).waitFor();
  // The count rises from 34 to 35, so the refused attempt has left no entry behind.
  await page.getByRole('img', { name: 'Netz des Gedächtnisses mit 35 Einträgen' }).waitFor();

  await page.getByRole('radio', { name: 'Liste' }).click();
  await page.getByText('schreibstil', { exact: true }).click();
  await panel.getByRole('button', { name: 'Frühere Fassungen' }).click();
  await page.locator('.settings-pane').getByRole('heading', { name: 'schreibstil' }).waitFor();
});

test('the keyboard reaches the last of many entries, and the net turns to the open one', async () => {
  const { app, page } = await startSignedIn();
  const entries = app.service.state.memories.get('org_nordlicht')!;
  const model = entries.find(({ name }) => name === 'lagerplan')!;
  // Adds 1300 entries, from `zettel-1000` to `zettel-2299`. All numbers have four digits, so
  // sorting by text and by number gives the same order. Each copy needs its own id.
  for (let n = 1000; n < 2300; n++) entries.push({ ...model, id: `mem_${n}`, name: `zettel-${n}` });
  await app.control.moveWindow({ x: 0, y: 0, width: 1000, height: 800 });
  await page.getByRole('button', { name: 'Gedächtnis' }).click();
  const view = page.locator('.mem-view');
  await view.getByText('Liste', { exact: true }).click();
  const rows = view.locator('.ar-row');
  await rows.first().waitFor();
  // The list holds over 1300 entries but may keep fewer than 200 rows in the document. The last
  // entry is therefore not simply a row that already exists.
  await expect.poll(() => rows.count()).toBeLessThan(200);
  await expect.poll(() => rows.locator('[tabindex="0"]').count()).toBe(1);
  await view.locator('.ar-row-open').first().focus();
  await page.keyboard.press('End');
  await page.keyboard.press('Enter');
  const panel = page.locator('.ar-panel');
  await panel.getByRole('heading', { name: 'zettel-2299' }).waitFor();
  // After the jump to the end there must still be exactly one row that Tab can reach, although the
  // rendered rows may have changed.
  await expect.poll(() => view.locator('[data-row]:not([tabindex="-1"])').count()).toBe(1);

  await panel.getByText('Mats', { exact: true }).click();
  await view.getByText('Netz', { exact: true }).click();
  await page.locator('.mem-hub[data-selected="true"]', { hasText: 'Mats' }).waitFor();
  const stage = (await page.locator('.mem-net').boundingBox())!;
  // The panel covers the right part of the net, so the agent should stand in the middle of what is
  // left. With the net at x 200 and the panel at x 900, 700 pixels are free and the face belongs
  // at 550.
  const free = (await panel.boundingBox())!.x - stage.x;
  const face = await faceOf(page, 'Mats');
  // A precision of -1 allows a difference of less than 5 pixels on each axis.
  expect([face.x, face.y]).toEqual([
    expect.closeTo(stage.x + free / 2, -1),
    expect.closeTo(stage.y + stage.height / 2, -1),
  ]);
});
