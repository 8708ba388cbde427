import { serviceNow } from '@shared/service-clock';
import { textOf } from 'bolm-ui/fields';
import { isOpenTrace, type RunTrace, type RunTraces } from 'bolm-ui/runs/trace';
import type { RunStep } from '@/lib/records/runs';
import type { CallTarget } from '../call-target';
import { isRunForCallPlace } from './call-place';
import { earlySentence } from './early-sentence';
import { type Emotion, parseEmotionTag } from './emotion';
import { TurnTracker } from './turn-tracker';

/** How long an agent may be silent before it says that it is working. */
const ACK_MS = 2500;
const CHECK_MS = 400;
const SETTLE_MS = 600;

interface CallRun {
  agentId: string;
  /** The text that the agent has written so far. */
  text: string;
  toolStarted: boolean;
  /** Whether nothing more is read aloud until the complete message arrives. */
  done: boolean;
  /** The part of the answer that was read aloud before the answer was complete. */
  spoken: string | null;
  settle?: ReturnType<typeof setTimeout>;
}

interface RunsHost {
  /** Called when an agent begins to work on what the person has said. */
  onRun: (agentId: string) => void;
  onEarly: (agentId: string, text: string, runId: string, emotion: Emotion | null) => void;
  /** Called when an agent has worked for a while without saying anything. */
  onSilence: (agentId: string) => void;
}

/** Follows the agents' runs during a call, so that an answer can be read aloud before all of it is written. */
export class CallRuns {
  /** Ids of the messages that the person has sent in the call. */
  readonly roots = new Set<string>();
  /** Ids of the agents that have worked in the call's conversation since the call began. */
  readonly joined = new Set<string>();
  readonly #tracker = new TurnTracker(ACK_MS);
  readonly #runs = new Map<string, CallRun>();
  /** Ids of the runs that the person has interrupted. Their answers aren't read aloud any more. */
  readonly #stale = new Set<string>();
  readonly #startedAt = serviceNow();
  #check: ReturnType<typeof setInterval> | undefined;
  #traces: RunTraces = new Map();

  constructor(
    private readonly target: CallTarget,
    private readonly host: RunsHost,
  ) {}

  posted(): void {
    this.#tracker.posted(serviceNow());
  }

  isStale = (runId: string | undefined): boolean => runId !== undefined && this.#stale.has(runId);

  #open(): RunTrace[] {
    return [...this.#traces.values()].filter(isOpenTrace);
  }

  #isHere = ({ agentId, channelId, threadRootId }: RunTrace): boolean =>
    isRunForCallPlace(
      { agent_id: agentId, channel_id: channelId, thread_root_id: threadRootId },
      this.target,
      this.roots,
    );

  /** Returns the ids of the agents that have an open run in the call's channel, even if it isn't part of the call. */
  busyInChannel(): string[] {
    return this.#open().flatMap((run) => (run.channelId === this.target.channelId ? run.agentId : []));
  }

  /** Returns the ids of the agents that are working for the call. */
  working(): string[] {
    const runs = this.#open().filter(
      (run) => this.#isHere(run) && run.startedAt >= this.#startedAt && !this.#stale.has(run.runId),
    );
    return [...new Set(runs.map((run) => run.agentId))];
  }

  follow(traces: RunTraces): void {
    this.#traces = traces;
    for (const run of traces.values()) {
      if (run.startedAt >= this.#startedAt && this.#isHere(run)) this.joined.add(run.agentId);
    }
    for (const run of this.#open()) {
      if (this.#isHere(run) && !this.#runs.has(run.runId) && !this.#tracker.owns(run.runId)) {
        this.#begin(run.runId, run.agentId, run.startedAt);
      }
    }
  }

  #begin(runId: string, agentId: string, startedAt = serviceNow(), force = false): boolean {
    if (this.#stale.has(runId)) return false;
    if (!this.#tracker.runStarted(runId, agentId, serviceNow(), startedAt, force)) return false;
    if (!this.#runs.has(runId)) {
      this.#runs.set(runId, { agentId, text: '', toolStarted: false, done: false, spoken: null });
    }
    this.host.onRun(agentId);
    this.#check ??= setInterval(() => this.#checkSilence(), CHECK_MS);
    return true;
  }

  #checkSilence(): void {
    for (const agentId of this.#tracker.due(serviceNow())) this.host.onSilence(agentId);
    if (!this.#tracker.pending()) this.#rest();
  }

  #rest(): void {
    clearInterval(this.#check);
    this.#check = undefined;
  }

  hearStep(step: RunStep): void {
    const { run_id: runId, agent_id: agentId, kind } = step;
    const isTool = kind === 'tool_start' || kind === 'tool_call';
    if ((!isTool && kind !== 'text') || this.#stale.has(runId)) return;
    if (!isRunForCallPlace(step, this.target, this.roots)) return;
    if (!this.#runs.has(runId) && !this.#begin(runId, agentId, serviceNow(), true)) return;
    const run = this.#runs.get(runId);
    if (!run || run.done) return;
    if (isTool) run.toolStarted = true;
    else run.text += textOf(step.text);
    this.#sayEarly(runId, run);
  }

  #sayEarly(runId: string, run: CallRun, settled = false): void {
    clearTimeout(run.settle);
    if (run.done || this.#stale.has(runId)) return;
    const { emotion, text } = parseEmotionTag(run.text);
    const early = earlySentence(text, run.toolStarted, settled);
    if (early) {
      run.done = true;
      if (!this.#tracker.spoke(run.agentId)) return;
      run.spoken = early;
      this.host.onEarly(run.agentId, early, runId, emotion);
    } else if (run.toolStarted) run.done = true;
    else if (text && !settled) run.settle = setTimeout(() => this.#sayEarly(runId, run, true), SETTLE_MS);
  }

  /** Must be called when an agent's complete answer has arrived. Returns the part that was already read aloud. */
  answered(agentId: string, runId: string | undefined): string | null {
    this.#tracker.spoke(agentId);
    const run =
      (runId && this.#runs.get(runId)) ||
      [...this.#runs.values()].find((one) => one.agentId === agentId && one.spoken !== null);
    if (!run) return null;
    const { spoken } = run;
    this.#finish(run);
    run.spoken = null;
    return spoken;
  }

  #finish(run: CallRun): void {
    run.done = true;
    clearTimeout(run.settle);
  }

  /** Ignores the answers of all open runs in the channel, because the person has interrupted an agent. */
  interrupt(runId: string | undefined): void {
    const open = this.#open().filter((run) => run.channelId === this.target.channelId);
    for (const id of [runId, ...open.map((run) => run.runId)]) if (id) this.#stale.add(id);
    for (const [id, run] of this.#runs) if (this.#stale.has(id)) this.#finish(run);
    this.#tracker.drop();
  }

  end(): void {
    this.#rest();
    for (const run of this.#runs.values()) this.#finish(run);
  }
}
