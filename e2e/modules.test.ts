/*
 * Tests the Modules area from three sides: an owner who connects and allows modules, a member with
 * fewer rights, and an agent whose tools are switched on and off. `enter` signs in and waits for
 * the module list, and `allowInBrowser` takes the provider's place in a sign-in. Where the page
 * alone can't prove the result, the tests slow down or fail requests through `service.switches`
 * and read the service's own records.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { consentTo, startSignedIn } from './person';

async function enter(email?: string) {
  const { app, page } = await startSignedIn({ locale: 'en-US' }, email);
  const area = page.getByRole('region', { name: 'Modules', exact: true });
  await page.locator('.sidebar').getByRole('button', { name: 'Modules' }).click();
  // This heading appears with the list, so waiting for it keeps a test from searching an area that
  // is still loading.
  await area.getByText('Connected', { exact: true }).waitFor();
  const search = area.getByRole('textbox');
  const button = (name: string | RegExp, within: Page | typeof area = page) =>
    within.getByRole('button', { name, exact: true });
  const toast = (text: string) => page.locator('.bw-toast', { hasText: text }).waitFor();
  return { service: app.service, page, area, search, button, toast, app };
}

/** Allows access on the provider's page, as the person would. Returns the link that leads back to the application. */
async function allowInBrowser({ service, running }: { service: { url: string }; running: RunningApp }) {
  // The app opens the browser some time after the click. Without this wait, there might be no
  // address to take below.
  await expect.poll(async () => (await running.control.opened()).length).toBeGreaterThan(0);
  const { target } = (await running.control.opened()).at(-1)!;
  const { pathname } = new URL(target);
  const answer = await fetch(service.url + pathname, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ allowed: true }),
  });
  return ((await answer.json()) as { link: string }).link;
}

test('an owner connects a module, allows another for the organisation and finds it in the search', async () => {
  const { service, page, area, search, button, toast, app: running } = await enter();

  await search.fill('requests');
  await button('Connect: Requests').click();
  await button('Sign in via browser').click();
  // The application learns only from the service's refusal that the person has to accept the privacy notice first.
  await consentTo(button('Accept and connect'));
  // Any web page could open this link, so it must not count as a successful sign-in.
  await running.control.openUrl('zavi-bolm://modules/tickets?status=ok');
  // The dialog must still be waiting after the foreign link; only the link returned by the
  // provider's page completes the connection.
  await page.getByText('Waiting for Requests').waitFor();
  await running.control.openUrl(await allowInBrowser({ service, running }));
  await toast('Requests is connected');
  // The next steps use the page behind the dialog, so it has to be gone first.
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await search.fill('marketplace');
  await area.getByText('Not allowed').click();
  await button('Allow in settings').click();
  const allow = page.getByRole('switch', { name: 'Allow Marketplace for the org' });
  await allow.click();
  await consentTo(button('Accept and enable'));
  await toast('Marketplace is enabled for the org');
  // The state is polled because the switch may settle a moment after the message appears.
  await expect.poll(() => allow.isChecked()).toBe(true);
  const mail = page.getByRole('switch', { name: 'Allow Harbour Mail for the org' });
  await mail.click();
  // Disallowing a module that agents use asks first and names them. Cancelling must leave the
  // switch on.
  await page.getByText(/will lose access: Nora and Bruno/).waitFor();
  await button('Cancel').click();
  await expect.poll(() => mail.isChecked()).toBe(true);
  // A retired module keeps its row, so that a second click doesn't hit the next module.
  const camera = page.getByRole('switch', { name: 'Allow Harbour camera for the org' });
  await camera.click();
  await toast('Harbour camera is disabled for the org');
  await expect.poll(() => camera.count()).toBe(1);
  await button('Go to modules').click();

  await page.keyboard.press('Control+k');
  await page.getByRole('combobox').fill('marketplace');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'Marketplace' }).waitFor();
  // The offer to connect shows that the permission given in the settings has reached the module's
  // own page.
  await button('Connect').waitFor();
});

test('a member can’t allow modules for the organisation, but can connect them in the personal space', async () => {
  const { page, area, search, button } = await enter('tom@example.com');
  await area.getByText('3 more modules are not allowed in Nordlicht Leuchten.').waitFor();
  await search.fill('marketplace');
  await area.getByText('Not allowed').click();
  await page.getByText(/^Not allowed in Nordlicht Leuchten. An admin/).waitFor();
  // A member sees the explanation but must not get the button that leads an owner to the settings.
  await expect.poll(() => button('Allow in settings').count()).toBe(0);

  await page.keyboard.press('Control+2');
  // Waits until the organisation's view is gone. Otherwise the checks below could still read the
  // old space and pass or fail for the wrong reason.
  await page.getByText('Marketplace').waitFor({ state: 'detached' });
  await page.locator('.sidebar').getByRole('button', { name: 'Modules' }).click();
  await area.getByText('Connected', { exact: true }).waitFor();
  // The search for `marketplace` must not carry over into the other space, where it would hide the
  // remaining modules.
  await expect.poll(() => search.inputValue()).toBe('');
  await expect.poll(() => area.getByText(/not allowed in/).count()).toBe(0);
  await button(/^Commerce/, area).click();
  await button('Connect: Marketplace').waitFor();
  await page.getByRole('tab', { name: 'MCP servers' }).click();
  await page.getByRole('tab', { name: 'Modules' }).click();
  // Going to the other tab and back must keep the chosen category, so the same module is still in
  // view.
  await button('Connect: Marketplace').waitFor();
});

test('quick changes to an agent’s tools are all saved, and a failed change is reverted', async () => {
  const { service, page, area, button } = await enter();
  await area.getByRole('button', { name: /^Harbour Mail/ }).click();
  await button('Nora').press('Enter');
  const column = page.locator('.agent-col');
  await button('Harbour Mail', column).click();
  await button('11 allowed', column).click();
  // The delay makes the three clicks overlap: later changes are made while earlier ones are still
  // being saved. A save that started from an outdated list would lose one of them.
  service.switches.set({ rules: [{ method: 'PUT', path: '/bolm/agents/*', delay: 150 }] });
  for (const tool of ['Search emails', 'Read an email', 'Send an email']) {
    await column.getByRole('switch', { name: tool }).click();
  }
  await page.getByText('Send an email off').waitFor();
  const mira = { user: 'u_mira', org: 'org_nordlicht' };
  // Reads the service's records on each call, so the same function serves before and after a
  // change.
  const mail = () =>
    service.service.modules.connections(mira, 'a_nora', 'en').find((m) => m.module_name === 'mail')!;
  // Keeps the names of blocked tools only, because an empty array adds nothing in `flatMap`. A
  // blocked `get_mail` beside an allowed tool gives just `get_mail`.
  const blocked = () => mail().tools.flatMap(({ name, blocked: off }) => (off ? name : []));
  expect(blocked()).toEqual(['search_mail', 'get_mail', 'send_mail']);

  // Just one save fails. Turning the module off and undoing it further down need normal responses
  // again.
  service.switches.set({
    rules: [{ method: 'PUT', path: '/bolm/agents/*', fail: { status: 500 }, times: 1 }],
  });
  await column.getByRole('switch', { name: 'Delete an email' }).click();
  await page.getByText(/^Saving failed/).waitFor();
  // The click turned the switch off, so being checked again means that the page took the failed
  // change back.
  await expect.poll(() => column.getByRole('switch', { name: 'Delete an email' }).isChecked()).toBe(true);

  await page.keyboard.press('Escape');
  await button('Turn off Harbour Mail for Nora', column).click();
  await button('Turn off').click();
  await page.getByText('Harbour Mail turned off').waitFor();
  await expect.poll(() => button('Harbour Mail', column).count()).toBe(0);
  await button('Undo').click();
  await button('Harbour Mail', column).waitFor();
  // The button returns in the page first; this confirms that the service has the module enabled
  // again too.
  await expect.poll(() => mail().enabled).toBe(true);
});
