import type { Page } from 'playwright-core';
import { startApp } from '../e2e/app';
import { openChannel, signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';

const CHANNELS = ['allgemein', 'buchhaltung', 'ideen', 'shop', 'technik'];
const ROUNDS = 10;

/** Returns the size of the page's heap (in MB) and its number of DOM nodes after garbage collection. */
async function heldBy(page: Page): Promise<{ heap: number; nodes: number }> {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  await session.detach();
  return { heap: usedSize / 1e6, nodes };
}

/** Measures whether memory or DOM nodes leak when the person switches between channels. */
export default async function benchSwitches(): Promise<void> {
  buildIfNeeded();
  const app = await startApp();
  try {
    await signIn(app);
    const page = await app.page();
    const visitAll = async () => {
      for (const name of CHANNELS) await openChannel(page, name);
    };
    // The first visits load code and data that stay in memory.
    for (let round = 0; round < 2; round += 1) await visitAll();
    const before = await heldBy(page);
    for (let round = 0; round < ROUNDS; round += 1) await visitAll();
    const after = await heldBy(page);
    const summary = ({ heap, nodes }: typeof before) => `${heap.toFixed(1)} MB and ${nodes} nodes`;
    console.info(
      `${ROUNDS * CHANNELS.length} switches between channels\n  before ${summary(before)}, after ${summary(after)}`,
    );
  } finally {
    await app.close();
  }
}
