import type { BolmConfig } from '@shared/bolm-bridge';
import type { BrowserContext } from 'playwright-core';
import { startApp } from '../e2e/app';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { buildPage } from './build-page';
import { compare } from './compare';

/**
 * Returns a script that sets a performance mark at the first frame in which `condition` is true. The browser's own
 * "first contentful paint" can't be used: it is never reported for content that fades in, such as the sign-in.
 */
const noteFirst = (name: string, condition: string) => `requestAnimationFrame(function look() {
  if (!(${condition})) requestAnimationFrame(look);
  else requestAnimationFrame(() => performance.mark('${name}'));
});`;
const NOTES = [
  noteFirst('first-content', "document.getElementById('root')?.textContent"),
  noteFirst('composer', "document.querySelector('.composer textarea')"),
];

/**
 * Returns a script that replaces the bridge, because the application process only serves the page of its own window.
 * The configuration is real. Nearly all other calls do nothing.
 */
const bridgeWith = (config: BolmConfig) => `{
  const nothing = (done) => Promise.resolve().then(() => done?.());
  const anything = new Proxy(() => {}, {
    get: (_, name) => (name === 'then' ? nothing : anything),
    apply: () => anything,
  });
  const known = { getConfig: async () => (${JSON.stringify(config)}), isFocused: async () => true };
  window.bolmBridge = new Proxy(known, { get: (_, name) => known[name] ?? anything });
}`;

/** The wait before the first query to a page, because queries slow down its start. Most starts take less. */
const REST_MS = 1000;
/** The simulated network delay of the service's responses. */
const WAY_MS = 50;

/**
 * Returns the time from the start of the navigation to the performance mark, in ms. Each load uses a new page, because
 * Playwright makes old ones slower.
 */
async function timeTo(
  mark: 'first-content' | 'composer',
  context: BrowserContext,
  url: string,
  bridge = '',
): Promise<number> {
  const page = await context.newPage();
  try {
    for (const content of [bridge, ...NOTES]) await page.addInitScript({ content });
    await page.goto(url, { waitUntil: 'commit' });
    await page.waitForTimeout(REST_MS);
    const shown = await page.waitForFunction(
      (name) => performance.getEntriesByName(name)[0]?.startTime,
      mark,
    );
    return Number(await shown.jsonValue());
  } finally {
    await page.close();
  }
}

export default async function benchStart(): Promise<void> {
  buildIfNeeded();
  const alone = await buildPage('react-alone');
  const app = await startApp();
  try {
    const main = await app.page();
    const address = main.url();
    const context = main.context();
    const configNow = () => main.evaluate(() => window.bolmBridge!.getConfig());
    const peer = () => timeTo('first-content', context, alone);
    const peerName = 'a page with React alone';
    const signedOut = bridgeWith(await configNow());
    await compare({
      name: 'Main page, navigation to first content',
      ours: () => timeTo('first-content', context, address, signedOut),
      peer,
      peerName,
    });
    await signIn(app);
    await main.locator('.composer textarea').waitFor();
    const signedIn = bridgeWith(await configNow());
    for (const way of [0, WAY_MS]) {
      app.service.switches.set({ rules: [{ path: '*', late: way }] });
      await compare({
        name: `Main page, signed in, to the composer, answers ${way} ms on the way`,
        ours: () => timeTo('composer', context, address, signedIn),
        peer,
        peerName,
      });
    }
  } finally {
    await app.close();
  }
}
