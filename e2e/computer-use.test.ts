/*
 * Lets an agent ask for commands and files on this computer and answers its requests in the chat
 * as the person would. A request stays an open promise while the test finds its card and presses a
 * button, and its result then shows what the agent was told. The tests also cover requests that
 * end without an answer, a clock that is wrong and a system where the feature isn't supported.
 * Each test must set the shared app before it calls the helper that asks.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { RunningApp } from './app';
import { agentAsks, startDevice } from './device';
import { consentTo, openChannel } from './person';

let app: RunningApp;

const nora = (tool: string, args: object) => agentAsks(app, 'a_nora', tool, args);

test('a command waits in the chat until the person allows or declines it', async () => {
  const started = await startDevice();
  app = started.app;
  const { page } = started;
  await openChannel(page, 'Nora');
  // The locator is looked up anew on each use, so it follows the newest card as further requests
  // arrive.
  const card = page.locator('.os-approval').last();

  // Not awaited yet, because the promise only settles after the click below.
  const allowed = nora('os_run_command', { command: 'echo hallo', cwd: '/tmp' });
  await card.getByText('Befehl: echo hallo').waitFor();
  await consentTo(card.getByRole('button', { name: 'Erlauben' }));
  await expect(allowed).resolves.toMatchObject({ result: { stdout: 'hallo\n', exitCode: 0 } });

  // The approval card appears immediately, but the service's response to the application arrives too late.
  app.service.switches.set({
    rules: [{ method: 'POST', path: '/bolm/os/approvals', late: 20_000, times: 1 }],
  });
  const declined = nora('os_run_command', { command: 'echo nein' });
  await card.getByText('Befehl: echo nein').waitFor();
  await consentTo(card.getByRole('button', { name: 'Ablehnen' }), 'Enter');
  await expect(declined).resolves.toMatchObject({ error: expect.stringContaining('abgelehnt') });

  const file = join(app.profile, 'notes.txt');
  writeFileSync(file, 'Milch, Brot');
  const read = nora('os_read_file', { path: file });
  await card.getByText(file).waitFor();
  await consentTo(card.getByRole('button', { name: 'Erlauben' }));
  await expect(read).resolves.toMatchObject({ result: { path: file, content: 'Milch, Brot' } });

  // Files with SSH keys and settings are blocked without asking the person.
  await expect(nora('os_read_file', { path: '~/.ssh/config' })).resolves.toMatchObject({
    error: expect.stringContaining('Gesperrt'),
  });
  const log = await page.evaluate(() => window.bolmBridge!.device!.audit());
  // The log lists the newest entry first, so the blocked file comes before the command that was
  // allowed at the start.
  expect(log.map(({ tool, approvalMethod }) => [tool, approvalMethod])).toEqual([
    ['os_read_file', 'blocked'],
    ['os_read_file', 'user'],
    ['os_run_command', 'denied'],
    ['os_run_command', 'user'],
  ]);

  const open = nora('os_run_command', { command: 'echo zu spät' });
  await card.getByText('Befehl: echo zu spät').waitFor();
  // Switching the feature off must end a request that is still waiting, and take its button away.
  await page.evaluate(() => window.bolmBridge?.device?.setEnabled(false));
  await expect(open).resolves.toMatchObject({ error: expect.stringContaining('ausgeschaltet') });
  await card.getByRole('button', { name: 'Erlauben' }).waitFor({ state: 'detached' });
});

test('an approval doesn’t expire early if this computer’s clock is ten minutes ahead', async () => {
  const now = Date.now() - 600_000;
  // Only Date is replaced, and it keeps running from ten minutes ago. Timers stay real, so waiting
  // still works. It has to happen before the app starts.
  vi.useFakeTimers({ toFake: ['Date'], now, shouldAdvanceTime: true });
  try {
    const started = await startDevice();
    app = started.app;
    await openChannel(started.page, 'Nora');
    const outcome = nora('os_run_command', { command: 'echo hallo', cwd: '/tmp' });
    const card = started.page.locator('.os-approval').last();
    await consentTo(card.getByRole('button', { name: 'Erlauben' }));
    await expect(outcome).resolves.toMatchObject({ result: { stdout: 'hallo\n' } });
  } finally {
    // Runs after a failure too, or later tests would keep the old time.
    vi.useRealTimers();
  }
});

test('on Linux, the application reports that agents can’t use this computer', async () => {
  const started = await startDevice('linux');
  app = started.app;
  const device = await started.device();
  expect(device).toMatchObject({ supported: false, status: 'unsupported' });
  expect(app.service.devices.of('u_mira')).toEqual([]);
});
