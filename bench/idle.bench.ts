/*
 * Measures the load of a signed-in page at rest against that of an empty tab in the same browser
 * context. Both tabs are open before the wait, and they are then measured in turn, never together.
 */
import { startApp } from '../e2e/app';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { measureLoad, type PageLoad } from './page-load';

const SECONDS = 10;
/** The wait until all work after the start is done. */
const SETTLED_MS = 15_000;

const summary = ({ frames, work }: PageLoad) =>
  `${frames.toFixed(1)} frames and ${work.toFixed(1)} ms of work`;

/** Measures how much an open channel works while nothing happens. */
export default async function benchIdle(): Promise<void> {
  buildIfNeeded();
  const app = await startApp();
  try {
    await signIn(app);
    const page = await app.page();
    await page.locator('.composer textarea').waitFor();
    const empty = await page.context().newPage();
    // Puts the application's page back in front of the new tab, since browsers draw fewer frames
    // for a page in the background.
    await page.bringToFront();
    await new Promise((done) => setTimeout(done, SETTLED_MS));
    console.info('A signed-in page at rest, each second');
    // Three rounds of two measurements take about a minute and show how much the values vary.
    for (let round = 0; round < 3; round += 1) {
      const ours = await measureLoad(page, SECONDS);
      const peer = await measureLoad(empty, SECONDS);
      console.info(`  ours ${summary(ours)}, an empty page ${summary(peer)}`);
    }
  } finally {
    await app.close();
  }
}
