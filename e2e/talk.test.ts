/*
 * Plays a person who talks to the desktop app, with a generated recording as the microphone and a
 * script as the program that watches the talk key. The tests append key events to a file in a
 * temporary folder and then check both ends: what the app's small windows show, and which
 * utterances, messages and spoken answers the service has recorded. All tests share one app and
 * run in order. The first one expects exactly one voice message in total, so it has to come before
 * the others, which compare with counts taken at their own start.
 */
import { appendFileSync, copyFileSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BolmBridge } from '@shared/bolm-bridge';
import type { Page } from 'playwright-core';
import { babble } from 'service-standin/speech/babble';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { signIn } from './person';

/**
 * The app gets this folder as its helper folder, so the script, the recording and the files
 * `keys`, `pid` and `watched` are all found here.
 */
const helpers = mkdtempSync(join(tmpdir(), 'bolm-keys-'));
const WORDS = 'Sag Bruno, dass die Rechnung von gestern noch offen ist.';
let app: RunningApp;
let page: Page;

beforeAll(async () => {
  copyFileSync('standins/helpers/key-watch.sh', join(helpers, 'key-watch'));
  const microphone = join(helpers, 'voice.wav');
  writeFileSync(microphone, babble(WORDS, 130));
  app = await startApp({
    env: {
      ZAVI_BOLM_OS_PLATFORM: 'darwin',
      ZAVI_BOLM_HELPERS: helpers,
      BOLM_STANDIN_MICROPHONE: microphone,
    },
  });
  app.service.speech.script = [WORDS];
  // The first test expects this voice in the spoken answer, which shows that the agent's own
  // setting is used.
  app.service.state.agents.get('a_bruno')!.voice_effective = 'gustav';
  await signIn(app);
  page = await app.page();
  await page.locator('.sidebar').waitFor();
});
afterAll(async () => {
  await app?.close();
  rmSync(helpers, { recursive: true, force: true });
});

/**
 * Resolves to the resulting talk settings, so the tests also pass an empty patch just to read the
 * mode, target or edge.
 */
const set = (patch: Parameters<BolmBridge['talk']['set']>[0]) =>
  page.evaluate((wanted) => window.bolmBridge!.talk.set(wanted), patch);
/**
 * Adds one JSON object per line, such as `{"type":"down"}`, and keeps the earlier ones. A press
 * stays down until a test adds `up` or `cancel`.
 */
const key = (type: 'down' | 'up' | 'cancel') =>
  appendFileSync(join(helpers, 'keys'), `${JSON.stringify({ type })}\n`);
const heard = () => app.service.speech.utterances;
const said = () =>
  [...app.service.state.messages.values()].flat().filter(({ meta }) => meta?.via === 'voice');

async function smallWindow(title: string): Promise<{ id: number; bounds: Electron.Rectangle; page: Page }> {
  // Polling checks that the window is there but doesn't hand it over, so it is looked up a second
  // time. The bounds are a snapshot, so a test that moves the window must call this again.
  const find = async () =>
    (await app.control.windows()).find((window) => window.visible && window.title === title);
  await expect.poll(find).toBeTruthy();
  const { id, bounds } = (await find())!;
  return { id, bounds, page: await app.page(id) };
}

test('words spoken with the talk key are sent, and the next press interrupts the spoken answer', async () => {
  await expect.poll(async () => (await set({})).mode).toBe('hold');
  const { page: island } = await smallWindow('Zavi Bolm Island');
  key('down');
  await island.getByText('Sag Bruno, dass').waitFor();
  key('up');
  await expect.poll(said).toHaveLength(1);
  expect(said()[0]).toMatchObject({ channel_id: 'dm-mira-bruno', meta: { via: 'voice' } });
  // The comparison is this way round because the key may be released before the whole sentence is
  // heard. A message such as “Sag Bruno, dass die” passes too, but different words don't.
  expect(WORDS).toContain(said()[0]?.content);
  await island.getByRole('button', { name: 'Vorlesen anhalten' }).waitFor();
  // Markdown's asterisks belong to the written answer and mustn't be read aloud.
  expect(app.service.speech.spoken).toEqual([{ text: expect.not.stringContaining('**'), voice: 'gustav' }]);

  key('down');
  await island.getByRole('button', { name: 'Vorlesen anhalten' }).waitFor({ state: 'detached' });
  await island.getByRole('status', { name: 'Hört zu' }).waitFor();
  // Ends the second utterance without sending it, so the count of voice messages stays at 1.
  key('cancel');
  await expect.poll(() => heard().at(-1)?.over).toBe('cancel');
  expect(said()).toHaveLength(1);
});

test('an answer that can’t be played stays visible long enough to read it', async () => {
  const { page: island } = await smallWindow('Zavi Bolm Island');
  await island.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    // Fails once: the original method is put back before the error is thrown, so later answers can
    // be played again.
    HTMLMediaElement.prototype.play = async () => {
      HTMLMediaElement.prototype.play = play;
      throw new DOMException('', 'NotSupportedError');
    };
  });
  const before = app.service.speech.spoken.length;
  key('down');
  await island.getByText('Sag Bruno, dass').waitFor();
  key('up');
  await expect.poll(() => app.service.speech.spoken.length).toBe(before + 1);
  const answer = island.getByText(app.service.speech.spoken.at(-1)!.text.slice(0, 20)).first();
  await answer.waitFor();
  // The clock starts after the answer is already visible, so the measured time can be shorter than
  // the real one, but not longer.
  const since = Date.now();
  await answer.waitFor({ state: 'detached' });
  expect(Date.now() - since).toBeGreaterThan(5000);
});

test('speech isn’t sent if the program that watches the talk key crashes or the screen is locked', async () => {
  const [before, sent] = [heard().length, said().length];
  key('down');
  await expect.poll(() => heard()[before]?.text).toMatch(/^Sag Bruno/);
  // SIGKILL gives the program no chance to report a released key, so the app has to notice the end
  // of the process itself.
  process.kill(Number(readFileSync(join(helpers, 'pid'), 'utf8')), 'SIGKILL');
  await expect.poll(() => heard()[before]?.over).toBe('cancel');
  await expect.poll(async () => (await set({})).mode, { timeout: 15_000 }).toBe('hold');

  // Choosing another key restarts the program that watches it.
  await expect.poll(() => set({ key: 'f13' })).toMatchObject({ key: 'f13', mode: 'hold' });
  // The pattern covers the last line of the file and requires a line break before it, so the file
  // must hold an earlier entry, too.
  expect(readFileSync(join(helpers, 'watched'), 'utf8')).toMatch(/\nwatch 105 key 47 opt\+cmd\n$/);

  key('down');
  await expect.poll(() => heard().length).toBe(before + 2);
  await app.control.power('lock-screen');
  await expect.poll(() => heard()[before + 1]?.over).toBe('cancel');
  // A press during the lock mustn't start an utterance, and neither may its release after
  // unlocking. The count therefore stays at `before + 2`.
  key('down');
  await app.control.power('unlock-screen');
  key('up');
  expect([heard().length, said().length]).toEqual([before + 2, sent]);
});

test('the cat at the edge can be dragged to the other side, and lets the person choose an agent', async () => {
  await expect.poll(() => set({ place: 'edge', key: 'f13' })).toMatchObject({ mode: 'hold' });
  const cat = await smallWindow('Zavi');
  const tab = cat.page.locator('.bw-catdock-tab');
  await tab.waitFor();
  const { x, y, width } = cat.bounds;
  await app.control.moveCursor({ x: x + width - 20, y: y + 66 });
  await cat.page.getByText('Halte F13 und sprich').waitFor();

  await tab.click({ button: 'right' });
  await app.control.chooseInPopup('Sprechen mit …');
  await cat.page.getByRole('button', { name: 'Ida' }).click();
  await cat.page.getByText('an Ida').waitFor();
  expect((await set({})).target).toBe('a_ida');

  // This is the point the cursor was moved to above, now counted from the window's corner instead
  // of the screen's.
  await cat.page.mouse.move(width - 20, 66);
  await cat.page.mouse.down();
  await cat.page.mouse.move(width - 40, 60);
  // The cat was grabbed 66 pixels below its top edge. With the cursor at `y + 166`, the window's
  // top must follow to `y + 100`.
  await app.control.moveCursor({ x: 300, y: y + 166 });
  await expect.poll(async () => (await smallWindow('Zavi')).bounds.y).toBe(y + 100);
  await cat.page.mouse.up();
  // Letting go at x = 300 isn't the final place: the window moves on to the left edge and keeps
  // its height on the screen.
  await expect.poll(async () => (await smallWindow('Zavi')).bounds).toMatchObject({ x: 0, y: y + 100 });
  expect((await set({})).edge).toBe('left');

  // When the cat is shown, its page uses the microphone.
  const before = heard().length;
  key('down');
  await expect.poll(() => heard()[before]?.text).toMatch(/^Sag Bruno/);
  key('cancel');
  await expect.poll(() => heard()[before]?.over).toBe('cancel');
});
