import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { plugMicrophone } from './microphone';
import { openChannel, signIn } from './person';

const SENTENCE = 'Bitte bring morgen die kleine Leiter mit.';
let app: RunningApp;
let page: Page;
let microphone: Awaited<ReturnType<typeof plugMicrophone>>;

beforeAll(async () => {
  app = await startApp();
  await signIn(app);
  page = await app.page();
  await page.locator('.sidebar').waitFor();
  microphone = await plugMicrophone(page);
});
afterAll(() => app?.close());
beforeEach(async () => {
  const { speech, switches } = app.service;
  switches.reset();
  speech.script = [SENTENCE];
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

/** What happens while somebody dictates a sentence, from its third word on. */
const dictations: [string, (said: Promise<void>) => Promise<void>][] = [
  [
    'the page is busy and they stop at once',
    async () => {
      await button('Übernehmen').evaluate((accept: HTMLElement) => {
        const busyUntil = performance.now() + 2500;
        while (performance.now() < busyUntil);
        accept.click();
      });
    },
  ],
  [
    'the line breaks',
    async (said) => {
      app.service.speech.cut();
      await said;
      await button('Übernehmen').click();
    },
  ],
  [
    'the line breaks, and uploads fail for a while',
    async (said) => {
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

test.each(dictations)('a dictated sentence is whole when %s', async (_, happens) => {
  await button('Diktieren').click();
  await recording();
  const said = microphone.say(SENTENCE);
  await expect.poll(text).toMatch(/^Bitte bring morgen/);
  await happens(said);
  await expect.poll(text).toBe(SENTENCE);
  await button('Diktieren').waitFor();
  await expect.poll(microphone.open).toBe(0);
});

test('a double click starts a dictation, and the key that was to stop one starts no other', async () => {
  await button('Diktieren').evaluate(async (start: HTMLElement) => {
    const composer = start.closest('.composer')!;
    start.click();
    // The second half of the click meets what the first has put there.
    const accept = () => composer.querySelector<HTMLElement>('[aria-label="Übernehmen"]');
    while (!accept()) await new Promise(requestAnimationFrame);
    accept()!.click();
  });
  await microphone.say(SENTENCE);
  await expect.poll(text).toBe(SENTENCE);
  await microphone.pull(false);
  await page.keyboard.press('Control+Shift+D');
  await notice().getByText('das Mikrofon ist nicht mehr da').waitFor();
  await expect.poll(microphone.open).toBe(0);
});
