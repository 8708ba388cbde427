/*
 * Follows a person through long tasks and restarts the application in the middle of them, to check
 * that nothing is lost, repeated or left running. The tests act on the page and in the small
 * windows, then compare what is shown with the state the service holds. A restart ends the old
 * page, so the shared variable must be set again from the helper's result before the test goes on.
 */
import { appendFileSync, copyFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { babble } from 'service-standin/speech/babble';
import { expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { agentAsks } from './device';
import { consentTo, openChannel, PASSWORD, startSignedIn } from './person';

let app: RunningApp;
let page: Page;

async function workspace(): Promise<Page> {
  const page = await app.page();
  await page.locator('.sidebar').waitFor();
  return page;
}

/**
 * Returns the page of the new run. Locators made from the earlier page don't work any more, so
 * callers that continue on the page must build theirs again.
 */
async function quitAndReturn(): Promise<Page> {
  await app.restart();
  return workspace();
}

/**
 * Gives undefined for a hidden window as well as for a missing one, so waiting for undefined means
 * that the person no longer sees it.
 */
const openWindow = async (name: string) =>
  (await app.control.windows()).find(({ url, visible }) => visible && url.endsWith(`${name}.html`));

/**
 * Small windows open some time after the action that causes them. The polling makes sure that the
 * second lookup finds the window whose id is needed.
 */
async function smallWindow(name: string): Promise<Page> {
  await expect.poll(() => openWindow(name)).toBeTruthy();
  return app.page((await openWindow(name))!.id);
}

/**
 * Compares the whole content, so a message that was sent twice gives two entries and a lost one
 * gives none.
 */
const said = (text: string) =>
  [...app.service.state.messageById.values()].filter(({ content }) => content === text);

test('a person signs up by keyboard, creates an agent and stops its work, with restarts in between', async () => {
  app = await startApp({ locale: 'en-GB', firstTime: true, env: { ZAVI_BOLM_OS_PLATFORM: 'darwin' } });
  page = await app.page();
  await page.getByRole('button', { name: 'Create account' }).press('Enter');
  await page.getByLabel('Name').pressSequentially('Karla Neu');
  await page.getByLabel('Email').fill('karla@example.com');
  // Without the exact match, every label that merely contains the word would be found too.
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  // Space toggles a box, so this relies on all of them being empty at first.
  for (const box of await page.getByRole('checkbox').all()) await box.press('Space');
  await page.getByRole('button', { name: 'Create account' }).press('Enter');
  await page.getByRole('heading', { name: 'Confirm your email address' }).waitFor();
  // Nothing is clicked before typing, so the code's field must have the focus by itself. The same
  // holds for the keys pressed in the next steps.
  await page.keyboard.type('123456');
  page = await workspace();
  await page.getByRole('radio', { name: /^With my team/, checked: true }).press('ArrowUp');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'What should your first agent do?' }).waitFor();
  await page.keyboard.press('ArrowDown');
  await page.getByRole('radio', { name: /^Errors/, checked: true }).press('Enter');
  await page.getByLabel('Name', { exact: true }).fill('Wilma');
  await page.keyboard.press('Enter');
  // After the agent is created, the focus must be on this text, so that the keyboard and screen
  // readers continue from the new step.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.textContent))
    .toBe('Wilma needs a module');
  await page.getByRole('button', { name: 'Next' }).press('Enter');
  await page.getByRole('button', { name: 'Write my own' }).press('Enter');
  await page.locator('main textarea').fill('Hello Wilma');
  await page.keyboard.press('Enter');
  const tour = page.getByRole('dialog', { name: 'Tour of Zavi Bolm' });
  await tour.getByRole('button', { name: 'Skip' }).press('Enter');
  await tour.waitFor({ state: 'detached' });

  await page.locator('main textarea').fill('Please take a screenshot');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Allow' }).waitFor();
  // Leaves a draft in the field while the agent's question is still open. Both must be there again
  // after the restart.
  await page.locator('main textarea').fill('Half-wr');
  page = await quitAndReturn();
  await consentTo(page.getByRole('button', { name: 'Allow' }));
  await page.getByText('I had a look and found everything').waitFor();
  await expect.poll(() => page.locator('main textarea').inputValue()).toBe('Half-wr');
  // The restart happened before the question was answered, and must not have sent the request a
  // second time.
  expect(said('Please take a screenshot')).toHaveLength(1);

  const wilma = [...app.service.state.agents.values()].find(({ name }) => name === 'Wilma')!;
  const karla = app.service.state.userByEmail('karla@example.com')!;
  // The promise settles only when the command is over, so the tests keep it and await it later. A
  // command of 60 seconds leaves enough time to stop it by hand or by quitting.
  const wait = (runId: string) =>
    agentAsks(app, wilma.id, 'os_run_command', { command: 'sleep 60' }, runId, karla.id);
  await page.evaluate(() => window.bolmBridge?.device?.setEnabled(true));
  // The service must know the device before an agent can ask it to run something.
  await expect.poll(() => app.service.devices.of(karla.id)).toHaveLength(1);
  const stopped = wait('run1');
  await consentTo(page.getByRole('button', { name: 'Allow' }));
  await (await smallWindow('capsule')).getByRole('button', { name: 'Stop Wilma' }).click();
  // The request must be answered with an error, and neither be rejected nor stay open.
  await expect(stopped).resolves.toHaveProperty('error');
  // Wait until the agent has stopped, because its further requests are refused until then.
  await expect.poll(() => openWindow('capsule')).toBeUndefined();

  const cut = wait('run2');
  await consentTo(page.getByRole('button', { name: 'Allow' }));
  // Quitting before this text appears would interrupt the start of the command and not the running
  // command.
  await (await smallWindow('capsule')).getByText('is running a command').waitFor();
  page = await quitAndReturn();
  await expect(cut).resolves.toHaveProperty('error');
  // The interrupted command must not come back as a new question, nor may its small window open
  // again.
  await expect.poll(() => page.getByRole('button', { name: 'Allow' }).count()).toBe(0);
  await expect.poll(() => openWindow('capsule')).toBeUndefined();
});

test('words spoken with the talk key appear in the chat, and quitting the application ends a call', async () => {
  // This folder takes the place of the application's helpers. It must be complete before the
  // start, because the application gets its path through the environment.
  const helpers = mkdtempSync(join(tmpdir(), 'bolm-keys-'));
  const words = 'Sag Bruno, dass die Rechnung von gestern noch offen ist.';
  copyFileSync('standins/helpers/key-watch.sh', join(helpers, 'key-watch'));
  writeFileSync(join(helpers, 'voice.wav'), babble(words, 130));
  // Each call adds one line to the file, for example {"type":"down"} when the key is pressed.
  const key = (type: string) => appendFileSync(join(helpers, 'keys'), `${JSON.stringify({ type })}\n`);
  ({ app, page } = await startSignedIn({
    env: {
      ZAVI_BOLM_OS_PLATFORM: 'darwin',
      ZAVI_BOLM_HELPERS: helpers,
      BOLM_STANDIN_MICROPHONE: join(helpers, 'voice.wav'),
    },
  }));
  const { speech, calls } = app.service;
  // Sets what the service recognises, so that the expected text doesn't depend on the generated
  // sound.
  speech.script = [words];
  // An empty change is passed only to read the current mode from the answer. The key is pressed
  // once the mode is hold, as the test holds it down while speaking.
  await expect
    .poll(() => page.evaluate(async () => (await window.bolmBridge!.talk.set({})).mode))
    .toBe('hold');
  key('down');
  // The words must appear while the key is still down, and not only after it is released.
  await (await smallWindow('island')).getByText('Sag Bruno, dass').waitFor();
  key('up');
  await (await smallWindow('island')).getByRole('button', { name: 'Im Chat öffnen' }).click();
  await page.getByRole('heading', { name: 'Bruno' }).waitFor();
  await page.locator('main').getByText('Sag Bruno, dass').waitFor();

  // Delays the response with the call's id. Quitting must end the call even if the response hasn't arrived yet.
  app.service.switches.set({ rules: [{ path: '/bolm/voice/call*', delay: 1500 }] });
  await page.getByRole('button', { name: 'Mit Bruno sprechen' }).click();
  await (await smallWindow('call')).getByText('Hört zu').waitFor();
  await quitAndReturn();
  // There must be exactly one call, and it must be over by the time the application is back, so
  // this doesn't poll.
  expect(calls.all.map(({ over }) => over)).toEqual(['ended']);
  await expect.poll(() => openWindow('call')).toBeUndefined();
  rmSync(helpers, { recursive: true, force: true });
});

test('restarts and switches of organisation neither lose nor repeat an invitation or a message', async () => {
  ({ app, page } = await startSignedIn());
  await page.getByRole('button', { name: /^Nordlicht Leuchten/ }).click();
  await page.getByRole('menuitem', { name: 'Leute einladen' }).click();
  const addresses = page.getByLabel('E-Mail-Adressen');
  // The comma completes the first address, while the second one stays unfinished in the field. The
  // restart must preserve both, together with the chosen role.
  await addresses.fill('greta@example.com, ');
  await addresses.pressSequentially('ole@exam');
  await page.getByRole('radio', { name: 'Admin' }).click();
  page = await quitAndReturn();
  const dialog = page.getByRole('dialog', { name: 'Leute zu Nordlicht Leuchten einladen' });
  await dialog.getByText('greta@example.com').waitFor();
  // Puts the cursor behind the restored text, so that ole@exam and the typed ple.com form one
  // address.
  await page.getByLabel('E-Mail-Adressen').press('End');
  await page.keyboard.type('ple.com');
  // The first Enter adds the address to the list, the second one sends the invitations.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });
  const invited = [...app.service.state.invitations.values()].filter(({ email }) =>
    /^(greta|ole)@/.test(email),
  );
  expect(invited.map(({ email, role }) => `${email} ${role}`)).toEqual([
    'greta@example.com admin',
    'ole@example.com admin',
  ]);
  await page.keyboard.press('Escape');

  await openChannel(page, 'ideen');
  // Holds back the next two messages for 1.5 seconds each. The first is still on its way when the
  // organisation is switched, and the second when the application quits.
  app.service.switches.set({ rules: [{ path: '*/messages', method: 'POST', delay: 1500, times: 2 }] });
  const write = async (text: string) => {
    await page.locator('main textarea').fill(text);
    await page.locator('main textarea').press('Enter');
  };
  await write('Gleich drüben');
  // Control and a digit choose the organisation by its position. The headings show that the switch
  // is complete before the test goes on.
  await page.keyboard.press('Control+2');
  await page.getByRole('heading', { name: 'general' }).waitFor();
  await page.keyboard.press('Control+1');
  await page.getByRole('heading', { name: 'ideen' }).waitFor();
  await write('Kurz vor Schluss');
  page = await quitAndReturn();
  const sent = ['Gleich drüben', 'Kurz vor Schluss'];
  // The page must show each text once and in the order of writing. The pattern covers the whole
  // text, so longer texts that contain these words don't count.
  await expect
    .poll(() =>
      page
        .locator('main .msg')
        .getByText(/^(Gleich drüben|Kurz vor Schluss)$/)
        .allInnerTexts(),
    )
    .toEqual(sent);
  // The service must agree with the page. A repeated message would give two channels in its inner
  // list, a lost one an empty list, and one sent to the wrong place a different name.
  await expect
    .poll(() => sent.map((text) => said(text).map((one) => one.channel_id)))
    .toEqual([['ideen'], ['ideen']]);
});
