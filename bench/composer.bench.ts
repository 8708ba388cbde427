/*
 * Builds the composer page once and measures typing in it beside a small and a large channel. For
 * each size, `typing` opens one tab per side and returns a measure that only types, so `compare`
 * doesn't time the loading. All tabs stay open until the browser closes.
 */
import { openBrowser } from './browser';
import { buildPage } from './build-page';
import { compare, type Measure } from './compare';
import type { ComposerBench } from './pages/composer/main';

declare global {
  interface Window {
    composer: ComposerBench;
  }
}

/** Compares the time of a key press in the composer with that in a bare text area, each below a channel. */
export default async function benchComposer(): Promise<void> {
  const address = await buildPage('composer');
  const browser = await openBrowser();
  try {
    for (const count of [100, 2000]) {
      const typing = async (side: 'ours' | 'peer'): Promise<Measure> => {
        const page = await browser.newPage({ viewport: { width: 900, height: 820 } });
        page.on('pageerror', (error) => console.error(error));
        await page.goto(address);
        await page.evaluate(([who, n]) => window.composer.open(who, n), [side, count] as const);
        // The returned function runs once a round in the same tab. Browsers throttle tabs in the
        // background, so it brings its own tab to the front before typing.
        return async () => {
          await page.bringToFront();
          return page.evaluate(() => window.composer.sentence());
        };
      };
      await compare({
        name: `A sentence typed beside ${count} rich messages, each key up to its layout`,
        ours: await typing('ours'),
        peer: await typing('peer'),
        peerName: 'a bare text area',
        rounds: 45,
      });
    }
  } finally {
    await browser.close();
  }
}
