import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AppProcess, type RemoteControl } from 'desktop-standin/app-process';
import { type Browser, chromium, type Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';

const builtApp = fileURLToPath(new URL('../out/main/index.js', import.meta.url));

export interface StartOptions {
  /** The default is `de-DE`. */
  locale?: string;
  colorScheme?: 'light' | 'dark';
  /** The operating system that the application believes it runs on. */
  platform?: 'darwin' | 'win32';
  /** Command-line arguments for the application. */
  args?: string[];
  env?: Record<string, string>;
  /** A home folder that is kept when the application closes. By default, a temporary one is used and deleted. */
  profile?: string;
  /** Whether the tour starts by itself. By default it doesn't, because it would cover the workspace. */
  firstTime?: boolean;
  /** A running service to use. By default, the application gets a service of its own. */
  service?: RunningService;
  /** Multiplies the time that agents take: 1 is realistic, tests use less. Has no effect if `service` is set. */
  pace?: number;
  /** The main script of another copy of the application, such as an installed one. */
  program?: string;
  /** Prints the application's output. */
  verbose?: boolean;
}

/** Applications that are still open. Those that a test has started are closed after it. */
export const runningApps = new Set<RunningApp>();

/** Writes the file in which the application remembers who has seen the tour. */
function markTourSeen(home: string, service: RunningService): void {
  const folder = join(home, '.config', 'zavi-bolm-dev');
  const file = join(folder, 'tour.json');
  if (existsSync(file)) return;
  const seen = [...service.state.users.keys()].map((id) => [id, { at: 0, version: 2 }]);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, JSON.stringify({ seen: Object.fromEntries(seen) }));
}

/** Starts the built application in a profile of its own, with a service that has demo data. */
export async function startApp(options: StartOptions = {}) {
  const service = options.service ?? (await startService({ port: 0, pace: options.pace ?? 0.05 }));
  const home = resolve(options.profile ?? mkdtempSync(join(tmpdir(), 'bolm-e2e-')));
  if (!options.firstTime) markTourSeen(home, service);
  const env = {
    BOLM_STANDIN_HOME: home,
    BOLM_STANDIN_DISPLAY: 'headless',
    BOLM_STANDIN_LOCALE: options.locale ?? 'de-DE',
    BOLM_STANDIN_COLOR_SCHEME: options.colorScheme ?? 'light',
    ...(options.platform && { BOLM_STANDIN_PLATFORM: options.platform }),
    // The usual shell of the simulated system may be missing on this machine.
    SHELL: '/bin/sh',
    ...service.env,
    ...options.env,
  };
  const print = options.verbose ? (text: string) => void process.stderr.write(text) : undefined;
  const start = (args = options.args ?? []) => new AppProcess(options.program ?? builtApp, args, env, print);
  let running = start();
  let browser: Browser | undefined;

  async function stop(): Promise<number | null> {
    await browser?.close().catch(() => {});
    browser = undefined;
    return running.stop();
  }

  async function findPage(target: string): Promise<Page | undefined> {
    for (const context of browser?.contexts() ?? []) {
      // Without a listener, Playwright would dismiss the dialogs through which the page talks to the stand-in.
      context.removeAllListeners('dialog');
      context.on('dialog', () => {});
      for (const page of context.pages()) {
        const session = await context.newCDPSession(page);
        const { targetInfo } = await session.send('Target.getTargetInfo');
        await session.detach();
        if (targetInfo.targetId === target) return page;
      }
    }
    return undefined;
  }

  const app = {
    service,
    profile: home,
    /** Controls the simulated machine: tray, menus, dialogs, power, displays and so on. */
    get control(): RemoteControl {
      return running.control;
    },
    /** Returns everything that the application has printed so far. */
    output: () => running.output,
    /** Resolves with the exit code once the application has ended. */
    ended: () => running.ended,
    /** Returns the loaded page of a window, by default of the first visible one. */
    async page(window?: number): Promise<Page> {
      const { endpoint, target } = await running.control.reach(window);
      if (!browser?.isConnected()) browser = await chromium.connect(endpoint);
      const page = await findPage(target);
      if (!page) throw new Error('The page of the window has gone');
      await page.waitForLoadState();
      return page;
    },
    /** Starts a second instance beside the running one. Resolves with its exit code. */
    startAgain: (...args: string[]) => start(args).ended,
    /** Quits as a person would, then starts again in the same profile. */
    async restart(...args: string[]): Promise<void> {
      await stop();
      running = start(args);
    },
    async close(): Promise<void> {
      runningApps.delete(app);
      await stop();
      if (!options.service) await service.close();
      if (!options.profile) rmSync(home, { recursive: true, force: true, maxRetries: 10 });
    },
  };
  runningApps.add(app);
  return app;
}

export type RunningApp = Awaited<ReturnType<typeof startApp>>;
