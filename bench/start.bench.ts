import type { Page } from 'playwright-core';
import { startApp } from '../e2e/app';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { buildPage } from './build-page';
import { compare } from './compare';

/**
 * The browser's own "first contentful paint" never comes for content that fades in, as the sign-in does: so the
 * page itself notes the frame in which its first text stands.
 */
const NOTE_FIRST_CONTENT = `requestAnimationFrame(function look() {
  if (!document.getElementById('root')?.textContent) requestAnimationFrame(look);
  else requestAnimationFrame(() => performance.mark('first-content'));
});`;

/** From the start of the navigation to the first text on the page. */
async function firstContent(page: Page, url: string): Promise<number> {
  await page.goto(url);
  const shown = await page.waitForFunction(() => performance.getEntriesByName('first-content')[0]?.startTime);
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
    for (const each of [page, other]) await each.addInitScript({ content: NOTE_FIRST_CONTENT });
    await compare({
      name: 'Main page, navigation to first content',
      ours: () => firstContent(page, address),
      peer: () => firstContent(other, alone),
      peerName: 'a page with React alone',
    });
  } finally {
    await app.close();
  }
}
