/*
 * Starts an application script in a child Node process and calls functions inside it over the IPC
 * channel. Each call through `control` gets a number, waits in a map and is settled by the answer
 * that carries the same number. Calls still waiting when the process exits are rejected with the
 * end of its output.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { pathToFileURL } from 'node:url';
import type { control } from './control';
import { wire } from './wire';

type Control = typeof control;
/** The functions of `control` for other processes, where all of them return promises. */
export type RemoteControl = {
  /**
   * `Awaited` keeps promises from nesting: functions returning string and Promise<string> both
   * become Promise<string>.
   */
  [Name in keyof Control]: (
    ...args: Parameters<Control[Name]>
  ) => Promise<Awaited<ReturnType<Control[Name]>>>;
};

interface Waiting {
  resolve(value: unknown): void;
  reject(error: unknown): void;
}

/** Runs a built application on the stand-in, in a separate process. */
export class AppProcess {
  readonly ended: Promise<number | null>;
  readonly control: RemoteControl;
  /** The application's output. */
  output = '';
  #child: ChildProcess;
  #calls = new Map<number, Waiting>();
  #next = 1;

  constructor(
    script: string,
    args: string[],
    env: Record<string, string>,
    onOutput?: (text: string) => void,
  ) {
    const compiled = process.env.BOLM_STANDIN_COMPILED;
    // Preloads run before the application's script. Without a compiled one, tsx comes first so
    // that Node can load boot.ts.
    const boot = compiled
      ? ['--import', pathToFileURL(compiled).href]
      : ['--import', import.meta.resolve('tsx'), '--import', new URL('./boot.ts', import.meta.url).href];
    const node = [...boot, script, ...args];
    // `env` is spread last, so it wins over the inherited variables and the blanked VITEST.
    this.#child = spawn(process.execPath, node, {
      env: { ...process.env, VITEST: '', ...env },
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    for (const stream of [this.#child.stdout, this.#child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => {
        this.output += text;
        onOutput?.(text);
      });
    }
    this.ended = new Promise((done) => this.#child.once('exit', done));
    this.#child.on('message', (message) => this.#settle(message as { standin: number; answer: string }));
    void this.ended.then((code) => {
      for (const call of this.#calls.values()) call.reject(this.#gone(code));
      this.#calls.clear();
    });
    // Any property read gives a function that sends its own name, so no list of the functions is
    // needed here.
    this.control = new Proxy({} as RemoteControl, {
      get:
        (_, name) =>
        (...values: unknown[]) =>
          this.#call(String(name), values),
    });
  }

  #gone = (code: number | null) =>
    new Error(`The application ended with ${code}:\n${this.output.slice(-4000)}`);

  #call(name: string, args: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      // After the channel has closed no answer can come, so the call fails at once.
      if (!this.#child.connected) return reject(this.#gone(this.#child.exitCode));
      const standin = this.#next++;
      this.#calls.set(standin, { resolve, reject });
      this.#child.send({ standin, name, args: wire.encode(args) });
    });
  }

  /**
   * The entry is removed before the answer is decoded, so each number is settled at most once.
   */
  #settle({ standin, answer }: { standin: number; answer: string }): void {
    const call = this.#calls.get(standin);
    this.#calls.delete(standin);
    const { value, error } = wire.decode(answer) as { value?: unknown; error?: unknown };
    if (error) call?.reject(error);
    else call?.resolve(value);
  }

  /** Asks the application to quit, as the system does when the person logs out. Kills it if it takes too long. */
  async stop(): Promise<number | null> {
    this.#child.kill('SIGTERM');
    const killer = setTimeout(() => this.#child.kill('SIGKILL'), 25_000);
    const code = await this.ended;
    clearTimeout(killer);
    return code;
  }
}
