import type { Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';
import { afterEach } from 'vitest';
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
export async function signedIn(email: string, running: RunningService) {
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

export async function enter({ pace = 0.05 } = {}) {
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
export const place = (page: Page) =>
  page.locator('main [data-scroll-box]').evaluate((box) => {
    const { top } = box.getBoundingClientRect();
    const row = [...box.querySelectorAll('.msg[id]')].find((one) => one.getBoundingClientRect().bottom > top);
    return {
      id: row?.id,
      offset: row ? Math.round(row.getBoundingClientRect().top - top) : 0,
      left: Math.round(box.scrollHeight - box.scrollTop - box.clientHeight),
    };
  });

/** The place once two frames have passed without a change. */
export async function restingPlace(page: Page): Promise<Awaited<ReturnType<typeof place>>> {
  for (let last = ''; ; ) {
    await page.evaluate(
      () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
    );
    const now = await place(page);
    if (JSON.stringify(now) === last) return now;
    last = JSON.stringify(now);
  }
}
