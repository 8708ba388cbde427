import { isFailedRun, isStoppedRun } from './run-status';
import {
  isNote,
  type RunPhase,
  type RunRecord,
  type RunTrace,
  type TraceItem,
  type TraceStep,
} from './trace';
import { timeOf, traceItems } from './trace-items';

/** Agents pass work on along a chain of runs. `hop` is a run's position, starting at 0. */
export type RunChains = ReadonlyMap<string, { chainId: string; hop: number }>;

/** Returns a function that finds the nearest earlier run in a run's chain. Runs unknown to the page are skipped. */
export function parentFinder(chains: RunChains): (runId: string) => string | undefined {
  const byChain = new Map<string, { runId: string; hop: number }[]>();
  for (const [runId, { chainId, hop }] of chains) {
    const chain = byChain.get(chainId);
    if (chain) chain.push({ runId, hop });
    else byChain.set(chainId, [{ runId, hop }]);
  }
  for (const chain of byChain.values()) chain.sort((a, b) => b.hop - a.hop);
  return (runId) => {
    const own = chains.get(runId);
    return own && byChain.get(own.chainId)?.find((run) => run.hop < own.hop)?.runId;
  };
}

interface TraceOptions {
  runs?: readonly RunRecord[];
  /** Runs that have ended although no record says so. */
  completed?: Iterable<string>;
  /** Runs that have posted a message. They may still be working. */
  answered?: ReadonlySet<string>;
  parentOf?: (runId: string) => string | undefined;
}

function phaseOf(runId: string, items: readonly TraceItem[], options: TraceOptions): RunPhase {
  if (items.some((item) => item.type === 'tool' && item.endedAt === undefined)) return 'working';
  if (options.answered?.has(runId)) return 'answering';
  if (items.length === 0) return 'starting';
  return 'thinking';
}

const lastTime = (steps: readonly TraceStep[]) => timeOf(steps.at(-1)?.at);

function endOf(
  steps: readonly TraceStep[],
  info: RunRecord | undefined,
  completed: boolean,
): number | undefined {
  const ended = info && info.status !== 'running';
  if (!ended && !completed) return undefined;
  return (ended ? timeOf(info.finished_at) : null) ?? lastTime(steps) ?? timeOf(info?.started_at) ?? 0;
}

/** Returns a trace for each run that has steps or a record. */
export function buildTraces(steps: readonly TraceStep[], options: TraceOptions = {}): Map<string, RunTrace> {
  const infos = new Map(options.runs?.map((run) => [run.run_id, run]));
  const completed = new Set(options.completed);
  const byRun = new Map<string, TraceStep[]>([...infos.keys()].map((id) => [id, []]));
  for (const step of steps) {
    const own = byRun.get(step.run_id);
    if (own) own.push(step);
    else byRun.set(step.run_id, [step]);
  }
  const traces = new Map<string, RunTrace>();
  for (const [runId, own] of byRun) {
    own.sort((a, b) => a.seq - b.seq);
    const info = infos.get(runId);
    const first = own[0];
    const endedAt = endOf(own, info, completed.has(runId));
    const items = traceItems(own);
    if (endedAt !== undefined) for (const item of items) if (!isNote(item)) item.endedAt ??= endedAt;
    const parentRunId = options.parentOf?.(runId);
    traces.set(runId, {
      runId,
      agentId: info?.agent_id ?? first?.agent_id ?? '',
      channelId: info?.channel_id ?? first?.channel_id ?? null,
      threadRootId: info?.thread_root_id ?? first?.thread_root_id ?? null,
      startedAt: timeOf(info?.started_at) ?? timeOf(first?.at) ?? 0,
      ...(endedAt !== undefined && { endedAt }),
      ok: !info || !isFailedRun(info),
      stopped: info !== undefined && isStoppedRun(info),
      phase: endedAt === undefined ? phaseOf(runId, items, options) : 'ended',
      items,
      ...(parentRunId && { parentRunId }),
      info: info ?? null,
      trigger: info?.trigger ?? null,
    });
  }
  return traces;
}

/** Removes the last thought if it only repeats the run's answer. */
export function finishTrace(trace: RunTrace, answer: string | null | undefined): RunTrace {
  const last = trace.items.at(-1);
  const repeats = last?.type === 'thought' && answer && last.text.trim() === answer.trim();
  return repeats ? { ...trace, items: trace.items.slice(0, -1) } : trace;
}
