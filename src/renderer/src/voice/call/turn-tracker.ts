interface AgentTurn {
  runId: string;
  startedAt: number;
  /** Whether the agent has spoken in this turn, or doesn't have to any more. */
  done: boolean;
}

/** A run that began up to this long before a message was confirmed can still be an answer to that message. */
const SLACK_MS = 1500;

/** Tracks which agents still have to react to what the person said last. All times are in ms. */
export class TurnTracker {
  #postedAt = -1;
  readonly #turns = new Map<string, AgentTurn>();

  constructor(
    private readonly ackMs: number,
    private readonly slackMs = SLACK_MS,
  ) {}

  posted(now: number): void {
    this.#postedAt = now;
    this.#turns.clear();
  }

  /**
   * Returns whether the run is the agent's reaction to what the person said last. With `force`, a second run of an
   * agent replaces the first one if the agent hasn't spoken yet.
   */
  runStarted(runId: string, agentId: string, now: number, startedAt = now, force = false): boolean {
    if (this.#postedAt < 0 || startedAt < this.#postedAt - this.slackMs) return false;
    const turn = this.#turns.get(agentId);
    if (!turn) this.#turns.set(agentId, { runId, startedAt: now, done: false });
    else if (turn.runId === runId || turn.done || !force) return false;
    else turn.runId = runId;
    return true;
  }

  owns(runId: string): string | null {
    return [...this.#turns].find(([, turn]) => turn.runId === runId)?.[0] ?? null;
  }

  /** Records that an agent speaks. Returns true if it is the first time in this turn. */
  spoke(agentId: string): boolean {
    const turn = this.#turns.get(agentId);
    if (!turn || turn.done) return false;
    turn.done = true;
    return true;
  }

  hasSpoken(agentId: string): boolean {
    return this.#turns.get(agentId)?.done === true;
  }

  /** Returns the ids of the agents that have been silent for too long, each of them only once. */
  due(now: number): string[] {
    const late = [...this.#turns].filter(([, turn]) => !turn.done && now - turn.startedAt >= this.ackMs);
    for (const [, turn] of late) turn.done = true;
    return late.map(([agentId]) => agentId);
  }

  pending(): boolean {
    return [...this.#turns.values()].some((turn) => !turn.done);
  }

  drop(): void {
    for (const turn of this.#turns.values()) turn.done = true;
  }
}
