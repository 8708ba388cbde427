import { type LocalClient, openClient } from './client';
import type { LocalServerConfig } from './draft';
import { type ConnectProblem, connectProblem } from './failures';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

interface Line {
  opening: Promise<LocalClient>;
  client?: LocalClient;
}

/**
 * One MCP server on this computer or in its network, with one connection for all calls. When its configuration
 * changes, the instance is stopped and replaced.
 */
export class LocalServer {
  state: 'idle' | 'starting' | 'running' | 'error' = 'idle';
  lastError: ConnectProblem | null = null;
  toolsCount: number | null = null;
  #line: Line | null = null;
  #pause = FIRST_PAUSE_MS;
  #retry: NodeJS.Timeout | undefined;
  #stopped = false;

  constructor(
    readonly config: LocalServerConfig,
    private readonly headers: Record<string, string>,
    /** Called after each change of state. `news` is true if the service should be notified too. */
    private readonly changed: (news: boolean) => void,
  ) {}

  /** Returns the connection, and opens it if necessary. Rejects if that fails, but retries follow in the background. */
  async connect(): Promise<LocalClient> {
    if (this.#stopped) throw new Error('stopped');
    this.#line ??= this.#open();
    return this.#line.opening;
  }

  connectSoon(): void {
    this.connect().catch(() => {});
  }

  /** Closes a dead connection, so that the next call opens a new one. If there is a new one already, it stays. */
  giveUp(client: LocalClient): void {
    if (this.#line?.client !== client) return;
    // Cleared before closing, so that the end isn't treated as a lost connection.
    this.#line = null;
    // Waits for the other calls, because the server may have cut off only one of them.
    void client.close(true);
  }

  /** Loads the list of tools from the server again. */
  async readTools(client: LocalClient): Promise<void> {
    await client.readTools();
    this.toolsCount = client.tools.length;
    this.changed(false);
  }

  /** Disconnects for good, and ends the session at the server. `gently` waits for running calls first. */
  async stop(gently = false): Promise<void> {
    this.#stopped = true;
    clearTimeout(this.#retry);
    const client = this.#line?.client;
    this.#line = null;
    await client?.close(gently);
  }

  #open(): Line {
    const line: Line = {
      opening: openClient(this.config.url, this.headers, (why) => this.#lost(line, why)).then(
        (client) => this.#opened(line, client),
        (error) => this.#failed(line, error),
      ),
    };
    // The state remains `error` during retries.
    if (this.state !== 'error') this.state = 'starting';
    this.changed(false);
    return line;
  }

  #opened(line: Line, client: LocalClient): LocalClient {
    if (this.#line !== line) {
      void client.close();
      throw new Error('stopped');
    }
    line.client = client;
    clearTimeout(this.#retry);
    this.#pause = FIRST_PAUSE_MS;
    this.state = 'running';
    this.lastError = null;
    this.toolsCount = client.tools.length;
    this.changed(true);
    return client;
  }

  #failed(line: Line, error: unknown): never {
    if (this.#line === line) this.#tryLater(connectProblem(error));
    throw error;
  }

  #lost(line: Line, why: ConnectProblem): void {
    if (this.#line !== line) return;
    console.info(`[MCP lokal] ${this.config.id}: Verbindung beendet`);
    this.#tryLater(why);
  }

  #tryLater(problem: ConnectProblem): void {
    this.#line = null;
    this.state = 'error';
    this.lastError = problem;
    // An agent's call may have tried to connect in the meantime, and have set a timer too.
    clearTimeout(this.#retry);
    this.#retry = setTimeout(() => this.connectSoon(), this.#pause);
    this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE_MS);
    this.changed(true);
  }
}
