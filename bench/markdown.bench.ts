/*
 * Times three tasks of Markdown rendering in one browser page, ours against a peer. `against`
 * makes the pair of measures for a task, and `compare` runs them alternately. The rendering
 * happens behind `window.markdown`; this side only passes the task, the side and a running number.
 */
import { openBrowser } from './browser';
import { buildPage } from './build-page';
import { compare, type Measure } from './compare';
import type { MarkdownBench } from './pages/markdown/main';

declare global {
  interface Window {
    markdown: MarkdownBench;
  }
}

/** Compares our Markdown renderer with others in a real browser, as in the application. */
export default async function benchMarkdown(): Promise<void> {
  const address = await buildPage('markdown');
  const browser = await openBrowser();
  try {
    const page = await browser.newPage();
    await page.goto(address);
    // Counts on across all three comparisons, so no number comes twice: 32, 32 and 12 calls, 76 in
    // all.
    let round = 0;
    const measure =
      (what: keyof MarkdownBench, side: 'ours' | 'peer'): Measure =>
      () => {
        round += 1;
        // Functions can't be passed into the page, so the method is chosen there by its name.
        return page.evaluate(([name, who, n]) => window.markdown[name](who, n), [what, side, round] as const);
      };
    const against = (what: keyof MarkdownBench) => ({
      ours: measure(what, 'ours'),
      peer: measure(what, 'peer'),
    });
    await compare({
      name: '200 mixed messages, drawn for the first time',
      ...against('first'),
      peerName: 'react-markdown with GFM',
    });
    await compare({
      name: '200 mixed messages, drawn again',
      ...against('again'),
      peerName: 'react-markdown with GFM',
    });
    await compare({
      name: 'An answer growing to 9,600 characters in 200 steps',
      ...against('growing'),
      peerName: 'streamdown',
      rounds: 5,
    });
  } finally {
    await browser.close();
  }
}
