import type { Page } from 'playwright-core';
import { startApp } from '../e2e/app';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { buildPage } from './build-page';
import { compare } from './compare';

/** From the start of the navigation to the first text or picture on the page. */
async function firstContent(page: Page, url: string): Promise<number> {
  await page.goto(url);
  return page.evaluate(
    () =>
      new Promise<number>((done) => {
        new PerformanceObserver((list) => {
          const paint = list.getEntriesByName('first-contentful-paint')[0];
          if (paint) done(paint.startTime);
        }).observe({ type: 'paint', buffered: true });
      }),
  );
}

export default async function benchStart(): Promise<void> {
  buildIfNeeded();
  const alone = await buildPage('react-alone');
  const app = await startApp();
  try {
    const page = await app.page();
    const address = page.url();
    const other = await page.context().newPage();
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
