import { LiveLine, TOKEN_REFUSED } from '@shared/application/live-line';
import { powerMonitor } from 'electron';
import { WS_URL } from '../session/addresses';
import { getAuthToken } from '../session/session';

const HEARTBEAT_MS = 20_000;
const LONGEST_PAUSE_MS = 60_000;

interface LinkEnds {
  /** The service answers a hello with `registered`, and knows of this computer only then. */
  confirms?: true;
  /** What hello and heartbeat say of this computer; null keeps silent towards this user. */
  hello(userId: string): object | null;
  heard(type: string, data: unknown): void;
  /** `online` or the user is another. */
  changed(): void;
}

/** Over which the service reaches something that only this computer can. Its messages begin with its name. */
export class ServiceLink {
  /** The service's word for who is signed in here; empty until it has said so. */
  userId = '';
  /** The service knows of this computer. */
  online = false;
  #line: LiveLine | null = null;
  #heartbeat: NodeJS.Timeout | undefined;
  readonly #waiting = new Set<() => void>();

  constructor(
    private readonly name: string,
    private readonly ends: LinkEnds,
  ) {
    // A line from before the sleep can be dead for minutes without a word.
    powerMonitor.on('resume', () => {
      if (!this.#line) return;
      void this.stop();
      this.start();
      this.ends.changed();
    });
  }

  /** Connects at once, also where it was waiting to try again. */
  start(): void {
    if (this.#line?.open) return;
    void this.stop();
    if (!getAuthToken()) return;
    this.#line = new LiveLine(
      {
        address() {
          const token = getAuthToken();
          return token ? `${WS_URL}/ws/bolm?token=${encodeURIComponent(token)}` : null;
        },
        opened() {},
        closed: (code) => {
          this.online = false;
          if (code === TOKEN_REFUSED) this.#release();
          this.ends.changed();
        },
        failed() {},
        impossible: () => this.#release(),
        heard: ({ type, data }) => typeof type === 'string' && this.#heard(type, data),
      },
      LONGEST_PAUSE_MS,
    );
    this.#line.connect();
    this.#heartbeat = setInterval(() => this.beat(), HEARTBEAT_MS);
  }

  /** Done once everything that was sent has left. */
  async stop(): Promise<void> {
    clearInterval(this.#heartbeat);
    const line = this.#line;
    this.#line = null;
    this.userId = '';
    this.online = false;
    await line?.close();
  }

  /** Tells the service at once what has changed. */
  beat(): void {
    this.#greet('heartbeat');
  }

  send(message: string, data: object): boolean {
    return this.#line?.send(`${this.name}.${message}`, data) ?? false;
  }

  /** Done when online, when that has become impossible, or in time. */
  async whenOnline(longestMs: number): Promise<void> {
    if (this.online || !this.#line) return;
    await new Promise<void>((done) => {
      this.#waiting.add(done);
      setTimeout(done, longestMs).unref();
    });
  }

  #release(): void {
    for (const done of this.#waiting) done();
    this.#waiting.clear();
  }

  #greet(message: 'hello' | 'heartbeat'): void {
    const hello = this.userId ? this.ends.hello(this.userId) : null;
    if (hello && this.send(message, hello) && !this.ends.confirms) this.#registered();
  }

  #registered(): void {
    if (this.online) return;
    this.online = true;
    this.#release();
    this.ends.changed();
  }

  #heard(type: string, data: unknown): void {
    if (type === 'connected') {
      const id = (data as { user_id?: unknown } | null)?.user_id;
      this.userId = typeof id === 'string' || typeof id === 'number' ? String(id) : '';
      this.#greet('hello');
      this.ends.changed();
    }
    if (type === `${this.name}.registered`) this.#registered();
    this.ends.heard(type, data);
  }
}
