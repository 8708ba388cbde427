import type { Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';

const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000 });

let app: RunningApp | undefined;
let service: RunningService | undefined;
afterEach(async () => {
  await app?.close();
  await service?.close();
  app = undefined;
  service = undefined;
});

/** Signed in as Mira, in a window of a known size. */
async function enter({ pace = 0.05 } = {}) {
  service = await startService({ port: 0, pace });
  app = await startApp({ service });
  const answer = await fetch(`${service.url}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: 'mira@example.com', password: 'bolm-demo-2026' }),
  });
  const { token, refreshToken } = (await answer.json()) as { token: string; refreshToken: string };
  await (await app.page()).evaluate((session) => window.bolmBridge?.setSession(session), {
    token,
    refreshToken,
  });
  await (await app.page()).evaluate(() => window.bolmBridge?.setAuthWindow(false));
  await app.control.moveWindow({ x: 0, y: 0, width: 1280, height: 800 });
  const page = await app.page();
  await page.reload();
  const { state, say } = service;
  const channelOf = (name: string) => [...state.channels.values()].find((one) => one.name === name)!;
  const agentOf = (name: string) => [...state.agents.values()].find((one) => one.name === name)!;
  return {
    app,
    page,
    service,
    channelOf,
    agentOf,
    write: (channel: string, content: string) =>
      say({ channel: channelOf(channel), author: { type: 'user', id: 'someone', name: 'Someone' }, content }),
    open: (name: string) => page.locator('.sidebar').getByText(name, { exact: true }).first().click(),
  };
}

/** The first message in sight, how far it stands from the top, and what is left below. */
const place = (page: Page) =>
  page.locator('main [data-scroll-box]').evaluate((box) => {
    const { top } = box.getBoundingClientRect();
    const row = [...box.querySelectorAll('.msg[id]')].find((one) => one.getBoundingClientRect().bottom > top);
    return {
      id: row?.id,
      offset: row ? Math.round(row.getBoundingClientRect().top - top) : 0,
      left: Math.round(box.scrollHeight - box.scrollTop - box.clientHeight),
    };
  });

test('a reader keeps the place while messages arrive, older ones load and the window changes', async () => {
  const { app, page, write, open } = await enter();
  for (let n = 0; n < 200; n += 1) write('ideen', `${n} ${'word '.repeat((n * 7) % 50)}`);
  await open('ideen');
  await soon(() => page.getByText(/^199 /).count()).toBe(1);
  await soon(async () => (await place(page)).left).toBe(0);
  write('ideen', 'followed');
  await soon(() => page.getByText('followed').isVisible()).toBe(true);
  expect((await place(page)).left).toBe(0);

  const box = page.locator('main [data-scroll-box]');
  await box.hover();
  await page.mouse.wheel(0, -1400);
  await soon(async () => (await place(page)).left).toBeGreaterThan(1000);
  await page.waitForTimeout(400);
  const { id, offset } = await place(page);
  write('ideen', 'unseen 1');
  write('ideen', 'unseen 2');
  await soon(() => page.locator('main .bw-jump').allInnerTexts()).toEqual(['2 neue Nachrichten']);
  expect(await place(page)).toMatchObject({ id, offset });
  await app.control.moveWindow({ x: 0, y: 0, width: 920, height: 800 });
  await soon(() => box.evaluate((element) => element.clientWidth)).toBeLessThan(700);
  await soon(() => place(page)).toMatchObject({ id, offset });

  await box.evaluate((element) => element.scrollTo({ top: 60 }));
  await page.waitForTimeout(500);
  const first = page.locator('main .msg[id]').first();
  const oldest = await first.getAttribute('id');
  const topOf = () =>
    page.evaluate((row) => document.getElementById(row)?.getBoundingClientRect().top, oldest!);
  const before = await topOf();
  await page.getByRole('button', { name: 'Ältere Nachrichten laden' }).dispatchEvent('click');
  await soon(() => first.getAttribute('id')).not.toBe(oldest);
  expect(Math.abs((await topOf())! - before!)).toBeLessThanOrEqual(1);

  await page.keyboard.press('Control+ArrowDown');
  await soon(async () => (await place(page)).left).toBe(0);
  await soon(() => page.getByRole('button', { name: /neue Nachrichten/ }).count()).toBe(0);
});

test('an approval runs out by itself; another is allowed', async () => {
  const { page, service, channelOf, agentOf, open } = await enter();
  await open('werkstatt');
  const ask = { agent: agentOf('Otto'), channel: channelOf('werkstatt') };
  const first = service.ask({ ...ask, summary: 'rm -r old', tool: 'os_run_command', seconds: 5 });
  const card = page.locator(`[id="msg-${first.message.id}"]`);
  await soon(() => card.innerText()).toMatch(
    /Otto möchte .*Shell-Befehl[\s\S]*abgelehnt in 0:0[345][\s\S]*rm -r old/,
  );
  await soon(() => card.innerText()).toContain('Abgelaufen. Nicht ausgeführt');
  expect(await card.getByRole('button', { name: 'Erlauben' }).count()).toBe(0);

  const second = service.ask({ ...ask, summary: 'look', seconds: 60 });
  const other = page.locator(`[id="msg-${second.message.id}"]`);
  await other.getByRole('button', { name: 'Erlauben' }).click();
  expect(await second.outcome).toBe('approved');
  await soon(() => other.innerText()).toContain('Erlaubt am');
});

test('agents hand work on, are stopped, and answer in a thread beside another channel', async () => {
  const { page, open } = await enter({ pace: 1 });
  await open('werkstatt');
  const write = async (text: string) => {
    const field = page.locator('main textarea');
    await field.fill(text);
    await field.press('Escape');
    await field.press('Enter');
  };
  await write('@otto und @mats, rechnet bitte nach');
  const lines = page.locator('main [role=status]');
  await soon(() => lines.filter({ hasText: 'Otto' }).count()).toBe(1);
  await soon(() => lines.filter({ hasText: 'Mats' }).count()).toBe(1);
  await page.getByRole('button', { name: 'Mats anhalten' }).click();
  await soon(() => page.getByRole('button', { name: 'Mats anhalten' }).count()).toBe(0);

  await page.getByRole('button', { name: /3 Antworten/ }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  await soon(() => thread.locator('.msg[id]').count()).toBe(4);
  await thread.locator('textarea').fill('Danke!');
  await thread.locator('textarea').press('Enter');
  await soon(() => thread.getByText('Danke!').isVisible()).toBe(true);
  await soon(() => page.getByRole('button', { name: /3 Antworten/ }).count()).toBe(0);
});

test('a message can be reached, read and deleted by keys alone', async () => {
  const { page, open } = await enter();
  await open('allgemein');
  await page.locator('main textarea').press('Shift+Tab');
  const focused = () => page.evaluate(() => document.activeElement?.id ?? '');
  const ids = await page.locator('main .msg[id]').evaluateAll((rows) => rows.map((row) => row.id));
  expect(await focused()).toBe(ids.at(-1));
  const own = page.locator('main .msg[data-look="mine"]').last();
  const ownId = await own.getAttribute('id');
  for (let n = 0; n < 10 && (await focused()) !== ownId; n += 1) await page.keyboard.press('ArrowUp');
  expect(await focused()).toBe(ownId);
  await own.getByRole('button', { name: 'Mehr' }).press('Enter');
  await page.getByRole('menuitem', { name: 'Löschen' }).press('Enter');
  await page
    .getByRole('alertdialog')
    .or(page.getByRole('dialog'))
    .getByRole('button', { name: 'Löschen' })
    .press('Enter');
  await soon(() => page.locator(`[id="${ownId}"]`).innerText()).toContain('Nachricht gelöscht');
});
