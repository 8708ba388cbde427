import { ReconnectingSocket, TOKEN_REFUSED } from '@shared/application/reconnecting-socket';
import { powerMonitor } from 'electron';
import { WS_URL } from '../session/addresses';
import { getAuthToken } from '../session/session';

const HEARTBEAT_MS = 20_000;
const LONGEST_PAUSE_MS = 60_000;

interface LinkEnds {
  /** Set if the service confirms a hello with `registered`. Until then, it doesn't know this computer. */
  confirms?: true;
  /** Returns the data about this computer for hello and heartbeat; null to send neither for this user. */
  hello(userId: string): object | null;
  heard(type: string, data: unknown): void;
  /** Called when `online` or `userId` may have changed. */
  changed(): void;
}

/**
 * A connection over which the service reaches something on this computer, such as local MCP servers. The names of its
 * messages begin with the name of the link.
 */
export class ServiceLink {
  /** Id of the signed-in person; empty until the service has sent it. */
  userId = '';
  /** Whether the service knows this computer. */
  online = false;
  #line: ReconnectingSocket | null = null;
  #heartbeat: NodeJS.Timeout | undefined;
  readonly #waiting = new Set<() => void>();

  constructor(
    private readonly name: string,
    private readonly ends: LinkEnds,
  ) {
    // After the computer slept, a dead connection could go unnoticed for minutes.
    powerMonitor.on('resume', () => {
      if (!this.#line) return;
      void this.stop();
      this.start();
      this.ends.changed();
    });
  }

  /** Connects immediately, even during the pause before a retry. */
  start(): void {
    if (this.#line?.open) return;
    void this.stop();
    if (!getAuthToken()) return;
    this.#line = new ReconnectingSocket(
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

  /** Disconnects. Resolves once all pending messages have been sent. */
  async stop(): Promise<void> {
    clearInterval(this.#heartbeat);
    const line = this.#line;
    this.#line = null;
    this.userId = '';
    this.online = false;
    await line?.close();
  }

  /** Sends the current data about this computer to the service: regularly, and immediately after a change. */
  beat(): void {
    this.#greet('heartbeat');
  }

  send(message: string, data: object): boolean {
    return this.#line?.send(`${this.name}.${message}`, data) ?? false;
  }

  /** Resolves when the link is online, when it can't be, or after `longestMs`. */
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
