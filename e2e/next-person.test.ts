/*
 * Lets two people use the app in turn on one profile folder and compares what each of them finds.
 * Tom starts with prepared files, changes settings and signs out; Mira must then see defaults, and
 * Tom must get his state back on his return. Finally he deletes his account, after which the files
 * and the page's storage are searched for traces of him. The helpers share the variable `page`,
 * which `enter` renews at each sign-in, so they act on the current page.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { agentAsks } from './device';
import { openChannel, signIn } from './person';

const profile = mkdtempSync(join(tmpdir(), 'bolm-e2e-'));
const folder = join(profile, '.config', 'zavi-bolm-dev');
let app: RunningApp | undefined;
// The app has to close before the folder is deleted, since it could otherwise still write there.
afterEach(async () => {
  await app?.close();
  rmSync(profile, { recursive: true, force: true, maxRetries: 10 });
});

test('two people who share a computer don’t see each other’s permissions and data', async () => {
  mkdirSync(folder, { recursive: true });
  // The prepared values contain `Toms`, the word that the last search looks for, so a leftover
  // from any of these files is found.
  const link = { enabled: true, account: 'Toms 1Password', vaults: [{ id: 'v', title: 'Toms Tresor' }] };
  writeFileSync(join(folder, 'onepassword.json'), JSON.stringify({ ...link, ownerUserId: 'u_tom' }));
  const saved = { path: '/home/Toms.pdf', at: new Date().toISOString(), name: 'Toms.pdf' };
  writeFileSync(join(folder, 'downloads.json'), JSON.stringify({ saved: { m1: saved } }));
  writeFileSync(join(folder, 'attachment-saves.json'), JSON.stringify({ '/a1': '/home/Toms.pdf' }));
  const running = await startApp({ profile, env: { ZAVI_BOLM_OS_PLATFORM: 'darwin' } });
  app = running;
  let page = await app.page();
  const enter = async (name: 'tom' | 'mira') => {
    await signIn(running, `${name}@example.com`);
    page = await running.page();
    await page.locator('.sidebar').waitFor();
  };
  const leave = async () => {
    await page.evaluate(() => window.bolmBridge?.logout());
    await page.locator('input[type=password]').waitFor();
  };
  // Condenses several answers of the bridge into one plain record, so that a single comparison
  // covers the permissions, the log, the servers and 1Password.
  const here = () =>
    page.evaluate(async () => {
      const { device, mcpLocal, onePassword } = window.bolmBridge!;
      const { enabled, level } = await device.get();
      const log = (await device.audit()).map(({ tool }) => tool);
      const servers = (await mcpLocal.get()).servers.map(({ name }) => name);
      const { account, vaults } = await onePassword.get();
      return { enabled, level, log, servers, onePassword: [account, ...vaults.map(({ title }) => title)] };
    });
  // The order matters: the page first prepares a link, the service registers the server under it
  // and returns an id, and the page then saves the address and key under this id.
  const addServer = async (user: string, name: string) => {
    const { linkId } = await page.evaluate(() => window.bolmBridge!.mcpLocal.prepare());
    const { id } = running.service.service.mcp.addLocal({ user, org: null }, linkId, name, []);
    const draft = { name, url: 'http://127.0.0.1:9/mcp', headers: { Authorization: 'key' } };
    await page.evaluate((server) => window.bolmBridge!.mcpLocal.save(server), { id, draft });
  };
  const looksAround = (userId: string) =>
    agentAsks(running, 'a_nora', 'os_system_info', {}, undefined, userId);
  // Waits until the device is online, because an agent's request can only be carried out then.
  const switchOn = async () => {
    await page.evaluate(() => window.bolmBridge?.device.setEnabled(true));
    await expect
      .poll(() => page.evaluate(async () => (await window.bolmBridge!.device.get()).status))
      .toBe('online');
  };

  // A cached attachment is placed here before Tom signs in. It must be gone as soon as he has
  // signed out.
  const read = join(folder, 'attachment-cache', 'a1');
  mkdirSync(read, { recursive: true });
  await enter('tom');
  await switchOn();
  await page.evaluate(() => window.bolmBridge?.device.setLevel('autonomous'));
  await looksAround('u_tom');
  await addServer('u_tom', 'Toms Haus');
  const toms = {
    enabled: true,
    level: 'autonomous',
    log: ['os_system_info'],
    servers: ['Toms Haus'],
    onePassword: ['Toms 1Password', 'Toms Tresor'],
  };
  // This same object is compared again on Tom's return. His log must then still have one entry,
  // although Mira's agent has used the device in between.
  await expect(here()).resolves.toEqual(toms);
  await openChannel(page, 'Nora');
  // The draft is left unsent, so it is one more piece of Tom's data that has to disappear with his
  // account.
  await page.locator('.composer [contenteditable], .composer textarea').first().fill('Toms Entwurf');
  await leave();
  expect(existsSync(read)).toBe(false);

  await enter('mira');
  const nothing = { enabled: false, level: 'semi-auto', log: [], servers: [], onePassword: [''] };
  await expect(here()).resolves.toEqual(nothing);
  await switchOn();
  await addServer('u_mira', 'Miras Haus');
  await looksAround('u_mira');
  await leave();

  await enter('tom');
  await expect(here()).resolves.toEqual(toms);

  await page.keyboard.press('Control+,');
  await page.locator('[data-section=account]').click();
  await page.getByRole('button', { name: 'Mehr zum Konto' }).click();
  await page.getByRole('menuitem', { name: 'Konto löschen' }).click();
  const question = page.getByRole('alertdialog');
  await question.getByRole('textbox').fill('tom@example.com');
  await question.getByRole('button', { name: 'Konto endgültig löschen' }).click();
  await page.locator('input[type=password]').waitFor();

  // Reads all JSON files at the top of the folder except `tour.json`. The page's local storage is
  // added to the same list, so one pattern checks both places.
  const stored = readdirSync(folder)
    .filter((name) => name.endsWith('.json') && name !== 'tour.json')
    .map((name) => readFileSync(join(folder, name), 'utf8'));
  stored.push(await page.evaluate(() => JSON.stringify(localStorage)));
  // Tom's id may remain only where `": false` follows directly. `"u_tom": false` passes, while
  // `"u_tom": true` or the id as a value fails.
  expect(stored.join()).not.toMatch(/Toms|u_tom(?!": false)/);
  await enter('mira');
  // Deleting Tom's account must not touch Mira's data: her switch, her log and her server are as
  // she left them.
  await expect(here()).resolves.toEqual({
    enabled: true,
    level: 'semi-auto',
    log: ['os_system_info'],
    servers: ['Miras Haus'],
    onePassword: [''],
  });
});
