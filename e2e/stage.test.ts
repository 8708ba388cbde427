/*
 * Sends requests to the screen as an agent and checks both what the person sees and what the agent
 * is told. The promise from `show` stays pending while a question is open, so a test keeps it,
 * acts in the stage or capsule window and then awaits the answer. Each test calls `start` first,
 * which sets the shared `app` and waits until the stage responds.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { agentAsks, startDevice } from './device';
import { consentTo } from './person';

let app: RunningApp;

async function start(): Promise<void> {
  ({ app } = await startDevice());
  // On a busy machine, the page's first frames may take longer than an agent's request allows.
  await expect.poll(() => show({ op: 'clear' }), { timeout: 60_000 }).toHaveProperty('result');
  // An answer to `clear` doesn't show that something can be drawn, so a card is tried as well. It
  // is cleared again to give the test an empty stage.
  await expect
    .poll(() => show({ kind: 'card', title: 'Moin' }), { timeout: 60_000 })
    .toHaveProperty('result');
  await show({ op: 'clear' });
}

const show = (args: object, agent = 'a_nora', runId = 'run1') =>
  agentAsks(app, agent, 'os_screen_ui', args, runId);

const windowOf = async (page: string) => (await app.control.windows()).find(({ url }) => url.endsWith(page));
async function pageOf(page: string): Promise<Page> {
  await expect.poll(() => windowOf(page)).toMatchObject({ visible: true });
  return app.page((await windowOf(page))!.id);
}
/**
 * A window that ignores mouse events lets clicks through to what lies beneath it, so the flag is
 * turned round.
 */
async function takesClicks(): Promise<boolean> {
  const { ignore } = (await windowOf('stage.html'))!.asked.ignoreMouseEvents as { ignore: boolean };
  return !ignore;
}

/**
 * `ttl` is in seconds: with 60 the countdown soon reads `Noch 0:59`, and with 1 the question
 * expires almost at once.
 */
const question = (text: string, ttl = 60) => ({
  kind: 'ask',
  text,
  ttl,
  actions: [
    { id: 'send', label: 'Abschicken', style: 'primary' },
    { id: 'later', label: 'Später' },
  ],
});

test('an agent learns whether its question was answered, expired, hidden or ended by a stop', async () => {
  await start();
  // Not awaited here, because it settles only after the click on `Abschicken` below.
  const answered = show(question('Die **Mail** abschicken? <b>x</b>'));
  const stage = await pageOf('stage.html');
  await stage.getByText('Nora fragt').waitFor();
  await stage.getByText(/^Noch 0:\d\d$/).waitFor();
  // Markdown is rendered, so the asterisks are gone, but HTML from an agent stays visible as plain
  // text.
  await expect(stage.locator('.os-text').innerText()).resolves.toBe('Die Mail abschicken? <b>x</b>');
  await consentTo(stage.getByRole('button', { name: 'Abschicken' }));
  await expect(answered).resolves.toMatchObject({ result: { answer: 'send', by: 'user' } });
  await expect.poll(() => windowOf('stage.html')).toMatchObject({ visible: false });

  const ended = (reason: string) => ({ result: { answer: null, reason } });
  await expect(show(question('Schnell?', 1))).resolves.toMatchObject(ended('timeout'));

  // Uses another agent and run, because hiding also blocks later requests of that run. `run1` must
  // still be able to ask its last question.
  const hidden = show(question('Noch da?'), 'a_mats', 'run2');
  await stage.getByText('Noch da?').waitFor();
  const capsule = await pageOf('capsule.html');
  await capsule.locator('.ov-name').first().hover();
  await capsule.getByRole('button', { name: 'Hinweise ausblenden' }).click();
  await expect(hidden).resolves.toMatchObject(ended('hidden_by_user'));
  // Once hidden, the run gets an error for a new card instead of having it shown.
  const again = show({ kind: 'card', title: 'Doch' }, 'a_mats', 'run2');
  await expect(again).resolves.toMatchObject({ error: expect.stringContaining('hidden_by_user') });

  const stopped = show(question('Weiter?'));
  await stage.getByText('Weiter?').waitFor();
  await capsule.getByRole('button', { name: /anhalten$/ }).click();
  await expect(stopped).resolves.toMatchObject(ended('run_ended'));
});

test('clicks pass through what agents show, and their cards can be moved and closed', async () => {
  await start();
  const rect = { x: 600, y: 400, w: 300, h: 40 };
  const highlight = await show({ kind: 'highlight', rect, label: 'Hier' });
  expect(highlight).toMatchObject({ result: { ok: true, placed: { x: 600, w: 300 } } });
  const atEdge = { x: 1840, y: 700, w: 60, h: 40 };
  const last = await show({ kind: 'highlight', id: 'edge', rect: atEdge, label: 'Da' });
  expect(last).toMatchObject({ result: { placed: { x: 1840, w: 60 } } });
  const card = await show({
    kind: 'card',
    title: 'Angebot',
    rect,
    body: [{ type: 'text', text: 'Zwei Nächte' }],
  });
  const { x, y, w, h } = (card.result as { placed: { x: number; y: number; w: number; h: number } }).placed;
  const stage = await pageOf('stage.html');

  // Moves the cursor and allows 200 ms for the window to switch between taking clicks and letting
  // them through.
  const at = async (left: number, top: number) => {
    await app.control.moveCursor({ x: left, y: top });
    await stage.waitForTimeout(200);
    return takesClicks();
  };
  await expect(at(rect.x + 50, rect.y + 20)).resolves.toBe(false);
  // A point near the card's lower edge lets clicks through, while one 15 pixels below its top
  // takes them, so the card can be dragged there.
  await expect(at(x + 20, y + h - 10)).resolves.toBe(false);
  await expect(at(x + 40, y + 15)).resolves.toBe(true);

  await stage.mouse.move(x + 40, y + 15);
  await stage.mouse.down();
  // The card is held 40 pixels from its left and 15 from its top, so dropping it at (240, 615)
  // puts its corner at (200, 600), as expected below.
  await stage.mouse.move(240, 615, { steps: 4 });
  // During a drag the window takes clicks even far from the card, so a fast pointer can't lose it.
  // After the release, the same point lets them through again.
  await expect(at(1500, 900)).resolves.toBe(true);
  await stage.mouse.up();
  await expect.poll(() => at(1500, 900)).toBe(false);
  await expect(at(x + 40, y + 15)).resolves.toBe(false);
  await expect(at(240, 615)).resolves.toBe(true);
  // The card stays where the person has dragged it when its agent updates it.
  const more = await show({
    kind: 'card',
    title: 'Angebot',
    rect,
    body: [{ type: 'text', text: 'Drei Nächte' }],
  });
  expect(more).toMatchObject({ result: { placed: { x: 200, y: 600, w } } });

  await stage.getByRole('button', { name: 'Schließen' }).click();
  await stage.getByText('Drei Nächte').waitFor({ state: 'detached' });
  await show({ op: 'clear' });
  await expect.poll(() => windowOf('stage.html')).toMatchObject({ visible: false });
});
