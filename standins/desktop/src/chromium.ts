import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { findChromium } from './chromium-program';
import { paths } from './paths';
import { machine } from './settings';

let started: Promise<BrowserContext> | undefined;
let blankPage: Page | undefined;
const partitions = new Map<string, Promise<BrowserContext>>();

const contextOptions = () => ({
  viewport: null,
  locale: machine.locale,
  colorScheme: machine.colorScheme,
  reducedMotion: machine.reducedMotion ? ('reduce' as const) : ('no-preference' as const),
});

/** Keeps the browser from offering to translate the application. */
function writeFirstPreferences(file: string): void {
  if (!existsSync(file)) writeFileSync(file, JSON.stringify({ translate: { enabled: false } }));
}

async function launch(): Promise<BrowserContext> {
  // `import` would search megabytes of CommonJS code for exported names at every start. `require` doesn't.
  const { chromium } = createRequire(import.meta.url)('playwright-core') as typeof import('playwright-core');
  const program = await findChromium();
  if (program.headlessOnly) machine.display = 'headless';
  const headless = machine.display === 'headless';
  const profile = join(paths.get('sessionData'), 'chromium');
  mkdirSync(join(profile, 'Default'), { recursive: true });
  writeFirstPreferences(join(profile, 'Default', 'Preferences'));
  const context = await chromium.launchPersistentContext(profile, {
    ...contextOptions(),
    executablePath: program.path,
    headless,
    env: { ...(process.env as Record<string, string>), ...program.env },
    // The application handles signals itself, because it asks its windows before it quits.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    args: [
      // Electron lets `file:` pages load modules and read other files.
      '--allow-file-access-from-files',
      '--autoplay-policy=no-user-gesture-required',
      '--enable-unsafe-swiftshader',
      ...(headless || machine.microphone
        ? ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
        : []),
      ...(machine.microphone ? [`--use-file-for-fake-audio-capture=${machine.microphone}`] : []),
      // Opens windows without the browser's toolbars and warnings.
      ...(headless ? [] : ['--app=data:text/html,', '--test-type']),
      ...program.args,
    ],
  });
  context.setDefaultTimeout(0);
  await preparePages(context);
  await context.grantPermissions(['clipboard-read', 'clipboard-write']).catch(() => {});
  blankPage = context.pages()[0];
  context.on('close', () => {
    started = undefined;
    blankPage = undefined;
    partitions.clear();
  });
  return context;
}

/** Adds an unused binding in advance. Pages that open while Playwright adds a context's first binding would miss it. */
async function preparePages(context: BrowserContext): Promise<void> {
  await (await context.exposeBinding('desktopStandinFirst', () => {})).dispose();
}

/** Redirects requests as set in `machine.hosts`. The main page doesn't use this, because it slows down all requests. */
async function withHosts(context: BrowserContext): Promise<BrowserContext> {
  const [domain = '', address = ''] = machine.hosts.split('=');
  if (!address) return context;
  await context.route(
    (url) => url.hostname.endsWith(`.${domain}`),
    async (route) => {
      const { hostname, pathname, search } = new URL(route.request().url());
      const host = hostname.slice(0, -domain.length - 1);
      const response = await route.fetch({ url: `${address}/${host}${pathname}${search}` }).catch(() => null);
      await (response ? route.fulfill({ response }) : route.abort('connectionrefused'));
    },
  );
  return context;
}

/** Returns the browser context of a storage partition. The empty name means the default session. */
export function contextOf(partition: string): Promise<BrowserContext> {
  started ??= launch().catch((error) => {
    started = undefined;
    throw error;
  });
  if (partition === '') return started;
  let context = partitions.get(partition);
  if (!context) {
    context = started
      .then((main) => (main.browser() as Browser).newContext(contextOptions()))
      .then(async (made) => {
        await preparePages(made);
        return made;
      })
      .then(withHosts);
    partitions.set(partition, context);
  }
  return context;
}

export async function newPage(partition: string): Promise<Page> {
  const context = await contextOf(partition);
  if (partition === '' && blankPage) {
    const page = blankPage;
    blankPage = undefined;
    return page;
  }
  if (machine.display === 'headless') return context.newPage();
  // A new tab would hide the first window's page, so request a new window.
  const opened = context.waitForEvent('page');
  const browser = context.browser() as Browser;
  const session = await browser.newBrowserCDPSession();
  await session.send('Target.createTarget', { url: 'about:blank', newWindow: true });
  await session.detach();
  return opened;
}

type Bounds = { left?: number; top?: number; width?: number; height?: number };

/** Moves, resizes, minimises or restores the real window that shows the page. */
export async function placeWindow(
  page: Page,
  bounds: Bounds | { windowState: 'normal' | 'minimized' },
): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const { windowId } = await session.send('Browser.getWindowForTarget');
  await session.send('Browser.setWindowBounds', { windowId, bounds });
  await session.detach();
}

export const isChromiumRunning = () => started !== undefined;

/** The address at which other processes, such as tests, can connect to the browser. */
let shared: Promise<string> | undefined;
export function shareChromium(): Promise<string> {
  shared ??= contextOf('').then(async (context) => {
    const browser = context.browser() as Browser;
    const { endpoint } = await browser.bind('desktop-standin', { host: '127.0.0.1', port: 0 });
    context.on('close', () => {
      shared = undefined;
    });
    return endpoint;
  });
  return shared;
}

export async function closeChromium(): Promise<void> {
  const context = await started?.catch(() => undefined);
  await context?.close().catch(() => {});
}
