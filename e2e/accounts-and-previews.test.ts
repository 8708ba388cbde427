/*
 * Takes one app through a whole session: a preview link given at launch waits for sign-in, a
 * runtime is connected by code, another is disconnected and connected again, and previews are
 * archived and deleted. Every step starts from the screen that the previous one left, so their
 * order matters. The page shows what a person sees, `app.control` tells which links were opened,
 * and `app.service` makes a request fail.
 */
import { expect, test } from 'vitest';
import { startApp } from './app';
import { signInWith } from './person';

test('a preview link opens after sign-in, runtimes connect with codes, and previews can be deleted', async () => {
  const app = await startApp({ args: ['zavi-bolm://preview/open?pv=strandlaterne&to=/werkstatt'] });
  const page = await app.page();
  await page.getByText('Melde dich an, um die Vorschau zu öffnen').waitFor();
  await expect.poll(() => app.control.opened()).toEqual([]);
  await signInWith(page);
  // `pv` becomes the subdomain and `to` the path. Comparing the whole array also shows that the
  // link was opened once.
  await expect
    .poll(async () => (await app.control.opened()).map(({ target }) => target))
    .toEqual(['https://strandlaterne.preview.zavi-bolm.example/werkstatt']);

  await page.getByRole('heading', { name: 'allgemein' }).waitFor();
  await page.keyboard.press('Control+,');
  await page.getByRole('button', { name: 'Laufzeiten' }).click();
  await page.getByRole('button', { name: 'Verbinden' }).click();
  // Matches 14:50 to 14:59, so a slow start doesn't fail on the exact second.
  await page.getByText(/^noch 14:5\d$/).waitFor();
  await page.getByText('ChatGPT Plus').waitFor();

  // Reconnects Claude Code. The field hides the pasted code, and disappears once the code is accepted.
  const disconnect = async () => {
    await page.getByRole('button', { name: 'Mehr zu Claude Code' }).click();
    await page.getByRole('menuitem', { name: 'Trennen' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Trennen' }).click();
  };
  // `times: 1` fails the first DELETE and lets the second through, so the same helper first leads
  // to the error and later really disconnects.
  app.service.switches.set({
    rules: [{ path: '/bolm/claude', method: 'DELETE', times: 1, fail: { status: 500 } }],
  });
  await disconnect();
  await page.getByRole('alertdialog').getByRole('alert').waitFor();
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  // The error disappears with the question.
  await expect.poll(() => page.getByRole('alert').count()).toBe(0);
  await disconnect();
  await page.getByRole('button', { name: 'Verbinden' }).click();
  const code = page.getByLabel('Code aus dem Browser');
  await code.fill('geheim-1234');
  await expect.poll(() => code.getAttribute('type')).toBe('password');
  await code.press('Enter');
  await code.waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Previews' }).click();
  await page.getByRole('button', { name: 'Mehr zur Preview' }).first().click();
  await page.getByRole('menuitem', { name: 'Archivieren' }).click();
  await page.getByText('Preview archiviert').waitFor();
  await page.getByRole('button', { name: 'Mehr', exact: true }).click();
  await page.getByRole('menuitem', { name: 'Beendete löschen' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Beendete löschen' }).click();
  // The test archives one preview itself, so the deletion must also take one that had ended
  // before.
  await page.getByText('2 Previews gelöscht').waitFor();
  await page.getByText('Agents mit Werkstatt zeigen hier').waitFor();
});
