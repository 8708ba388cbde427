import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { control } from 'desktop-standin/control';
import { wire } from 'desktop-standin/wire';
import { type Browser, chromium, type Page } from 'playwright-core';
import { type RunningService, startService } from 'service-standin/service';

const root = fileURLToPath(new URL('..', import.meta.url));
const boot = pathToFileURL(join(root, 'standins/desktop/src/boot.ts')).href;

type Control = typeof control;
/** The control object as seen from outside the application process: the same calls, answered later. */
export type RemoteControl = {
  [Name in keyof Control]: (
    ...args: Parameters<Control[Name]>
  ) => Promise<Awaited<ReturnType<Control[Name]>>>;
};

export interface StartOptions {
  /** `de-DE` unless told otherwise. */
  locale?: string;
  colorScheme?: 'light' | 'dark';
  /** Arguments for the application, as a shell or the system would give them. */
  args?: string[];
  env?: Record<string, string>;
  /** A home folder to keep between starts; else a temporary one that goes away. */
  profile?: string;
  /** A service that runs already. */
  service?: RunningService;
  /** Show what the application prints. */
  verbose?: boolean;
}

class AppProcess {
  readonly child: ChildProcess;
  readonly ended: Promise<number | null>;
  output = '';
  #calls = new Map<number, { resolve: (value: never) => void; reject: (error: unknown) => void }>();
  #next = 1;

  constructor(args: string[], env: Record<string, string>, verbose: boolean) {
    const node = [
      '--import',
      import.meta.resolve('tsx'),
      '--import',
      boot,
      join(root, 'out/main/index.js'),
      ...args,
    ];
    this.child = spawn(process.execPath, node, {
      cwd: root,
      env: { ...process.env, VITEST: '', ...env },
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    for (const stream of [this.child.stdout, this.child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => {
        this.output += text;
        if (verbose) process.stderr.write(text);
      });
    }
    this.ended = new Promise((done) => this.child.once('exit', done));
    this.child.on('message', (message) => {
      const { standin, answer } = message as { standin: number; answer: string };
      const call = this.#calls.get(standin);
      this.#calls.delete(standin);
      const { value, error } = wire.decode(answer) as { value: never; error?: unknown };
      if (error) call?.reject(error);
      else call?.resolve(value);
    });
    void this.ended.then((code) => {
      const error = new Error(`The application ended with ${code}:\n${this.output.slice(-4000)}`);
      for (const call of this.#calls.values()) call.reject(error);
      this.#calls.clear();
    });
  }

  call(name: string, args: unknown[]): Promise<never> {
    return new Promise((resolve, reject) => {
      if (!this.child.connected)
        return reject(new Error(`The application has ended:\n${this.output.slice(-4000)}`));
      const standin = this.#next++;
      this.#calls.set(standin, { resolve, reject });
      this.child.send({ standin, name, args: wire.encode(args) });
    });
  }
}

/** Starts the built application for real, in a profile of its own, beside a service with demo data. */
export async function startApp(options: StartOptions = {}) {
  const service = options.service ?? (await startService({ port: 0 }));
  const home = resolve(options.profile ?? mkdtempSync(join(tmpdir(), 'bolm-e2e-')));
  const env = {
    BOLM_STANDIN_HOME: home,
    BOLM_STANDIN_DISPLAY: 'headless',
    BOLM_STANDIN_LOCALE: options.locale ?? 'de-DE',
    BOLM_STANDIN_COLOR_SCHEME: options.colorScheme ?? 'light',
    ZAVI_API_URL: service.url,
    ZAVI_WS_URL: service.wsUrl,
    ...options.env,
  };
  const start = (args = options.args ?? []) => new AppProcess(args, env, options.verbose ?? false);
  let running = start();
  let browser: Browser | undefined;

  const control = new Proxy({} as RemoteControl, {
    get:
      (_, name) =>
      (...args: unknown[]) =>
        running.call(String(name), args),
  });

  async function stop(): Promise<number | null> {
    await browser?.close().catch(() => {});
    browser = undefined;
    running.child.kill('SIGTERM');
    const killer = setTimeout(() => running.child.kill('SIGKILL'), 10_000);
    const code = await running.ended;
    clearTimeout(killer);
    return code;
  }

  return {
    service,
    control,
    profile: home,
    /** What the application has printed so far. */
    output: () => running.output,
    /** Its exit code, once it ends by itself. */
    ended: () => running.ended,
    /** The page of a window, by default the first one that is visible. Waits until it has loaded. */
    async page(window?: number): Promise<Page> {
      const { endpoint, target } = await control.reach(window);
      if (!browser?.isConnected()) browser = await chromium.connect(endpoint);
      for (const context of browser.contexts()) {
        // A client that doesn't listen would answer the host's own questions to the page.
        context.removeAllListeners('dialog');
        context.on('dialog', () => {});
        for (const page of context.pages()) {
          const session = await context.newCDPSession(page);
          const { targetInfo } = await session.send('Target.getTargetInfo');
          await session.detach();
          if (targetInfo.targetId !== target) continue;
          await page.waitForLoadState();
          return page;
        }
      }
      throw new Error('The page of the window has gone');
    },
    /** Starts the program a second time beside the running one and gives its exit code. */
    startAgain: (...args: string[]) => start(args).ended,
    /** Quits as a person would and starts again in the same profile. */
    async restart(...args: string[]): Promise<void> {
      await stop();
      running = start(args);
    },
    async close(): Promise<void> {
      await stop();
      if (!options.service) await service.close();
      if (!options.profile) rmSync(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

export type RunningApp = Awaited<ReturnType<typeof startApp>>;
