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
 * One server on this computer or in its network, and the connection that everybody shares. Whoever changes its
 * configuration stops it and makes a new one.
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
    /** `news` when the service should hear of it, too. */
    private readonly changed: (news: boolean) => void,
  ) {}

  /** The connection, made if need be. What fails is tried again until it works. */
  async connect(): Promise<LocalClient> {
    if (this.#stopped) throw new Error('stopped');
    this.#line ??= this.#open();
    return this.#line.opening;
  }

  connectSoon(): void {
    this.connect().catch(() => {});
  }

  /** Gives a dead connection up; the next call makes another. One that was made meanwhile stays. */
  giveUp(client: LocalClient): void {
    if (this.#line?.client !== client) return;
    // First, so that its end is no loss.
    this.#line = null;
    // The server may have cut off a single call.
    void client.close(true);
  }

  /** Asks the server anew for its tools. */
  async readTools(client: LocalClient): Promise<void> {
    await client.readTools();
    this.toolsCount = client.tools.length;
    this.changed(false);
  }

  /** For good; done once the server has been told. `gently` lets the calls that run end first. */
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
    // While it is tried again, an error stays one.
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
    // A call may have tried in between.
    clearTimeout(this.#retry);
    this.#retry = setTimeout(() => this.connectSoon(), this.#pause);
    this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE_MS);
    this.changed(true);
  }
}
