/*
 * Drives the privacy settings from a suggested switch-on to saved field masks. The single test
 * fills `app` and `page` first, and `writes` reads the request log through `app`, so it can be
 * called only after the start. The stages build on one another: the settings opened later show
 * what the setup flow has saved, and the edits made there stay unsaved until Control+S.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { consentTo, startSignedIn } from './person';

let app: RunningApp;
let page: Page;

/**
 * Counts from the start of the application and includes requests that the service refused, which
 * is why a repeated request raises the number.
 */
const writes = () =>
  app.service.requests.filter(({ method, path }) => method === 'PUT' && path.endsWith('/privacy/settings'))
    .length;

test('privacy can be switched on for an organisation without losing unsaved edits', async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));

  // An agent suggests turning on privacy before the person has agreed to the current terms.
  app.service.service.legal.publish([{ document_type: 'terms', version: 4 }], { blocks_work: false });
  // Not awaited yet, because the promise resolves when the page calls `done`, and that needs the
  // clicks below. Awaiting it here would block the test in front of an unanswered dialog.
  const flow = page.evaluate(
    () =>
      new Promise<void>((done) => {
        const detail = { open: { screen: 'privacy_settings' }, done };
        window.dispatchEvent(new CustomEvent('bolm:open-setup-flow', { detail }));
      }),
  );
  await page
    .getByRole('dialog', { name: 'Turn on privacy' })
    .getByRole('button', { name: 'Turn on' })
    .click();
  await consentTo(page.getByRole('button', { name: 'Agree' }));
  await flow;
  // One request for each of the two switches, and the second one again after the person has agreed.
  expect(writes()).toBe(3);

  await page.keyboard.press('Control+,');
  await page.locator('[data-section=privacy]').click();
  const settings = page.getByRole('region', { name: 'Settings' });
  const main = settings.getByRole('switch', { name: 'Pseudonymization' });
  const server = settings.getByRole('switch', { name: /^Results from Wetterwarte/ });
  const changes = (text: string) => settings.getByText(text, { exact: true }).waitFor();
  await server.click();
  await main.click();
  await changes('2 changes');
  await expect.poll(() => server.isDisabled()).toBe(true);

  // The wizard changes only the main switch, not the switches of single servers.
  await settings.getByRole('button', { name: 'Set up in 1 minute' }).click();
  const wizard = page.getByRole('dialog', { name: 'Set up privacy' });
  for (const answer of ['Yes', 'No', 'No']) {
    await wizard.getByRole('radio', { name: answer }).click();
    await wizard.getByRole('button', { name: 'Next' }).click();
  }
  await wizard.getByRole('button', { name: 'Apply' }).click();
  await wizard.waitFor({ state: 'detached' });
  // Both switches were saved as on and then turned off. The wizard turns the main one on again, so
  // 2 changes become 1, and the server's switch is still off.
  await changes('1 change');
  await expect.poll(() => main.isChecked()).toBe(true);
  await expect.poll(() => server.isChecked()).toBe(false);

  await settings.getByRole('button', { name: 'Advanced' }).click();
  await settings.getByRole('button', { name: /^Harbour Mail/ }).click();
  await settings
    .getByRole('radiogroup', { name: /“Subject”/ })
    .getByRole('radio', { name: 'Hide' })
    .click();
  await settings.getByText('2 values protected').waitFor();
  app.service.switches.set({
    rules: [{ path: '*/field-masks', method: 'PUT', times: 1, fail: { status: 503 } }],
  });
  // The rule fails a single PUT, so this save names the module in its error, and the second one
  // succeeds with the edit that was kept.
  await page.keyboard.press('Control+s');
  await settings.getByRole('alert').getByText('Field masks: Harbour Mail: The service is briefly').waitFor();
  await page.keyboard.press('Control+s');
  await settings.getByText('2 fields protected in 1 module').waitFor();
});
