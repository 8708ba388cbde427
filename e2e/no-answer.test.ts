/*
 * Lets the creation of a channel time out after the service has already carried it out, then
 * repeats it from the reopened dialog. The retry must find the existing channel.
 */
import { expect, test } from 'vitest';
import { enter } from './conversation';

test('a dialog reopens with its text after a timeout, and a retry doesn’t create the channel twice', async () => {
  const { page, service } = await enter();
  await page.getByRole('button', { name: 'Channel anlegen' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Name').fill('segelmacher');
  await dialog.getByLabel('Thema').fill('Tuch und Garn');
  const create = dialog.getByRole('button', { name: 'Anlegen' });
  // The service creates the channel, but its response never arrives.
  service.switches.set({ rules: [{ method: 'POST', path: '/bolm/channels', late: 3_600_000, times: 1 }] });
  // The clock is replaced before the click, so that the request's timeout runs on it and can be
  // skipped.
  await page.clock.install();
  await create.click();
  // The rule is used up once the request has reached the service; only then may time move on.
  await expect.poll(() => service.switches.rules).toEqual([]);
  await page.keyboard.press('Escape');
  await page.clock.fastForward(61_000);

  await dialog.getByText('Der Dienst hat nicht rechtzeitig geantwortet.').waitFor();
  await expect.poll(() => dialog.getByLabel('Thema').inputValue()).toBe('Tuch und Garn');
  await create.click();
  await page.getByRole('heading', { name: 'segelmacher' }).waitFor();
  expect([...service.state.channels.values()].filter(({ name }) => name === 'segelmacher')).toHaveLength(1);
});
