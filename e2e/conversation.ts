import type { Page } from 'playwright-core';
import type { StartOptions } from './app';
import { openChannel, startSignedIn } from './person';

/** Starts the application with a person signed in, in a window of a fixed size. Several people can share a service. */
export async function signedIn(email: string, options: StartOptions) {
  const { app, page } = await startSignedIn(options, email);
  await app.control.moveWindow({ x: 0, y: 0, width: 1280, height: 800 });
  return {
    app,
    page,
    open: (name: string) => openChannel(page, name),
    send: async (text: string, place = 'main') => {
      const field = page.locator(`${place} .composer textarea`);
      await field.fill(text);
      // While the list of people and agents is open, Enter chooses from it instead of sending.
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

/** Returns the first visible message, its distance from the top, and how far the list can still scroll down. */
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

/** Returns the scroll position once it has stayed the same for two frames. */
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
