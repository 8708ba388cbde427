import { serviceNow } from '@shared/service-clock';
import { textOf } from 'bolm-ui/fields';
import { isOpenTrace, type RunTrace, type RunTraces } from 'bolm-ui/runs/trace';
import type { RunStep } from '@/lib/records/runs';
import type { CallTarget } from '../call-target';
import { isRunForCallPlace } from './call-place';
import { earlySentence } from './early-sentence';
import { type Emotion, parseEmotionTag } from './emotion';
import { TurnTracker } from './turn-tracker';

/** So long an agent may be silent before it says that it is at work. */
const ACK_MS = 2500;
const CHECK_MS = 400;
const SETTLE_MS = 600;

interface CallRun {
  agentId: string;
  /** What it has written so far. */
  text: string;
  toolStarted: boolean;
  /** Nothing more is said before its message is there. */
  done: boolean;
  /** What was said of its answer ahead of time. */
  spoken: string | null;
  settle?: ReturnType<typeof setTimeout>;
}

interface RunsHost {
  /** A run has begun that owes the person a word. */
  onRun: (agentId: string) => void;
  onEarly: (agentId: string, text: string, runId: string, emotion: Emotion | null) => void;
  /** An agent has been silent for too long. */
  onSilence: (agentId: string) => void;
}

/** Follows the agents' work for a call, to hear the beginning of an answer before the whole of it is written. */
export class CallRuns {
  /** What the person has said in the call. */
  readonly roots = new Set<string>();
  /** Agents that have come to work there since the call began. */
  readonly joined = new Set<string>();
  readonly #tracker = new TurnTracker(ACK_MS);
  readonly #runs = new Map<string, CallRun>();
  /** The person has interrupted them: nobody wants to hear their answers any more. */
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

  /** Agents with any open run in the call's channel. */
  busyInChannel(): string[] {
    return this.#open().flatMap((run) => (run.channelId === this.target.channelId ? run.agentId : []));
  }

  /** Agents that work for the call. */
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

  /** The whole answer is there. Gives what has been said of it. */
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

  /** The person speaks about something else now. */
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
