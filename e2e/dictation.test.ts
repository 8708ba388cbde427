/*
 * Drives dictation in the message composer of one app that all the tests share, with a generated
 * sound file as the microphone. The recognised words come from `speech.script` in the service and
 * not from the sound, so a test can choose any words and also their delay, their final form and
 * their failures. `beforeEach` sets these options back and empties the composer, because the tests
 * change them. `text` reads what the person would see, and `microphones` checks that recording has
 * really ended.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { babble } from 'service-standin/speech/babble';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { openChannel, startSignedIn } from './person';

const folder = mkdtempSync(join(tmpdir(), 'bolm-voice-'));
const FIRST = 'Bitte bring morgen die kleine Leiter mit.';
const SECOND = 'Und die Lampe für den Flur.';
let app: RunningApp;
let page: Page;

beforeAll(async () => {
  // The sound file has to exist before the app starts, because its path is handed over in the
  // environment.
  const microphone = join(folder, 'voice.wav');
  // The dashes create a pause at which the recording is split.
  writeFileSync(microphone, babble(`${FIRST} – – – –`, 130));
  ({ app, page } = await startSignedIn({ locale: 'en-GB', env: { BOLM_STANDIN_MICROPHONE: microphone } }));
  // Wraps `getUserMedia` so that the tracks it hands out are remembered on `window`. The original
  // is bound to `mediaDevices`, because it fails when called without that object. This has to
  // happen before the first dictation, or its tracks would be missing from the count.
  await page.evaluate(() => {
    const devices = navigator.mediaDevices;
    const open = devices.getUserMedia.bind(devices);
    const opened: MediaStreamTrack[] = [];
    devices.getUserMedia = async (wanted) => {
      const stream = await open(wanted);
      opened.push(...stream.getTracks());
      return stream;
    };
    Object.assign(window, { opened });
  });
});
afterAll(async () => {
  // `app` is still undefined if the start failed, and the folder must be removed in that case too.
  await app?.close();
  rmSync(folder, { recursive: true, force: true });
});
// Clearing `utterances` in place lets a test find its first dictation at index 0. Opening 'ideen'
// before 'allgemein' makes sure that the channel is really switched, whatever conversation the
// previous test ended in. The draft is emptied last, when the right composer is showing.
beforeEach(async () => {
  const { speech, switches } = app.service;
  switches.reset();
  speech.utterances.length = 0;
  speech.script = [FIRST, SECOND];
  speech.offers.stream = true;
  speech.behind = 0;
  speech.finalWords = (words) => words;
  speech.longest = Number.POSITIVE_INFINITY;
  await openChannel(page, 'ideen');
  await openChannel(page, 'allgemein');
  await field().fill('');
});

const field = () => page.locator('.chat .composer textarea');
const text = () => field().inputValue();
const notice = () => page.locator('.dictation-notice');
const start = () => page.getByRole('button', { name: 'Dictate', exact: true }).click();
const recording = () => page.getByRole('group', { name: 'Dictating' }).waitFor();
/**
 * The "Dictate" button is what shows that no dictation is running, so waiting for it is waiting
 * for the end.
 */
const idle = () => page.getByRole('button', { name: 'Dictate', exact: true }).waitFor();
/** Returns the number of open microphone tracks. */
const microphones = () =>
  page.evaluate(() => {
    const { opened } = window as unknown as { opened: MediaStreamTrack[] };
    // Stopped tracks stay in the list with the state 'ended', so they are filtered out here and
    // not removed.
    return opened.filter(({ readyState }) => readyState === 'live').length;
  });

test('dictated words replace the selection, the level meter moves, and typing continues after them', async () => {
  await field().fill('Hi Ben, see you');
  // Characters 3 to 6 of "Hi Ben, see you" are "Ben", so the comma after the name has to survive.
  await field().evaluate((element: HTMLTextAreaElement) => element.setSelectionRange(3, 6));
  await start();
  await recording();
  const levels = new Set<string>();
  const wave = page.locator('.dictation-wave');
  // One poll checks two things. It returns false until more than five different levels have been
  // seen, and from then on the text, so it can't pass with a meter that stands still.
  await expect
    .poll(async () => {
      levels.add(await wave.evaluate((element) => element.style.getPropertyValue('--level')));
      return levels.size > 5 && text();
    })
    .toBe(`Hi ${FIRST}, see you`);
  await page.keyboard.press('Control+Shift+D');
  await idle();
  // Typed without clicking into the field first, so this also checks that the focus and the caret
  // are right behind the dictated words.
  await page.keyboard.type(' Danke!');
  await expect.poll(text).toBe(`Hi ${FIRST} Danke!, see you`);
  await expect.poll(microphones).toBe(0);
  const [heard] = app.service.speech.utterances;
  expect(heard).toMatchObject({ way: 'stream', lang: 'en', over: 'end' });
  // At least two seconds of 16-bit sound at 16 kHz.
  expect(heard?.bytes).toBeGreaterThan(64_000);
});

test('a dictation to an agent continues while the conversation is still opening', async () => {
  const { state, push, switches } = app.service;
  const { id } = [...state.channels.values()].find(({ kind, name }) => kind === 'dm' && name === 'Mats')!;
  // The conversation is removed from the service and from the page, so that a click on Mats has to
  // open it anew. The held answer then keeps it opening until `letGo`, while words are already
  // arriving.
  state.channels.delete(id);
  push('channel.deleted', { id });
  switches.set({ rules: [{ path: '/bolm/dm/*', held: 'answer', times: 1 }] });
  await page.locator('.sidebar').getByText('Mats', { exact: true }).click();
  await page.keyboard.press('Control+Shift+D');
  await expect.poll(text).toContain('Bitte');
  switches.letGo();
  await expect.poll(text).toContain(FIRST);
  await page.keyboard.press('Control+Shift+D');
  await idle();
});

test('typing before the last words arrive neither repeats dictated words nor splits typed ones', async () => {
  const { speech } = app.service;
  // The final words differ from the ones shown before: "Bitte bring morgen die …" becomes "Kannst
  // du, um 8 Uhr die …". The new comma is useful below: `[^,]*` allows no second one before the
  // typed text, so a repeated beginning would not match.
  speech.finalWords = (words) => words.replace('Bitte bring', 'Kannst du,').replace('morgen', 'um 8 Uhr');
  await start();
  await expect.poll(text).toContain('Bitte bring morgen');
  await page.keyboard.type(' Danke, Mira!');
  await idle();
  await expect.poll(text).toMatch(/^Kannst du, um 8 Uhr[^,]* Danke, Mira!$/);

  await field().fill('');
  // No words arrive before the end of the dictation.
  speech.behind = 60_000;
  speech.script = [FIRST];
  // Starting again right after the end would be ignored as an accidental click.
  await page.waitForTimeout(600);
  const before = speech.utterances.length;
  await start();
  await recording();
  // The page shows no words yet, so the service is asked whether it has heard any. `before` is the
  // index of the dictation that was just started.
  await expect.poll(() => speech.utterances[before]?.text).toContain('Bitte bring');
  // The delay spreads the typing over time, so the late final words can arrive between two keys.
  // They must go in front of "Danke, Mira!" and not into the middle of it.
  await page.keyboard.type('Danke, Mira!', { delay: 20 });
  await idle();
  await expect.poll(text).toMatch(/^Kannst du,[^,]* Danke, Mira!$/);
});

test('dictated words stay visible unless the person scrolls away, and undo restores the old text', async () => {
  const place = () =>
    field().evaluate((element: HTMLTextAreaElement) => {
      const { scrollTop, clientHeight, scrollHeight, selectionStart } = element;
      const mirror = element.parentElement?.querySelector('.composer-mirror');
      // Within 10 pixels of an edge counts as being there. Elsewhere `sees` is the raw scroll
      // position, which shows up in a failure. The mirror, if there is one, must be scrolled
      // exactly like the field.
      return {
        caret: selectionStart,
        sees: scrollTop < 10 ? 'start' : scrollHeight - clientHeight - scrollTop < 10 ? 'end' : scrollTop,
        isDrawnThere: !mirror || mirror.scrollTop === scrollTop,
      };
    });
  // Each word fills half a line.
  const words = ['eins', 'zwei', 'drei', 'vier', 'fünf', 'sechs', 'sieben'];
  app.service.speech.script = [words.map((word) => word.padEnd(50, 'o')).join(' ')];
  const before = `${'Noch eine Zeile\n'.repeat(11)}Ohne Leiter`;
  await field().fill(before);
  await page.keyboard.press('Control+End');
  // Selects "Leiter", the last word, so the dictation replaces it and "Ohne " stays.
  await page.keyboard.press('Control+Shift+ArrowLeft');
  await start();
  await expect.poll(text).toMatch(/Ohne einso+ zweio+ dreio+/);
  await expect.poll(place).toMatchObject({ sees: 'end', isDrawnThere: true });
  // Moves the caret and the view to the start while words are still arriving. The later ones must
  // be inserted at the end without pulling either of them back.
  await page.keyboard.press('Control+Home');
  await expect.poll(text).toContain('sieben');
  await expect.poll(place).toEqual({ caret: 0, sees: 'start', isDrawnThere: true });
  await page.keyboard.press('Control+Shift+D');
  await idle();
  // The number of undo steps isn't fixed, so undo is pressed until the old text is back, at most
  // 20 times.
  for (let i = 0; i < 20 && (await text()) !== before; i += 1) await page.keyboard.press('Control+z');
  await expect.poll(text).toBe(before);
});

test('a dictation continues with the next sentence when the service ends one by itself', async () => {
  // The service ends a sentence after three words, so "Bitte bring morgen" is followed by the
  // start of the second one, "Und die", in the same dictation.
  app.service.speech.longest = 3;
  await start();
  await expect.poll(text).toMatch(/^Bitte bring morgen Und die/);
  await recording();
  await page.getByRole('button', { name: 'Discard' }).click();
  await idle();
  await expect.poll(text).toBe('');
  // "Discard" is next to the button that keeps the words, so a wrong click can be undone.
  await page.keyboard.press('Control+z');
  await expect.poll(text).toMatch(/^Bitte bring morgen Und die/);
});

test('without streaming, speech is uploaded in pieces, and late ones are inserted in the right place', async () => {
  const { speech, switches } = app.service;
  speech.offers.stream = false;
  // Delays the answer to the first upload by 12 seconds. The second piece therefore appears first,
  // and the first one has to be put in front of it later.
  switches.set({ rules: [{ method: 'POST', path: '/bolm/transcribe', late: 12_000, times: 1 }] });
  await start();
  await expect.poll(text).toMatch(/^Und die/);
  await expect.poll(text).toMatch(/^Bitte bring .*Und die/);
  await page.keyboard.press('Escape');
  await idle();
  expect(speech.utterances[0]).toMatchObject({ way: 'upload', lang: 'en' });
  await expect.poll(text).toBe('');
});

test('speech that failed to transcribe can be retried, and its words are inserted where it was spoken', async () => {
  const { speech } = app.service;
  speech.script = [FIRST];
  speech.behind = 1000;
  await start();
  await expect.poll(text).toContain('Bitte bring');
  app.service.switches.set({ rules: [{ method: 'POST', path: '/bolm/transcribe', fail: { status: 500 } }] });
  // Cuts the stream while the words are a second behind. Uploads fail as well because of the rule
  // above, so the rest of the speech stays without a transcription.
  speech.cut();
  await page.getByRole('button', { name: 'Use text' }).click();
  await notice().getByText("Dictation isn't working right now.").waitFor();
  await expect.poll(microphones).toBe(0);
  // In a slow test, more words have been recognised by now.
  const heard = await text();
  // If "Bitte bring" was heard, the rest starts with a space and splits into "", "morgen" and so
  // on, so `next` is "morgen". After the retry the text must contain "Bitte bring Danke! morgen".
  const [, next] = FIRST.slice(heard.length).split(' ');
  await page.keyboard.type(' Danke!');
  // The speech that failed to transcribe must be kept even if a new dictation can't start.
  const online = (isOnline: boolean) =>
    page.evaluate((onLine) => {
      // Without `configurable`, the second call could not define the property again.
      Object.defineProperty(navigator, 'onLine', { configurable: true, value: onLine });
      if (onLine) window.dispatchEvent(new Event('online'));
    }, isOnline);
  await online(false);
  // A click right after the end is ignored, because it was meant for the old recording.
  await page.waitForTimeout(600);
  await start();
  await notice().getByText('No connection').waitFor();
  await online(true);
  app.service.switches.reset();
  await notice().getByRole('button', { name: 'Retry' }).click();
  await expect.poll(text).toContain(`${heard} Danke! ${next}`);
  await notice().waitFor({ state: 'detached' });
});

test('switching channels while a dictation is starting cancels it', async () => {
  const asked = () => app.service.requests.filter(({ path }) => path === '/bolm/transcribe').length;
  const before = asked();
  // The delay keeps the dictation starting long enough for the channel to be switched meanwhile.
  // One request is still made, but no speech may reach the service.
  app.service.switches.set({ rules: [{ method: 'GET', path: '/bolm/transcribe', delay: 1500 }] });
  await start();
  await openChannel(page, 'ideen');
  await idle();
  await expect.poll(asked).toBe(before + 1);
  await expect.poll(microphones).toBe(0);
  expect(app.service.speech.utterances).toEqual([]);
});

test('a dictation stops when the window is no longer visible, and keeps its words', async () => {
  await start();
  await expect.poll(text).toContain('Bitte');
  await app.control.power('lock-screen');
  await notice().getByText('the window was no longer visible').waitFor();
  await expect.poll(text).toContain('Bitte');
  await expect.poll(microphones).toBe(0);
});
