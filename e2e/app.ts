import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { AppProcess, type RemoteControl } from 'desktop-standin/app-process';
import { type Browser, chromium, type Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';

const builtApp = fileURLToPath(new URL('../out/main/index.js', import.meta.url));

export interface StartOptions {
  /** `de-DE` unless told otherwise. */
  locale?: string;
  colorScheme?: 'light' | 'dark';
  /** The system that the application takes this machine for. */
  platform?: 'darwin' | 'win32';
  /** Arguments for the application, as a shell or the system would give them. */
  args?: string[];
  env?: Record<string, string>;
  /** A home folder to keep between starts; else a temporary one that goes away. */
  profile?: string;
  /** Nobody has seen the tour yet, so it starts by itself and covers the workspace. */
  firstTime?: boolean;
  /** A service that runs already. */
  service?: RunningService;
  /** How long agents take compared with real ones, if this starts its own service. */
  pace?: number;
  /** Another copy of the built application, as an installer holds it. */
  program?: string;
  /** Show what the application prints. */
  verbose?: boolean;
}

/** Applications that nobody has closed. Those that a test starts are closed after it. */
export const runningApps = new Set<RunningApp>();

/** As the application keeps it once a person has seen the tour. */
function markTourSeen(home: string, service: RunningService): void {
  const folder = join(home, '.config', 'zavi-bolm-dev');
  const file = join(folder, 'tour.json');
  if (existsSync(file)) return;
  const seen = [...service.state.users.keys()].map((id) => [id, { at: 0, version: 2 }]);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, JSON.stringify({ seen: Object.fromEntries(seen) }));
}

/** Starts the built application for real, in a profile of its own, beside a service with demo data. */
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
    // The usual shell of the system that is played may be missing here.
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
      // A client that doesn't listen would answer the host's own questions to the page.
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
    /** Tray, menus, dialogs, power, displays and the rest of the machine. */
    get control(): RemoteControl {
      return running.control;
    },
    /** What the application has printed so far. */
    output: () => running.output,
    /** Its exit code, once it ends by itself. */
    ended: () => running.ended,
    /** The page of a window, by default the first one that is visible. Waits until it has loaded. */
    async page(window?: number): Promise<Page> {
      const { endpoint, target } = await running.control.reach(window);
      if (!browser?.isConnected()) browser = await chromium.connect(endpoint);
      const page = await findPage(target);
      if (!page) throw new Error('The page of the window has gone');
      await page.waitForLoadState();
      return page;
    },
    /** Starts the program a second time beside the running one and gives its exit code. */
    startAgain: (...args: string[]) => start(args).ended,
    /** Quits as a person would and starts again in the same profile. */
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
