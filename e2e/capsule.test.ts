/*
 * Checks the small window that shows which agents are working on the device and lets the person
 * stop them. Each test starts its own application, lets agents request tools through ask(), and
 * then compares three views: the window as the application placed it, the content of its page, and
 * the answers that the agents receive. The simulated cursor and Playwright's mouse are separate,
 * so dragging needs both.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { agentAsks, startDevice } from './device';

let app: RunningApp;

/**
 * The answer to a run that the person has stopped. The word in the error distinguishes it from
 * other failures.
 */
const REFUSED = { error: expect.stringContaining('angehalten') };
/**
 * The place to which the capsule returns. Its middle is at x = 780 + 360 / 2 = 960.
 */
const PLACE = { x: 780, y: 0, width: 360, height: 64 };

async function start(): Promise<Page> {
  const started = await startDevice('win32');
  app = started.app;
  return started.page;
}

/**
 * Requests with the same run id count as steps of one run, so two of them for run1 show "Schritt
 * 2".
 */
const ask = (agent: string, runId: string, tool: string, args = {}) =>
  agentAsks(app, agent, tool, args, runId);

const capsuleWindow = async () =>
  (await app.control.windows()).find(({ url }) => url.endsWith('capsule.html'));

test('the capsule shows the agents at work, and a run that is stopped there stays stopped', async () => {
  const main = await start();
  await expect(ask('a_nora', 'run1', 'os_system_info')).resolves.toHaveProperty('result');
  await expect(ask('a_nora', 'run1', 'os_system_info')).resolves.toHaveProperty('result');
  // Not awaited, because the command waits for the person's approval and is answered only when the
  // run is stopped.
  const waiting = ask('a_mats', 'run2', 'os_run_command', { command: 'echo geheim' });
  await expect.poll(capsuleWindow).toMatchObject({ visible: true, bounds: PLACE, focused: false });
  const { id } = (await capsuleWindow())!;
  const capsule = await app.page(id);
  await capsule.getByText('2 Agents arbeiten').waitFor();
  await capsule.getByRole('button', { name: 'Alle zeigen' }).click();
  const rows = capsule.locator('.ov-list .ov-row');
  await expect
    .poll(() => rows.allInnerTexts())
    .toEqual([
      expect.stringMatching(/^Nora\nSchritt 2 · 0:\d\d\nschaut auf die Systemdaten$/),
      expect.stringMatching(/^Mats\nSchritt 1 · 0:\d\d\nwartet auf deine Freigabe$/),
    ]);
  // The capsule lies above other windows, so it names the kind of work but never the command
  // itself.
  await expect(capsule.content()).resolves.not.toContain('geheim');
  // The capsule's page must have no bridge to the application process except its own.
  await expect(
    capsule.evaluate(() => Object.keys(window).filter((name) => name.startsWith('bolm'))),
  ).resolves.toEqual(['bolmOverlay']);

  // Clicks outside the capsule's visible area reach the windows behind it.
  const passes = async () => (await capsuleWindow())?.asked.ignoreMouseEvents;
  await app.control.moveCursor({ x: 960, y: 40 });
  await expect.poll(passes).toMatchObject({ ignore: false });
  // x = 700 is left of the capsule, which begins at 780.
  await app.control.moveCursor({ x: 700, y: 40 });
  await expect.poll(passes).toMatchObject({ ignore: true });

  await capsule.getByRole('button', { name: 'Mats anhalten', exact: true }).click();
  await rows.getByText('angehalten').waitFor();
  await expect(waiting).resolves.toHaveProperty('error');
  expect(app.service.requests.filter(({ path }) => path === '/bolm/agents/a_mats/stop')).toHaveLength(1);
  await expect(ask('a_mats', 'run2', 'os_system_info')).resolves.toMatchObject(REFUSED);
  // After this time the row has disappeared, but the run must still be refused. The new id run3 is
  // accepted, so stopping applies to a run and not to the agent.
  await main.waitForTimeout(5000);
  await expect(capsule.getByText('Mats').count()).resolves.toBe(0);
  await expect(ask('a_mats', 'run2', 'os_system_info')).resolves.toMatchObject(REFUSED);
  await expect(ask('a_mats', 'run3', 'os_system_info')).resolves.toHaveProperty('result');
});

test('the capsule can be dragged, minimised, expanded and sent back to its place', async () => {
  await start();
  await ask('a_nora', 'run1', 'os_system_info');
  await expect.poll(capsuleWindow).toMatchObject({ visible: true });
  const capsule = await app.page((await capsuleWindow())!.id);
  const name = capsule.getByText('Nora');
  await name.waitFor();
  const place = async () => (await capsuleWindow())?.bounds;

  // Grips the capsule 80 to the right of and 20 below its corner at (780, 0). Moving the cursor to
  // (360, 620) must therefore put the corner at (280, 600).
  await app.control.moveCursor({ x: 860, y: 20 });
  await name.hover();
  await capsule.mouse.down();
  // The application reads the pointer's position only after the page has reported the pressed mouse button.
  await capsule.waitForTimeout(200);
  await app.control.moveCursor({ x: 360, y: 620 });
  await expect.poll(place).toEqual({ ...PLACE, x: 280, y: 600 });
  await capsule.mouse.up();
  await app.control.moveCursor({ x: 1800, y: 900 });
  // Once this is reported, the application has processed the new cursor position, so a window that
  // still followed it would have moved.
  await expect
    .poll(async () => (await capsuleWindow())?.asked.ignoreMouseEvents)
    .toMatchObject({ ignore: true });
  await expect(place()).resolves.toEqual({ ...PLACE, x: 280, y: 600 });

  await name.hover();
  await capsule.getByRole('button', { name: 'Verkleinern' }).click();
  // Shrinking keeps the middle: 280 + 180 = 460, and 460 - 76 / 2 = 422.
  await expect.poll(place).toEqual({ x: 422, y: 600, width: 76, height: 34 });
  await capsule.getByRole('button', { name: 'Aufklappen' }).click();
  await name.hover();
  await capsule.getByRole('button', { name: 'Zurück an die Insel' }).click();
  await expect.poll(place).toEqual(PLACE);
});
