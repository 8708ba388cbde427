/*
 * Checks the pages for schedules and mail in an agent's column. Two applications run against one
 * service, so that the first test can edit the same agent from two windows. Both tests share these
 * applications and open their page with a window event instead of clicking through the chat. What
 * they save stays in the service until `afterAll`.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { startSignedIn } from './person';

let app: RunningApp;
let other: RunningApp;

beforeAll(async () => {
  ({ app } = await startSignedIn({ locale: 'en-GB' }));
  // The second application needs the service of the first, so they can't start in parallel.
  ({ app: other } = await startSignedIn({ locale: 'en-GB', service: app.service }));
});
afterAll(async () => {
  // `app` owns the shared service and stops it on closing, so `other` has to go first. The `?.`
  // covers a start that failed before the variable was set.
  await other?.close();
  await app?.close();
});

/** Opens a page of the agent's column in the same way as a card in the chat does. */
async function openAgentPage(page: Page, agentId: string, name: string) {
  // An event sent before anything listens would be lost, so this waits for the workspace to
  // appear.
  await page.getByRole('region', { name: 'Channels' }).waitFor();
  await page.evaluate(
    (detail) => window.dispatchEvent(new CustomEvent('bolm:open-agent-editor', { detail })),
    { agentId, page: name },
  );
}

async function addSchedule(page: Page, what: string) {
  await page.getByRole('button', { name: 'New schedule' }).click();
  await page.getByRole('radio', { name: 'On certain days' }).click();
  // Monday isn't clicked, because the form is expected to have it selected already. With Tuesday
  // to Friday added, the choice has to switch from "On certain days" to "On weekdays" by itself.
  for (const day of ['Tuesday', 'Wednesday', 'Thursday', 'Friday']) {
    await page.getByRole('button', { name: day }).click();
  }
  await page.getByRole('radio', { name: 'On weekdays', checked: true }).waitFor();
  await page.getByRole('textbox', { name: 'What Bruno does then' }).fill(what);
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: what }).waitFor();
}

test('two windows add a schedule each, and both are there after a reload', async () => {
  const pages = [await app.page(), await other.page()] as const;
  // Both windows load the list before either adds to it. A save that wrote back a whole outdated
  // list would therefore lose the other window's schedule.
  for (const page of pages) {
    await openAgentPage(page, 'a_bruno', 'schedules');
    await page.getByText('Umsatzsteuer vorbereiten').waitFor();
  }
  await addSchedule(pages[0], 'Sort the post');
  await addSchedule(pages[1], 'Water the plants');

  await pages[0].reload();
  await openAgentPage(pages[0], 'a_bruno', 'schedules');
  const row = (text: string) => pages[0].getByRole('button', { name: text });
  // `addSchedule` sets no time, so 8:00 is the form's default.
  await row('Every weekday at 8:00 Sort the post').waitFor();
  await row('Every weekday at 8:00 Water the plants').waitFor();
  await row('Umsatzsteuer vorbereiten').waitFor();
  await row('Wochenstand der offenen Rechnungen').waitFor();
});

test('an email address fills in its mail servers, and a wrong password shows the server’s own error', async () => {
  const page = await app.page();
  await openAgentPage(page, 'a_ida', 'mail-setup');
  await page.getByLabel('Email address').fill('ida@gmx.de');
  await page.getByText('imap.gmx.net · mail.gmx.net').waitFor();
  await page.getByLabel('Password', { exact: true }).fill('wrong ');
  await page.getByRole('button', { name: 'Test connection' }).click();
  await page.getByText('Receiving: 535 5.7.8 Username and Password not accepted.').waitFor();

  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByText('Not working').waitFor();
  await page.getByLabel('Password', { exact: true }).fill(' right ');
  await page.keyboard.press('Control+Enter');
  await page.getByText('Mailbox connected · drafts for approval').waitFor();
  const stored = app.service.state.mailboxes.get('a_ida');
  // The array must have exactly one entry, so the second save has to replace the mailbox with the
  // wrong password. The spaces around the password must survive, and the username comes from the
  // address.
  expect(stored).toMatchObject([{ address: 'ida@gmx.de', username: 'ida@gmx.de', password: ' right ' }]);
});
