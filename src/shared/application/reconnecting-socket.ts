import { serviceSocket } from './service-socket';

const FIRST_DELAY_MS = 2000;
const GOODBYE_MS = 1500;
const PING_MS = 25_000;
/** An attempt to connect is abandoned after this time. The system itself would wait for minutes. */
const ANSWER_MS = 15_000;
/** The close code for a refused token. Retrying would change nothing. */
export const TOKEN_REFUSED = 4001;

interface LiveLineEnds {
  /** Returns null if connecting is pointless. The address contains the token, so it must never be shown or logged. */
  address(): string | null;
  opened(): void;
  closed(code: number): void;
  /** The connection broke or could not be made. */
  failed(): void;
  /** The socket could not even be created. */
  impossible(): void;
  heard(message: { type?: unknown; data?: unknown }): void;
}

/** A socket to the service that reconnects by itself until it is closed or its token is refused. */
export class ReconnectingSocket {
  #socket: WebSocket | null = null;
  #delay = FIRST_DELAY_MS;
  #again: NodeJS.Timeout | undefined;
  #ping: NodeJS.Timeout | undefined;
  #trial: NodeJS.Timeout | undefined;
  /** The service has answered a ping on this or an earlier socket. Only then does silence mean a dead connection. */
  #answers = false;

  constructor(
    private readonly ends: LiveLineEnds,
    private readonly longestDelayMs: number,
  ) {}

  get open(): boolean {
    return this.#socket?.readyState === 1;
  }

  connect(): void {
    const address = this.ends.address();
    if (!address) return;
    let socket: WebSocket;
    try {
      socket = new (serviceSocket())(address);
    } catch {
      this.ends.impossible();
      return;
    }
    this.#socket = socket;
    // Events of a socket that was closed or replaced are ignored.
    const current = () => this.#socket === socket;
    const lost = (code: number) => {
      if (!current()) return;
      this.#socket = null;
      clearInterval(this.#ping);
      clearTimeout(this.#trial);
      if (code !== TOKEN_REFUSED) {
        this.#again = setTimeout(() => this.connect(), this.#delay);
        this.#delay = Math.min(this.#delay * 2, this.longestDelayMs);
      }
      this.ends.closed(code);
    };
    /** Ends the connection without the close event, which would need a response from the other side. */
    const abandon = () => {
      this.ends.failed();
      lost(1006);
      socket.close();
    };
    this.#trial = setTimeout(abandon, ANSWER_MS);
    let heard = true;
    // After a change of network, a dead socket can look open for many minutes.
    const ping = () => {
      if (!heard && this.#answers) return abandon();
      heard = false;
      socket.send('{"type":"ping"}');
    };
    socket.onopen = () => {
      if (!current()) return;
      clearTimeout(this.#trial);
      this.#delay = FIRST_DELAY_MS;
      this.#ping = setInterval(ping, PING_MS);
      this.ends.opened();
    };
    socket.onmessage = ({ data }) => {
      heard = true;
      const message = current() && parse(data);
      if (message && message.type === 'pong') this.#answers = true;
      else if (message) this.ends.heard(message);
    };
    socket.onerror = () => current() && this.ends.failed();
    socket.onclose = ({ code }) => lost(code);
  }

  /** Returns false if the connection isn't open. */
  send(type: string, data: unknown): boolean {
    if (!this.open) return false;
    this.#socket?.send(JSON.stringify({ type, data }));
    return true;
  }

  /** Closes for good. Resolves once everything sent has left, or after a short wait. */
  async close(): Promise<void> {
    clearTimeout(this.#again);
    clearTimeout(this.#trial);
    clearInterval(this.#ping);
    const socket = this.#socket;
    this.#socket = null;
    if (!socket) return;
    await new Promise<void>((done) => {
      socket.onclose = () => done();
      setTimeout(done, GOODBYE_MS).unref();
      socket.close(1000);
    });
  }
}

function parse(data: unknown): { type?: unknown; data?: unknown } | null {
  try {
    const message: unknown = JSON.parse(String(data));
    return typeof message === 'object' ? message : null;
  } catch {
    return null;
  }
}
