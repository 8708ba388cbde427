import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { consentTo, openChannel, startSignedIn } from './person';

let app: RunningApp;
let page: Page;

/** Focuses a control of the agent's column, as the Tab key does, and presses a key on it. */
const press = (name: string | RegExp, key = 'Enter', role: 'button' | 'radio' | 'tab' = 'button') =>
  page.locator('.agent-col').getByRole(role, { name }).first().press(key);

const column = (name: string) => page.getByRole('region', { name, exact: true });

const sent = (method: string, path: string) =>
  app.service.requests.filter((request) => request.method === method && request.path === path);

test('a runtime that needs the organisation’s confirmation is saved only after it', async () => {
  ({ app, page } = await startSignedIn());
  await page.locator('.sidebar').getByText('Bruno', { exact: true }).click();
  await page.getByRole('button', { name: 'Profil öffnen' }).first().press('Enter');
  await column('Bruno').waitFor();
  // In a small window, scrolling must reveal the last row.
  await page.setViewportSize({ width: 1280, height: 600 });
  const scrolled = () => page.locator('.agent-col .ap-scroll').evaluate((body) => body.scrollTop);
  await page.locator('.agent-col').hover();
  await page.mouse.wheel(0, 1000);
  await expect.poll(scrolled).toBeGreaterThan(100);
  await press(/^KI/);
  await column('Bruno, KI').waitFor();
  await press(/Claude Code/, 'Space', 'radio');
  await page.getByRole('dialog', { name: /Claude Code ist in Nordlicht Leuchten/ }).waitFor();
  // Until the person confirms the dialog, the previous runtime is selected again.
  const zavi = page.getByRole('radio', { name: /Zavi/, includeHidden: true });
  await expect.poll(() => zavi.getAttribute('aria-checked')).toBe('true');
  // The person can't confirm the dialog's text before it has loaded.
  await page.getByRole('blockquote').waitFor();
  await consentTo(page.getByRole('button', { name: 'Bestätigen und speichern' }));
  await page.getByText('Denkt jetzt mit Claude Code').waitFor();
  const puts = sent('PUT', '/agents/a_bruno');
  expect(puts).toHaveLength(2);
  expect(app.service.state.agents.get('a_bruno')).toMatchObject({ runtime: 'claude_code' });

  // The change of runtime can still be undone after the page with the runtimes is closed.
  await page.keyboard.press('Escape');
  await column('Bruno').waitFor();
  await expect.poll(scrolled).toBeGreaterThan(0);
  await page.getByRole('button', { name: 'Rückgängig' }).press('Enter');
  await expect.poll(() => app.service.state.agents.get('a_bruno')?.runtime).toBe('zavi');
});

test('a card opens the instructions it has changed, and Escape asks before it discards edits', async () => {
  ({ app, page } = await startSignedIn());
  await openChannel(page, 'shop');
  const card = page.getByRole('button', { name: /Kürzere Texte/ });
  await card.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Ansehen' }).press('Enter');
  await column('Ida, Job').waitFor();
  await page.getByText('Vorher').waitFor();

  // Undoing the change on its card in the chat also updates the agent's page.
  const instructions = page.getByLabel('Instruktionen');
  const learnt = await instructions.inputValue();
  await card.click();
  await consentTo(page.getByRole('dialog').getByRole('button', { name: 'Rückgängig' }));
  await expect.poll(() => instructions.inputValue()).not.toBe(learnt);
  await page.getByText('Änderung zurückgenommen').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await instructions.fill('Schreib auf Platt.');
  await instructions.press('Escape');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Weiter bearbeiten' }).press('Enter');
  await expect.poll(() => instructions.inputValue()).toBe('Schreib auf Platt.');
  await instructions.press('Control+Enter');
  await page.getByText('Gesichert', { exact: true }).waitFor();
  expect(app.service.state.agents.get('a_ida')?.instructions).toBe('Schreib auf Platt.');
  // The message about the save stays visible for a while, but not over the buttons for the next edits.
  await instructions.fill('Schreib auf Friesisch.');
  const discard = page.locator('.agent-col').getByRole('button', { name: 'Verwerfen' });
  const isFree = (button: HTMLElement) => {
    const { left, top, width, height } = button.getBoundingClientRect();
    return button.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  };
  await expect(discard.evaluate(isFree)).resolves.toBe(true);
  await discard.click();

  // Without unsaved edits, Escape first goes back and then closes the column.
  await page.keyboard.press('Escape');
  await column('Ida').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('.agent-col').waitFor({ state: 'detached' });
});

test('closing a run’s steps returns to the history, with its search and focus unchanged', async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
  await page.locator('.sidebar').getByText('Nora', { exact: true }).click();
  await page.getByRole('button', { name: 'Open profile' }).first().press('Enter');
  await press(/^History/);
  await page.getByText('Lampe flackert seit gestern').waitFor();
  await press('Errors', 'Enter', 'tab');
  await page.getByText('Lampe flackert seit gestern').waitFor({ state: 'detached' });

  const search = page.getByRole('searchbox');
  await search.fill('nothing like this');
  await page.getByText('No run matches').waitFor();
  // The first Escape only clears the search field.
  await search.press('Escape');
  await expect.poll(() => search.inputValue()).toBe('');
  await search.fill('2291');

  await press(/Bestellung 2291/);
  await press('View steps');
  await page.locator('.panel').waitFor();
  await page.keyboard.press('Escape');
  await column('Nora, History').waitFor();
  await expect.poll(() => search.inputValue()).toBe('2291');
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('View steps');
});
