import type { Page } from 'playwright-core';
import { startApp } from '../e2e/app';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { buildPage } from './build-page';
import { compare } from './compare';

/**
 * The browser's own "first contentful paint" never comes for content that fades in, as the sign-in does: so the
 * page itself notes the frame in which it stands.
 */
const noteFirst = (name: string, stands: string) => `requestAnimationFrame(function look() {
  if (!(${stands})) requestAnimationFrame(look);
  else requestAnimationFrame(() => performance.mark('${name}'));
});`;
const NOTES = [
  noteFirst('first-content', "document.getElementById('root')?.textContent"),
  noteFirst('composer', "document.querySelector('.composer textarea')"),
];

/** Nobody leaves a page in its first moment, while it still loads what comes after the first picture. */
const REST_MS = 500;

/** From the start of the navigation to what has its mark. */
async function timeTo(mark: 'first-content' | 'composer', page: Page, url: string): Promise<number> {
  await page.waitForTimeout(REST_MS);
  await page.goto(url);
  const shown = await page.waitForFunction((name) => performance.getEntriesByName(name)[0]?.startTime, mark);
  return Number(await shown.jsonValue());
}

export default async function benchStart(): Promise<void> {
  buildIfNeeded();
  const alone = await buildPage('react-alone');
  const app = await startApp();
  try {
    const page = await app.page();
    const address = page.url();
    const other = await page.context().newPage();
    for (const each of [page, other]) {
      for (const content of NOTES) await each.addInitScript({ content });
    }
    const peer = () => timeTo('first-content', other, alone);
    const peerName = 'a page with React alone';
    await compare({
      name: 'Main page, navigation to first content',
      ours: () => timeTo('first-content', page, address),
      peer,
      peerName,
    });
    await signIn(app);
    await compare({
      name: 'Main page, signed in, reload to the composer',
      ours: () => timeTo('composer', page, address),
      peer,
      peerName,
    });
  } finally {
    await app.close();
  }
}
