/*
 * Tests the island, a separate window that shows what agents are doing, together with the
 * approvals, notifications and the stop shortcut connected to it. Most tests call `start`, which
 * stores the application in the shared `app`; `islandPage` then waits until the island is visible
 * and returns its page. `call` and `nora` send a tool request as an agent. For a command that
 * needs approval, their promise settles only after an answer, so the tests keep it, act on the
 * island or in the chat, and await it afterwards.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { agentAsks, startDevice } from './device';
import { consentTo, openChannel } from './person';

let app: RunningApp;

async function start(): Promise<Page> {
  const started = await startDevice();
  app = started.app;
  return started.page;
}

async function islandPage(): Promise<Page> {
  // A hidden window with the right title doesn't count, because its page could exist before the
  // island shows anything.
  const find = async () =>
    (await app.control.windows()).find(({ title, visible }) => visible && title === 'Zavi Bolm Island');
  await expect.poll(find).toBeTruthy();
  // Searches once more, since `expect.poll` waits for a match but doesn't return it.
  return app.page((await find())?.id);
}

/**
 * `runId` assigns a call to one run of the agent. The shortcut test repeats its IDs to reach the
 * runs that it has stopped.
 */
const call = (agent: string, tool: string, args = {}, runId?: string) =>
  agentAsks(app, agent, tool, args, runId);
const nora = (tool: string, args: object) => call('a_nora', tool, args);

test('an approval that is answered on the island or in the chat disappears from both', async () => {
  const page = await start();
  await openChannel(page, 'Nora');
  // A locator is resolved at each use, so `card` moves on to the newest approval when the next
  // command arrives.
  const card = page.locator('.os-approval').last();

  // Awaiting the request here would block the test, because the approval is given further down.
  const allowed = nora('os_run_command', { command: 'echo hallo', cwd: '/tmp' });
  const island = await islandPage();
  const asks = island.getByRole('status', { name: 'Nora fragt um Freigabe' });
  await asks.getByText('möchte einen Shell-Befehl ausführen').waitFor();
  await asks.getByText('Befehl: echo hallo').waitFor();
  await card.getByRole('button', { name: 'Erlauben' }).waitFor();
  await consentTo(asks.getByRole('button', { name: 'Erlauben' }));
  await expect(allowed).resolves.toMatchObject({ result: { stdout: 'hallo\n' } });
  await card.getByRole('button', { name: 'Erlauben' }).waitFor({ state: 'detached' });
  await asks.waitFor({ state: 'detached' });

  const declined = nora('os_run_command', { command: 'echo nein' });
  await asks.getByText('Befehl: echo nein').waitFor();
  await consentTo(card.getByRole('button', { name: 'Ablehnen' }));
  await expect(declined).resolves.toMatchObject({ error: expect.stringContaining('abgelehnt') });
  await asks.waitFor({ state: 'detached' });

  // Deleting the message with the approval card withdraws the agent's request.
  const withdrawn = nora('os_run_command', { command: 'echo weg' });
  await asks.getByText('Befehl: echo weg').waitFor();
  const { talk, world } = app.service.service;
  // The earlier commands asked for approval too. A map keeps its insertion order, so `findLast`
  // picks the message that was added last, which belongs to `echo weg`.
  talk.remove([...world.messageById.values()].findLast(({ meta }) => meta?.kind === 'os_approval')!);
  await asks.waitFor({ state: 'detached' });
  await expect(withdrawn).resolves.toHaveProperty('error');
});

test('beside a notch, the closed island is on the side that the menus and icons leave free', async () => {
  const programs = mkdtempSync(join(tmpdir(), 'bolm-notch-'));
  // Writes an executable script that prints a fixed answer. A second call with the same name
  // replaces that answer for the next time the program runs.
  const prints = (program: string, answer: object) =>
    writeFileSync(join(programs, program), `#!/bin/sh\necho '${JSON.stringify(answer)}'`, { mode: 0o755 });
  const room = (left: number, right: number) =>
    prints('screen-info', { displays: [{ room: { left, right } }] });
  // The notch is 848 − 664 = 184 wide and leaves 664 on the left and 1512 − 848 = 664 on the
  // right. With equal space beside it, the side depends on the `room` values alone.
  prints('osascript', { w: 1512, h: 982, notch: { left: 664, right: 848, height: 32 } });
  room(300, 0);
  // The folder comes first in `PATH`, so the scripts win over installed programs of the same name.
  const env = { ZAVI_BOLM_HELPERS: programs, PATH: `${programs}:${process.env.PATH}` };
  app = (await startDevice('darwin', env)).app;
  await app.control.setDisplays([{ bounds: { x: 0, y: 0, width: 1512, height: 982 } }]);
  const island = await islandPage();
  await island.locator('.isl-wing.lead zavi-critter').waitFor();
  // The new answer must be in place before the window loses the focus, so that a measurement made
  // at that moment already sees the free space on the right.
  room(0, 300);
  await app.control.blurWindow();
  await island.locator('.isl-wing.trail zavi-critter').waitFor();
  rmSync(programs, { recursive: true });
});

test('a shortcut stops all agents, and is released once no agent uses this computer', async () => {
  await start();
  const stopKey = () => app.control.pressEverywhere({ key: '.', code: 'Period', alt: true, meta: true });
  // The shortcut isn't taken yet, because no agent has used this computer.
  await expect(stopKey()).resolves.toBe(false);
  await call('a_nora', 'os_system_info', {}, 'run1');
  await call('a_mats', 'os_system_info', {}, 'run2');
  // Each poll presses the keys again until the shortcut is taken. The press that returns `true` is
  // also the one that stops the agents.
  await expect.poll(stopKey).toBe(true);
  const stopped = () =>
    app.service.requests.filter(({ path }) => /^\/bolm\/agents\/a_(nora|mats)\/stop$/.test(path)).length;
  await expect.poll(stopped).toBe(2);
  const refused = { error: expect.stringContaining('angehalten') };
  // The run is the same as before the stop, so this shows that a stopped run can't simply carry on
  // with another call.
  await expect.poll(() => call('a_nora', 'os_system_info', {}, 'run1')).toMatchObject(refused);
  await expect.poll(() => call('a_mats', 'os_system_info', {}, 'run2')).toMatchObject(refused);
  await expect.poll(stopKey).toBe(false);
});

test('the island can stop an agent that doesn’t use this computer, and opens the chat of a waiting one', async () => {
  const page = await start();
  const busy = { line: null, startedAt: null, channelId: null, orgId: null, threadRootId: null };
  // Reports the agents directly to the overlay, without a tool call, so neither of them counts as
  // using this computer.
  await page.evaluate(
    (agents) => window.bolmBridge?.overlay.islandAgents(agents),
    [
      { ...busy, id: 'a_nora', name: 'Nora', mood: 'working' as const },
      { ...busy, id: 'a_mats', name: 'Mats', mood: 'waiting' as const },
    ],
  );
  const island = await islandPage();
  await island.getByRole('status', { name: '2 Agents aktiv' }).click();
  await island.getByRole('button', { name: 'Nora anhalten' }).click();
  await expect.poll(() => app.service.requests.map(({ path }) => path)).toContain('/bolm/agents/a_nora/stop');
  await island.getByRole('button', { name: 'Antworten' }).click();
  // `page` is the main window: the button on the island has to open the chat there.
  await page.getByRole('heading', { name: 'Mats' }).waitFor();
});

test('notifications and the island open conversations of the personal space', async () => {
  const page = await start();
  // The personal space has no organisation, so its conversation is the direct one whose `org_id`
  // is null.
  const home = [...app.service.state.channels.values()].find(
    ({ kind, org_id, members }) =>
      kind === 'dm' && org_id === null && members.some(({ id }) => id === 'u_mira'),
  )!;
  // `asks` separates a waiting agent from a finished one, which the island announces with
  // different texts.
  const notify = (agentId?: string, asks?: boolean) =>
    page.evaluate((request) => window.bolmBridge?.notify(request), {
      channelId: home.id,
      orgId: null,
      agentId,
      name: 'Ada',
      body: 'Fertig',
      asks,
    });
  const context = () => page.locator('.d1-orgbtn b').textContent();
  const arrive = async () => {
    await page.getByRole('heading', { name: home.name }).waitFor();
    await expect.poll(context).toBe('Persönlich');
  };
  await notify();
  await app.control.pressNotification();
  await arrive();
  // Switches to an organisation first. Otherwise the second `arrive` would succeed without any
  // change.
  await page.keyboard.press('Control+2');
  await expect.poll(context).toBe('Riverside Rowing Club');

  await app.control.minimizeWindow();
  await notify('a_home', true);
  const island = await islandPage();
  await island.getByRole('status', { name: 'Ada wartet auf dich' }).waitFor();
  await notify('a_home');
  await island.getByRole('status', { name: 'Ada ist fertig' }).click();
  await arrive();
});
