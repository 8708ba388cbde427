/*
 * Drives the desktop app through adding MCP servers, one local and one remote, and checks both
 * what the page shows and what the service can reach. Both tests begin with `enter`, which signs
 * in, opens the MCP servers tab and returns locators plus the service's own `mcp` object. The
 * local test talks to a real server on the loopback address. It is held in `small`, so the
 * clean-up after each test closes whichever instance was assigned last. The remote test plays the
 * browser's part by answering the addresses that the app has opened.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { type SmallServer, startSmallServer } from '../src/main/integrations/mcp/testing/small-server';
import { consentTo, startSignedIn } from './person';

let small: SmallServer | undefined;
// The optional chain covers tests that never started a server. The catch covers a server that is
// already closed, because `small` keeps its value after a test.
afterEach(() => small?.close().catch(() => {}));

async function enter() {
  const { app, page } = await startSignedIn({ locale: 'en-US' });
  await page.locator('.sidebar').getByRole('button', { name: 'Modules' }).click();
  await page.getByRole('tab', { name: 'MCP servers' }).click();
  // Playwright applies `exact` to string names only; a regular expression has to bring its own
  // anchors. Without `within`, the whole page is searched.
  const button = (name: string | RegExp, within: Page | ReturnType<Page['getByRole']> = page) =>
    within.getByRole('button', { name, exact: true });
  const dialog = page.getByRole('dialog');
  const add = async (address: string) => {
    await button('Add your own MCP server').click();
    await dialog.getByRole('textbox', { name: 'Address' }).fill(address);
  };
  const { mcp } = app.service.service;
  return { app, page, button, dialog, add, mcp };
}

test('an agent can use a local MCP server, which reconnects after an outage and after a restart', async () => {
  small = await startSmallServer();
  // The first attempt is sent without a key, so this makes the dialog ask for one. The text typed
  // there later must equal this value, including the `Bearer` prefix.
  small.unkind.key = 'Bearer right-key';
  const { app: running, page, button, dialog, add, mcp } = await enter();
  await add(`127.0.0.1:${small.port}/mcp`);
  await button('Test and add').click();
  await dialog.getByText('The server wants a key.').waitFor();
  await dialog.getByRole('radio', { name: 'Key' }).click();
  await dialog.getByRole('textbox', { name: 'Key', exact: true }).fill('Bearer right-key');
  await page.keyboard.press('Enter');

  await page.getByRole('heading', { name: 'Which agents may use Kleiner Server?' }).waitFor();
  await button('None').click();
  await page.getByRole('checkbox', { name: /^Nora/ }).press('Space');
  await consentTo(button('Apply'));
  await page.getByText('1 agent now uses Kleiner Server').waitFor();

  // The service lists servers per person, so all users are searched for the first local one. Its
  // id stays valid for the outage, the restart and the removal below.
  const id = [...running.service.state.users.values()]
    .flatMap((user) => mcp.list({ user: user.id, org: 'org_nordlicht' }))
    .find(({ location }) => location === 'local')!.id;
  await expect(mcp.call(id, 'write')).resolves.toMatchObject({ ok: true, content: [{ text: 'fine' }] });

  const row = (status: string) => button(`Kleiner Server: ${status}`);
  await row('Connected').waitFor();
  // The port has to be read before closing and used again, because the app saved the address with
  // this port. A server on another port would stay unreachable for it.
  const { port } = small;
  await small.close();
  await expect(mcp.call(id, 'write')).resolves.toMatchObject({ ok: false, error_code: 'not_running' });
  await row('Not reachable').waitFor();
  small = await startSmallServer(port);
  await row('Connected').waitFor();

  // The server's access key is kept over a restart, and the page never receives it.
  small.unkind.key = 'Bearer right-key';
  await running.restart();
  const again = await running.page();
  // The app connects again in its own time after the restart, so early calls may fail and are
  // repeated.
  await expect.poll(async () => (await mcp.call(id, 'read')).ok).toBe(true);
  const state = await again.evaluate(() => window.bolmBridge?.mcpLocal.get());
  // The header's name proves that the saved entry is really in the answer. Without this check, an
  // empty state would also pass the next one.
  expect(JSON.stringify(state)).toContain('Authorization');
  expect(JSON.stringify(state)).not.toContain('right-key');

  // Removes the server as if the person did it on another device.
  mcp.remove({ user: 'u_mira', org: 'org_nordlicht' }, id);
  const here = () => again.evaluate(async () => (await window.bolmBridge?.mcpLocal.get())?.servers);
  await expect.poll(here).toEqual([]);
});

test('a remote MCP server is allowed in the browser, and its dialog doesn’t reopen once closed', async () => {
  const { app: running, page, button, dialog, add } = await enter();
  // Confirms access at the address opened last and returns the link that leads back to the app.
  const allow = async () => {
    const { target } = (await running.control.opened()).at(-1)!;
    const headers = { 'content-type': 'application/json' };
    const answer = await fetch(target, { method: 'POST', headers, body: '{"allowed":true}' });
    return ((await answer.json()) as { link: string }).link;
  };
  await add('https://oauth.example.com/mcp');
  await button('Sign in in the browser').click();
  await dialog.getByText('Waiting for example').waitFor();
  // A link with a success status that didn't come out of the sign-in must leave the dialog
  // waiting.
  await running.control.openUrl('zavi-bolm://mcp/anything?status=ok');
  await dialog.getByText('Waiting for example').waitFor();
  await running.control.openUrl(await allow());
  await page.getByRole('heading', { name: 'Which agents may use example?' }).waitFor();
  await button('Later').click();

  // The delay keeps the request pending, so that Escape closes the dialog before the response
  // arrives. Afterwards the server must be listed once and the dialog must stay closed.
  running.service.switches.set({ rules: [{ method: 'POST', path: '/bolm/mcp-servers', delay: 600 }] });
  await add('https://open.example.com/mcp');
  await dialog.getByText('Reachable.').waitFor();
  await button('Connect', dialog).click();
  await page.keyboard.press('Escape');
  await expect.poll(() => page.getByText('open.example.com').count()).toBe(1);
  await expect.poll(() => dialog.count()).toBe(0);
});
