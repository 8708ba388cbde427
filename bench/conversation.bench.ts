/*
 * Compares how two message lists open at the newest message, then checks each for gaps and jumps
 * while older messages appear. Both sides run in the same page, and the methods on
 * `window.conversation` take the side as an argument. The timing comes first through `compare`;
 * the scroll checks run once per side and are printed directly.
 */
import { openBrowser } from './browser';
import { buildPage } from './build-page';
import { compare, type Measure } from './compare';
import type { ConversationBench } from './pages/conversation/main';

declare global {
  interface Window {
    conversation: ConversationBench;
  }
}

/** Measures how soon the latest of 10,000 messages is visible, and whether scrolling causes gaps or jumps. */
export default async function benchConversation(): Promise<void> {
  const address = await buildPage('conversation');
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({ viewport: { width: 900, height: 820 } });
    page.on('pageerror', (error) => console.error(error));
    await page.goto(address);
    // Both sides share this counter, so no two calls get the same number. With the warm-up, 16
    // rounds of two calls pass 1 to 32.
    let round = 0;
    const opening =
      (side: 'ours' | 'peer'): Measure =>
      () => {
        round += 1;
        return page.evaluate(([who, n]) => window.conversation.opening(who, n), [side, round] as const);
      };
    await compare({
      name: '10,000 messages, opened at the newest',
      ours: opening('ours'),
      peer: opening('peer'),
      peerName: 'virtua',
    });
    for (const side of ['ours', 'peer'] as const) {
      const { blank, frames, way } = await page.evaluate((who) => window.conversation.blankFrames(who), side);
      const jump = await page.evaluate((who) => window.conversation.jump(who), side);
      const name = side === 'ours' ? 'ours' : 'virtua';
      console.info(
        `  ${name}: ${blank} of ${frames} frames with a gap in ${way} px upwards, ${jump} px jump when older ones come in`,
      );
    }
  } finally {
    await browser.close();
  }
}
