import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { DeviceSettingsView } from '@shared/bolm-bridge';
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { consentTo, openChannel, signIn } from './person';

let app: RunningApp;
afterEach(() => app.close());

async function startDevice(
  env?: Record<string, string>,
): Promise<{ page: Page; device: DeviceSettingsView }> {
  app = await startApp({ env });
  await signIn(app);
  const page = await app.page();
  await page.locator('.sidebar').waitFor();
  await page.evaluate(() => window.bolmBridge?.device?.setEnabled(true));
  const get = () => page.evaluate(() => window.bolmBridge!.device!.get());
  await expect.poll(async () => (await get()).status).toMatch(/online|unsupported/);
  return { page, device: await get() };
}

const nora = (tool: string, args: object) =>
  app.service.devices.call({
    agent: { ...app.service.state.agents.get('a_nora')!, os_access: 'control' },
    userId: 'u_mira',
    tool,
    args,
  });

test('a command waits for the person in the chat, who allows or declines it', async () => {
  const { page } = await startDevice({ ZAVI_BOLM_OS_PLATFORM: 'darwin' });
  await openChannel(page, 'Nora');
  const card = page.locator('.os-approval').last();

  const allowed = nora('os_run_command', { command: 'echo hallo', cwd: '/tmp' });
  await card.getByText('Befehl: echo hallo').waitFor();
  await consentTo(card.getByRole('button', { name: 'Erlauben' }));
  await expect(allowed).resolves.toMatchObject({ result: { stdout: 'hallo\n', exitCode: 0 } });

  const declined = nora('os_run_command', { command: 'echo nein' });
  await card.getByText('Befehl: echo nein').waitFor();
  await card.getByRole('button', { name: 'Ablehnen' }).focus();
  await page.waitForTimeout(800);
  await page.keyboard.press('Enter');
  await expect(declined).resolves.toMatchObject({ error: expect.stringContaining('abgelehnt') });

  const file = join(app.profile, 'notes.txt');
  writeFileSync(file, 'Milch, Brot');
  const read = nora('os_read_file', { path: file });
  await card.getByText(file).waitFor();
  await consentTo(card.getByRole('button', { name: 'Erlauben' }));
  await expect(read).resolves.toMatchObject({ result: { path: file, content: 'Milch, Brot' } });

  // Keys are out of reach without anyone being asked.
  await expect(nora('os_read_file', { path: '~/.ssh/config' })).resolves.toMatchObject({
    error: expect.stringContaining('Gesperrt'),
  });
  const log = await page.evaluate(() => window.bolmBridge!.device!.audit());
  expect(log.map(({ tool, approvalMethod }) => [tool, approvalMethod])).toEqual([
    ['os_read_file', 'blocked'],
    ['os_read_file', 'user'],
    ['os_run_command', 'denied'],
    ['os_run_command', 'user'],
  ]);

  const open = nora('os_run_command', { command: 'echo zu spät' });
  await card.getByText('Befehl: echo zu spät').waitFor();
  await page.evaluate(() => window.bolmBridge?.device?.setEnabled(false));
  await expect(open).resolves.toMatchObject({ error: expect.stringContaining('ausgeschaltet') });
  await card.getByRole('button', { name: 'Erlauben' }).waitFor({ state: 'detached' });
});

test('Linux says that agents can do nothing here', async () => {
  const { device } = await startDevice();
  expect(device).toMatchObject({ supported: false, status: 'unsupported' });
  expect(app.service.devices.of('u_mira')).toEqual([]);
});
