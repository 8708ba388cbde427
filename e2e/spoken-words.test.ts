/*
 * Speaks sentences into simulated microphones and checks the text that a dictation writes into the
 * composer and the messages that the talk key sends to agents. The tests share one application,
 * page and dictation microphone, so `beforeEach` resets the service's faults, its script and the
 * text field. Talk key tests plug a second microphone into the island's window and press the key
 * through a file in `helpers`. Messages that have arrived are not reset, so these tests compare
 * only what comes after a count taken at their start.
 */
import { appendFileSync, copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { plugMicrophone } from './microphone';
import { openChannel, startSignedIn } from './person';

const SENTENCE = 'Bitte bring morgen die kleine Leiter mit.';
const LATER = 'Und die Lampe für den Flur.';
const helpers = mkdtempSync(join(tmpdir(), 'bolm-keys-'));
let app: RunningApp;
let page: Page;
let microphone: Awaited<ReturnType<typeof plugMicrophone>>;

beforeAll(async () => {
  // The helper has to be in its folder before the application starts, as the folder is handed over
  // in the environment.
  copyFileSync('standins/helpers/key-watch.sh', join(helpers, 'key-watch'));
  const env = { ZAVI_BOLM_OS_PLATFORM: 'darwin', ZAVI_BOLM_HELPERS: helpers };
  ({ app, page } = await startSignedIn({ env }));
  microphone = await plugMicrophone(page);
});
afterAll(async () => {
  await app?.close();
  rmSync(helpers, { recursive: true, force: true });
});
beforeEach(async () => {
  const { speech, switches } = app.service;
  switches.reset();
  speech.refuse = null;
  // Empties the service's own array in place instead of putting a new one there.
  speech.utterances.length = 0;
  speech.script = [SENTENCE];
  // Opening `ideen` first makes the next call a real change of channel, even if the last test
  // ended in `allgemein`.
  await openChannel(page, 'ideen');
  await openChannel(page, 'allgemein');
  await field().fill('');
});

const field = () => page.locator('.chat .composer textarea');
const text = () => field().inputValue();
const button = (name: string) => page.locator('.chat .composer').getByRole('button', { name, exact: true });
const notice = () => page.locator('.dictation-notice');
const recording = () => page.getByRole('group', { name: 'Diktat läuft' }).waitFor();
const failUploads = () =>
  app.service.switches.set({ rules: [{ method: 'POST', path: '/bolm/transcribe', fail: { status: 503 } }] });

/** Events during a dictation, after the third word of its sentence. */
const dictations: [string, (said: Promise<void>) => Promise<void>][] = [
  [
    'the page is busy and the person stops the dictation',
    async () => {
      // The loop blocks the page's thread for 2.5 seconds while the person goes on speaking. The
      // click follows in the same task, so the page has had no chance to handle what arrived
      // meanwhile.
      await button('Übernehmen').evaluate((accept: HTMLElement) => {
        const busyUntil = performance.now() + 2500;
        while (performance.now() < busyUntil);
        accept.click();
      });
    },
  ],
  [
    'the connection drops',
    async (said) => {
      app.service.speech.cut();
      // The rest of the sentence is spoken after the cut, so those words must not get lost with
      // the connection.
      await said;
      await button('Übernehmen').click();
    },
  ],
  [
    'the connection drops and uploads fail for a while',
    async (said) => {
      // Uploads have to fail before the connection is cut, or the notice might never appear. They
      // work again before the click on `Erneut`, since a retry under the same rule would fail too.
      failUploads();
      app.service.speech.cut();
      await said;
      await button('Übernehmen').click();
      await notice().getByRole('button', { name: 'Erneut' }).waitFor();
      app.service.switches.reset();
      await notice().getByRole('button', { name: 'Erneut' }).click();
    },
  ],
];

test.each(dictations)('a dictated sentence is complete when %s', async (_, happens) => {
  await button('Diktieren').click();
  await recording();
  // Not awaited, so that the event can happen in the middle of the sentence.
  const said = microphone.say(SENTENCE);
  await expect.poll(text).toMatch(/^Bitte bring morgen/);
  await happens(said);
  await expect.poll(text).toBe(SENTENCE);
  await button('Diktieren').waitFor();
  // However the dictation ended, it must have released the microphone.
  await expect.poll(microphone.open).toBe(0);
});

test('a double click doesn’t end a new dictation, and a late stop key doesn’t start another', async () => {
  await button('Diktieren').evaluate(async (start: HTMLElement) => {
    const composer = start.closest('.composer')!;
    start.click();
    // The second click hits the button that has appeared in place of the first one.
    const accept = () => composer.querySelector<HTMLElement>('[aria-label="Übernehmen"]');
    // Looks once per frame inside the page, so the second click lands as soon as the button
    // appears, sooner than a click sent from the test would.
    while (!accept()) await new Promise(requestAnimationFrame);
    accept()!.click();
  });
  await microphone.say(SENTENCE);
  await expect.poll(text).toBe(SENTENCE);
  await microphone.pull(false);
  // The dictation has already lost its microphone, so the shortcut comes too late to stop it and
  // must not open a new one.
  await page.keyboard.press('Control+Shift+D');
  await notice().getByText('das Mikrofon ist nicht mehr da').waitFor();
  await expect.poll(microphone.open).toBe(0);
});

/**
 * Appends one line for each event, such as `{"type":"down"}`, so earlier events stay in the file.
 */
const key = (type: 'down' | 'up') => appendFileSync(join(helpers, 'keys'), `${JSON.stringify({ type })}\n`);
/** Returns the spoken messages that have reached agents since the service was started. */
const arrived = () =>
  [...app.service.state.messages.values()]
    .flat()
    .filter(({ meta }) => meta?.via === 'voice')
    .map(({ content }) => content);

async function talkPage(): Promise<Page> {
  const find = async () => (await app.control.windows()).find(({ title }) => title === 'Zavi Bolm Island');
  // The island's window may appear later than the main one, so its id is looked up once the title
  // is there.
  await expect.poll(find).toBeTruthy();
  return app.page((await find())!.id);
}

/** Holds the talk key for as long as it takes to say a sentence. */
async function holdAndSay(sentence: string, ear: typeof microphone): Promise<void> {
  key('down');
  // Speaking before the microphone is open would lose the first words. The key is released only
  // after the whole sentence has been said.
  await expect.poll(ear.open).toBe(1);
  // The dash is a short pause, because the microphone has only just opened.
  await ear.say(`– ${sentence}`);
  key('up');
}

test('the island asks the person to speak only when the microphone is open', async () => {
  const island = await talkPage();
  const ear = await plugMicrophone(island);
  await island.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia;
    // Holds back the microphone until the page receives an `allowed` event, which makes the moment
    // between key press and open microphone long enough to observe.
    mediaDevices.getUserMedia = async (wanted) => {
      await new Promise((allowed) => document.addEventListener('allowed', allowed, { once: true }));
      return open(wanted);
    };
  });
  key('down');
  // `exact` matters, because the later text `Sprich einfach …` contains the same character.
  await island.getByText('…', { exact: true }).waitFor();
  await island.evaluate(() => document.dispatchEvent(new Event('allowed')));
  await island.getByText('Sprich einfach …').waitFor();
  key('up');
  await expect.poll(ear.open).toBe(0);
});

const slow = (path: string) => app.service.switches.set({ rules: [{ method: 'POST', path, delay: 4000 }] });

test.each([
  ['the service chooses the agent', () => slow('/bolm/voice/target')],
  [
    'the last words are recognised',
    () => {
      // With speech refused, the text has to come from the upload, which is then delayed by 4
      // seconds.
      app.service.speech.refuse = 'busy';
      slow('/bolm/transcribe');
    },
  ],
])('a second message can be spoken while %s, and both arrive in order', async (_, unkind) => {
  const ear = await plugMicrophone(await talkPage());
  const before = arrived().length;
  app.service.speech.script = [SENTENCE, LATER];
  unkind();
  await holdAndSay(SENTENCE, ear);
  // The first message must have released the microphone, or `holdAndSay` would take its open
  // microphone for that of the second.
  await expect.poll(ear.open).toBe(0);
  await holdAndSay(LATER, ear);
  await expect.poll(() => arrived().slice(before)).toEqual([SENTENCE, LATER]);
});

test('a dictation doesn’t include what the person says with the talk key', async () => {
  const ear = await plugMicrophone(await talkPage());
  const before = arrived().length;
  app.service.speech.script = [SENTENCE, LATER];
  await button('Diktieren').click();
  await recording();
  key('down');
  await expect.poll(ear.open).toBe(1);
  // Both microphones hear the same words at once, as they would with one person in the room.
  await Promise.all([microphone.say(LATER), ear.say(`– ${LATER}`)]);
  key('up');
  await expect.poll(() => arrived().slice(before)).toEqual([LATER]);
  // The dictation started first and is therefore entry 0. Its empty text shows that none of these
  // words reached it.
  expect(app.service.speech.utterances[0]?.text).toBe('');
  // The dictation still ignores the microphone for a moment.
  await microphone.say(`– ${SENTENCE}`);
  await button('Übernehmen').click();
  await expect.poll(text).toBe(SENTENCE);
});

test('a spoken message that wasn’t sent stays visible until a retry succeeds', async () => {
  const island = await talkPage();
  const ear = await plugMicrophone(island);
  const before = arrived().length;
  app.service.switches.set({
    rules: [{ method: 'POST', path: '/bolm/channels/*/messages', fail: { status: 503 } }],
  });
  await holdAndSay(SENTENCE, ear);
  await island.getByText('Nicht gesendet').waitFor();
  // The message must still be there after 6 seconds, so it can't be a notice that disappears
  // sooner.
  await island.waitForTimeout(6000);
  await island.getByText(SENTENCE).waitFor();
  app.service.switches.reset();
  await island.getByRole('button', { name: 'Erneut' }).click();
  await expect.poll(() => arrived().slice(before)).toEqual([SENTENCE]);
});

test('a spoken message is still sent when the person quits the application', async () => {
  const ear = await plugMicrophone(await talkPage());
  const before = arrived().length;
  // The delay of 4 seconds means that the message is still on its way when the application is told
  // to quit.
  slow('/bolm/voice/target');
  await holdAndSay(SENTENCE, ear);
  await app.restart();
  // Checked without polling: the message has to be there by the time the restart is complete.
  expect(arrived().slice(before)).toEqual([SENTENCE]);
});
