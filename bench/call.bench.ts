import { openBrowser } from './browser';
import { buildPage } from './build-page';
import type { CallBench } from './pages/call/main';

declare global {
  interface Window {
    call: CallBench;
  }
}

const ROUNDS = 9;

/** What a call adds to the time between a person's question and the first sound of the answer. */
export default async function benchCall(): Promise<void> {
  const address = await buildPage('call');
  const browser = await openBrowser();
  try {
    const page = await browser.newPage();
    page.on('pageerror', (error) => console.error(error));
    await page.goto(address);
    // Nothing may sound before somebody has done something.
    await page.mouse.click(1, 1);
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1)
      times.push(await page.evaluate(() => window.call.answer()));
    times.sort((a, b) => a - b);
    const told = [times[ROUNDS >> 1], times.at(-1)].map((ms) => `${ms?.toFixed(0)} ms`);
    console.info(`From the end of a question to the answer's first sound, without the service`);
    console.info(`  half of ${ROUNDS} within ${told[0]}, all within ${told[1]}; meant to stay below 150 ms`);
  } finally {
    await browser.close();
  }
}
