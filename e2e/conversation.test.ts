import type { Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';
import { afterEach, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { openChannel, signInWith } from './person';

const apps: RunningApp[] = [];
let service: RunningService | undefined;
afterEach(async () => {
  for (const app of apps.splice(0)) await app.close();
  await service?.close();
  service = undefined;
});

/** One person in a window of a known size. Several may share a service. */
async function signedIn(email: string, running: RunningService) {
  const app = await startApp({ service: running });
  apps.push(app);
  const page = await app.page();
  await signInWith(page, email);
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();
  await app.control.moveWindow({ x: 0, y: 0, width: 1280, height: 800 });
  return {
    app,
    page,
    open: (name: string) => openChannel(page, name),
    send: async (text: string, place = 'main') => {
      const field = page.locator(`${place} textarea`);
      await field.fill(text);
      // The list of people and agents takes Enter while it is open.
      await field.press('Escape');
      await field.press('Enter');
    },
  };
}

async function enter({ pace = 0.05 } = {}) {
  service = await startService({ port: 0, pace });
  const { state, say } = service;
  const channelOf = (name: string) => [...state.channels.values()].find((one) => one.name === name)!;
  const agentOf = (name: string) => [...state.agents.values()].find((one) => one.name === name)!;
  return {
    ...(await signedIn('mira@example.com', service)),
    service,
    channelOf,
    agentOf,
    write: (channel: string, content: string) =>
      say({ channel: channelOf(channel), author: { type: 'user', id: 'someone', name: 'Someone' }, content }),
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
  await expect.poll(() => page.getByText(/^199 /).count()).toBe(1);
  await expect.poll(async () => (await place(page)).left).toBe(0);
  write('ideen', 'followed');
  await expect.poll(() => page.getByText('followed').isVisible()).toBe(true);
  expect((await place(page)).left).toBe(0);

  const box = page.locator('main [data-scroll-box]');
  await box.hover();
  await page.mouse.wheel(0, -1400);
  await expect.poll(async () => (await place(page)).left).toBeGreaterThan(1000);
  await page.waitForTimeout(400);
  const { id, offset } = await place(page);
  write('ideen', 'unseen 1');
  write('ideen', 'unseen 2');
  await expect.poll(() => page.locator('main .bw-jump').allInnerTexts()).toEqual(['2 neue Nachrichten']);
  expect(await place(page)).toMatchObject({ id, offset });
  await app.control.moveWindow({ x: 0, y: 0, width: 920, height: 800 });
  await expect.poll(() => box.evaluate((element) => element.clientWidth)).toBeLessThan(700);
  await expect.poll(() => place(page)).toMatchObject({ id, offset });

  await box.evaluate((element) => element.scrollTo({ top: 60 }));
  await page.waitForTimeout(500);
  const first = page.locator('main .msg[id]').first();
  const oldest = await first.getAttribute('id');
  const topOf = () =>
    page.evaluate((row) => document.getElementById(row)?.getBoundingClientRect().top, oldest!);
  const before = await topOf();
  await page.getByRole('button', { name: 'Ältere Nachrichten laden' }).dispatchEvent('click');
  await expect.poll(() => first.getAttribute('id')).not.toBe(oldest);
  expect(Math.abs((await topOf())! - before!)).toBeLessThanOrEqual(1);

  await page.keyboard.press('Control+ArrowDown');
  await expect.poll(async () => (await place(page)).left).toBe(0);
  await expect.poll(() => page.getByRole('button', { name: /neue Nachrichten/ }).count()).toBe(0);
});

test('a page that holds little but thread replies is followed by the one before', async () => {
  const { page, service, channelOf, write, open } = await enter();
  const channel = channelOf('shop');
  const author = { type: 'user', id: 'someone', name: 'Someone' } as const;
  const earlier = (service.state.messages.get(channel.id) ?? []).filter((one) => !one.thread_root_id).length;
  const threadRootId = write('shop', 'Wurzel').id;
  for (let n = 0; n < 49; n += 1) service.say({ channel, author, content: `Antwort ${n}`, threadRootId });
  expect(earlier).toBeGreaterThan(0);
  await open('shop');
  await expect.poll(() => page.locator('main .msg[id]').count()).toBe(earlier + 1);
});

test('an approval runs out by itself; another is allowed', async () => {
  const { page, service, channelOf, agentOf, open } = await enter();
  await open('werkstatt');
  const ask = { agent: agentOf('Otto'), channel: channelOf('werkstatt') };
  const first = service.ask({ ...ask, summary: 'rm -r old', tool: 'os_run_command', seconds: 5 });
  const card = page.locator(`[id="msg-${first.message.id}"]`);
  await expect
    .poll(() => card.innerText())
    .toMatch(/Otto möchte .*Shell-Befehl[\s\S]*abgelehnt in 0:0[345][\s\S]*rm -r old/);
  await expect.poll(() => card.innerText()).toContain('Abgelaufen. Nicht ausgeführt');
  expect(await card.getByRole('button', { name: 'Erlauben' }).count()).toBe(0);

  const second = service.ask({ ...ask, summary: 'look', seconds: 60 });
  const other = page.locator(`[id="msg-${second.message.id}"]`);
  await other.getByRole('button', { name: 'Erlauben' }).click();
  expect(await second.outcome).toBe('approved');
  await expect.poll(() => other.innerText()).toContain('Erlaubt am');
});

test('agents hand work on, are stopped, and answer in a thread beside another channel', async () => {
  const { page, open, send } = await enter({ pace: 1 });
  await open('werkstatt');
  await send('@otto und @mats, rechnet bitte nach');
  const lines = page.locator('main [role=status]');
  await expect.poll(() => lines.filter({ hasText: 'Otto' }).count()).toBe(1);
  await expect.poll(() => lines.filter({ hasText: 'Mats' }).count()).toBe(1);
  await page.getByRole('button', { name: 'Mats anhalten' }).click();
  await expect.poll(() => page.getByRole('button', { name: 'Mats anhalten' }).count()).toBe(0);

  await page.getByRole('button', { name: /3 Antworten/ }).click();
  const thread = page.getByRole('region', { name: 'Thread' });
  await expect.poll(() => thread.locator('.msg[id]').count()).toBe(4);
  await send('Danke!', '.thread');
  await expect.poll(() => thread.getByText('Danke!').isVisible()).toBe(true);
  await expect.poll(() => page.getByRole('button', { name: /3 Antworten/ }).count()).toBe(0);
});

test('a message can be reached, read and deleted by keys alone', async () => {
  const { page, open } = await enter();
  await open('allgemein');
  await page.locator('main textarea').press('Shift+Tab');
  const focused = () => page.evaluate(() => document.activeElement?.id ?? '');
  const ids = await page.locator('main .msg[id]').evaluateAll((rows) => rows.map((row) => row.id));
  expect(await focused()).toBe(ids.at(-1));
  // Out of the list and back in: the conversation stays where it was.
  await page.keyboard.press('Shift+Tab');
  expect((await place(page)).left).toBe(0);
  await page.keyboard.press('Tab');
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
  await expect.poll(() => page.locator(`[id="${ownId}"]`).innerText()).toContain('Nachricht gelöscht');
});

test('two people see the same conversation, near its end and 300 messages back', async () => {
  const mira = await enter();
  const { service, channelOf, write } = mira;
  for (let n = 0; n < 300; n += 1) write('ideen', n === 0 ? 'Sternschnuppe' : `Zeile ${n}`);
  const hannah = await signedIn('hannah@example.com', service);
  await mira.open('ideen');
  await hannah.open('ideen');
  const shown = (page: Page) =>
    page.locator('main .msg[id] > .msg-body').evaluateAll((rows) => rows.map((row) => row.textContent ?? ''));

  await mira.send('Von Mira');
  await expect.poll(async () => (await shown(hannah.page)).at(-1)).toBe('Von Mira');
  await hannah.send('Von Hannah');
  await expect.poll(async () => (await shown(mira.page)).slice(-2)).toEqual(['Von Mira', 'Von Hannah']);
  expect((await shown(hannah.page)).slice(-2)).toEqual(['Von Mira', 'Von Hannah']);

  const sent = (service.state.messages.get(channelOf('ideen').id) ?? []).find(
    (message) => message.content === 'Von Hannah',
  )!;
  service.service.talk.update(sent, { content: 'Neu', edited_at: service.state.now() });
  for (const { page } of [mira, hannah])
    await expect.poll(async () => (await shown(page)).at(-1)).toBe('Neu (bearbeitet)');

  const row = mira.page.locator(`[id="msg-${sent.id}"]`).first();
  await row.hover();
  await row.getByRole('button', { name: 'Im Thread antworten' }).click();
  await mira.send('Gern', '.thread');
  await hannah.page.getByRole('button', { name: '1 Antwort' }).click();
  await expect.poll(() => hannah.page.locator('.thread').getByText('Gern', { exact: true }).count()).toBe(1);

  const own = hannah.page.locator(`main [id="msg-${sent.id}"]`);
  await own.hover();
  await own.getByRole('button', { name: 'Mehr' }).click();
  await hannah.page.getByRole('menuitem', { name: 'Löschen' }).click();
  await hannah.page.getByRole('alertdialog').getByRole('button', { name: 'Löschen' }).click();
  await expect
    .poll(() => mira.page.locator(`main [id="msg-${sent.id}"]`).innerText())
    .toMatch(/Nachricht gelöscht\s*1 Antwort/);

  // A jump back opens a window in the list; reading on from there must leave nothing out.
  const old = [...service.state.messages.get(channelOf('ideen').id)!].find(
    (one) => one.content === 'Sternschnuppe',
  )!;
  await hannah.open('lager');
  await hannah.page.evaluate(
    ([channelId, messageId]) =>
      window.bolmBridge?.notify({
        title: 'Someone',
        body: '',
        key: `${channelId}:main`,
        channelId,
        messageId,
      }),
    [old.channel_id, old.id] as const,
  );
  await hannah.app.control.pressNotification('Someone');
  await expect.poll(() => hannah.page.locator('main').getByText('Sternschnuppe').isVisible()).toBe(true);
  await mira.send('Zum Schluss');
  const box = hannah.page.locator('main [data-scroll-box]');
  await box.hover();
  await expect
    .poll(async () => {
      await hannah.page.mouse.wheel(0, 3000);
      return (await shown(hannah.page)).at(-1);
    })
    .toBe('Zum Schluss');
  const lines = (await shown(hannah.page)).filter((text) => text.startsWith('Zeile'));
  expect(lines).toEqual(Array.from({ length: 299 }, (_, n) => `Zeile ${n + 1}`));
});
