import type { Page } from 'playwright-core';
import type { StartOptions } from './app';
import { openChannel, startSignedIn } from './person';

/** One person in a window of a known size. Several may share a service. */
export async function signedIn(email: string, options: StartOptions) {
  const { app, page } = await startSignedIn(options, email);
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

export async function enter(options: StartOptions = {}) {
  const person = await signedIn('mira@example.com', options);
  const { service } = person.app;
  const { state, say } = service;
  const channelOf = (name: string) => [...state.channels.values()].find((one) => one.name === name)!;
  const agentOf = (name: string) => [...state.agents.values()].find((one) => one.name === name)!;
  return {
    ...person,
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
