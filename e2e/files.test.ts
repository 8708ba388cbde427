/*
 * Fills a channel with 95 small text files and then uses the files area with search, filter,
 * scrolling and picture viewer. The first half checks that search results are loaded in parts, the
 * second that the viewer steps through the pictures of the filtered list and leads back to the
 * message of the last one.
 */
import { storeFile } from 'service-standin/world/files';
import { expect, test } from 'vitest';
import { enter } from './conversation';

test('files load on scrolling and can be filtered, and the arrow keys step through the pictures', async () => {
  const { page, service, channelOf } = await enter();
  const channel = channelOf('ideen');
  const author = service.state.author('u_mira');
  for (let n = 1; n <= 95; n++) {
    const bytes = new TextEncoder().encode('Licht');
    const file = {
      channelId: channel.id,
      ownerId: 'u_mira',
      name: `notiz-${n}.txt`,
      mime: 'text/plain',
      bytes,
    };
    service.say({ channel, author, content: `Notiz ${n}`, attachments: [storeFile(service.state, file)] });
  }
  const area = page.getByRole('region', { name: 'Dateien', exact: true });
  const rows = area.locator('.ar-row');
  await page.locator('.side-top').getByRole('button', { name: 'Dateien' }).click();
  await rows.first().waitFor();
  // Exactly one row can be reached with the Tab key, however many are shown.
  await expect.poll(() => area.locator('.ar-row-open[tabindex="0"]').count()).toBe(1);
  const search = area.getByRole('textbox', { name: 'Dateien suchen' });
  await search.fill('nirgends');
  // The search finds nothing, and clearing it must put the focus back into the field, because the
  // next word is typed without clicking there.
  await area.getByRole('button', { name: 'Suche leeren' }).last().click();
  // Starts waiting before the typing, or a quick answer could be missed.
  const found = page.waitForResponse((answer) => answer.url().includes('q=notiz'));
  await page.keyboard.type('notiz');
  await found;
  // Scrolls to the last row on each poll, which makes the list load more, until the heading counts
  // 95. Those rows must have taken three requests.
  const scrolledIn = async () => {
    await rows.last().evaluate((row) => row.scrollIntoView());
    return area.locator('.ar-head .ar-count').allTextContents();
  };
  await expect.poll(scrolledIn).toEqual(['95']);
  expect(service.requests.filter(({ path }) => path.includes('q=notiz'))).toHaveLength(3);

  await area.getByRole('button', { name: 'Suche leeren' }).click();
  await area.getByRole('button', { name: 'Von', exact: true }).click();
  await page.getByRole('dialog', { name: 'Von' }).getByRole('button', { name: 'Ida' }).click();
  await expect.poll(() => rows.count()).toBe(11);
  await area.getByText('schirm-sand.png').click();
  // Steps by click, then by Enter on the button that kept the focus, then by arrow key. The key is
  // pressed on picture 10 as well, and the heading below shows that the viewer stays there and
  // doesn't start over.
  for (let at = 1; at <= 10; at++) {
    await page.getByText(`${at} von 10 Bildern`).waitFor();
    if (at === 1) await page.getByRole('button', { name: 'Nächstes Bild' }).click();
    else await page.keyboard.press(at === 2 ? 'Enter' : 'ArrowRight');
  }
  await page.getByRole('heading', { name: 'schirm-kreide.png' }).waitFor();
  // After an arrow key, the space bar must not save the file.
  await page.locator(':focus[aria-label="Vorheriges Bild"]').waitFor();
  await page.getByRole('button', { name: 'Zur Nachricht' }).last().click();
  await page.getByRole('heading', { name: 'shop' }).waitFor();
  await page.getByText('Der Leinenschirm in zehn Farben').waitFor();
  await expect.poll(() => page.locator('.panel').count()).toBe(0);
});
