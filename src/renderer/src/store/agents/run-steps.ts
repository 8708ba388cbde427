import { normalizeSteps } from 'bolm-ui/runs/trace-items';
import type { Message } from '@/lib/records/messages';
import type { RunInfo, RunStep } from '@/lib/records/runs';
import { counters, getApi, getState, setState } from '../state';
import type { AppState } from '../types';

const STEP_RUNS_KEPT = 60;
const RUN_RECORDS_LIMIT = 120;
const RUN_RECORDS_KEPT = 60;

type Steps = AppState['steps'];
type Runs = AppState['runInfo'];

const lastStepAt = (steps: readonly RunStep[] | undefined): string => steps?.at(-1)?.at ?? '';

/** Sorts newest first. The service writes all times in the same format, so they can be compared as text. */
const byTime =
  <T>(timeOf: (entry: T) => string) =>
  (a: T, b: T) => {
    const [first, second] = [timeOf(a), timeOf(b)];
    return first === second ? 0 : first > second ? -1 : 1;
  };

/** Keeps the steps of the latest runs, and those that the open panel shows. */
function pruneStepRuns(steps: Steps, state: AppState): Steps {
  const runs = Object.entries(steps);
  if (runs.length <= STEP_RUNS_KEPT) return steps;
  const open = state.runPanelId;
  const shown = open ? [open, ...answersAfter(state, open).map(({ meta }) => meta!.run_id)] : [];
  const newest = runs.sort(byTime(([id, list]) => lastStepAt(list) || state.runInfo[id]?.started_at || ''));
  return Object.fromEntries(newest.filter(([id], index) => index < STEP_RUNS_KEPT || shown.includes(id)));
}

export function pruneRunInfo(runInfo: Runs, steps: Steps): Runs {
  const runs = Object.entries(runInfo);
  if (runs.length <= RUN_RECORDS_LIMIT) return runInfo;
  const newest = runs.sort(byTime(([, run]) => run.started_at ?? ''));
  return Object.fromEntries(newest.filter(([id], index) => index < RUN_RECORDS_KEPT || steps[id]));
}

/** Removes the loading states of runs whose steps were dropped, so that the steps can be loaded again. */
const withoutDropped = (marks: AppState['fullSteps'], before: Steps, kept: Steps) =>
  Object.fromEntries(Object.entries(marks).filter(([id]) => kept[id] || !before[id]));

const bySeq = (a: RunStep, b: RunStep) => a.seq - b.seq;

export function addRunStep(step: RunStep): void {
  const { run_id: runId, seq } = step;
  if (!runId || typeof seq !== 'number') return;
  const state = getState();
  const { steps, fullSteps } = state;
  const held = steps[runId];
  if (held?.some((entry) => entry.seq === seq)) return;
  const list = [...(held ?? []), step];
  const next = { ...steps, [runId]: held && held.at(-1)!.seq > seq ? list.sort(bySeq) : list };
  const kept = held ? next : pruneStepRuns(next, state);
  setState({ steps: kept, ...(kept !== next && { fullSteps: withoutDropped(fullSteps, next, kept) }) });
}

/** The agent and place of a run, taken from a message that it wrote. */
interface RunContext {
  agent_id: string;
  channel_id: string | null;
  thread_root_id: string | null;
  /** Whether the run has ended. If so, and `runInfo` has no record of the run, one is added. */
  ended?: boolean;
}

/** Loads all steps of a run. `fallback` is used if the service returns none. */
export async function loadFullSteps(
  runId: string,
  context?: RunContext,
  fallback: RunStep[] = [],
): Promise<void> {
  const mark = getState().fullSteps[runId];
  if (mark === 'loading' || mark === 'done') return;
  const generation = counters.loadGeneration;
  setState(({ fullSteps }) => ({ fullSteps: { ...fullSteps, [runId]: 'loading' } }));
  const answer = await getApi()!
    .getRunSteps(runId)
    .catch(() => null);
  if (generation !== counters.loadGeneration) return;
  setState(({ fullSteps, steps, runInfo }) => {
    const live = steps[runId] ?? [];
    const base = live[0] ?? context;
    const loaded = Array.isArray(answer) && answer.length > 0 ? answer : fallback;
    const bySeqNumber = new Map<number, RunStep>();
    for (const step of loaded) {
      bySeqNumber.set(step.seq, {
        ...step,
        run_id: step.run_id ?? runId,
        agent_id: step.agent_id ?? base?.agent_id ?? '',
        channel_id: step.channel_id ?? base?.channel_id ?? null,
        thread_root_id: step.thread_root_id ?? base?.thread_root_id ?? null,
      });
    }
    for (const step of live) bySeqNumber.set(step.seq, step);
    const all = [...bySeqNumber.values()].sort(bySeq);
    const ended = context?.ended && !runInfo[runId] && base?.agent_id && all.length > 0;
    return {
      fullSteps: { ...fullSteps, [runId]: answer ? 'done' : 'error' },
      ...(all.length > 0 && { steps: { ...steps, [runId]: all } }),
      ...(ended && { runInfo: { ...runInfo, [runId]: endedRun(runId, base, all) } }),
    };
  });
}

const endedRun = (
  runId: string,
  base: Pick<RunStep, 'agent_id' | 'channel_id'>,
  steps: RunStep[],
): RunInfo => ({
  run_id: runId,
  agent_id: base.agent_id,
  source: 'message',
  status: 'completed',
  started_at: steps[0]!.at,
  finished_at: steps.at(-1)!.at,
  channel_id: base.channel_id ?? null,
});

/** Reloads the steps of runs that may have continued during a disconnect. */
export function loadMissedSteps(runIds: readonly string[]): void {
  setState(({ fullSteps }) => ({
    fullSteps: Object.fromEntries(Object.entries(fullSteps).filter(([id]) => !runIds.includes(id))),
  }));
  const { steps } = getState();
  for (const id of runIds) if (steps[id]) void loadFullSteps(id);
}

/** Returns the messages of the runs that directly follow this one in its chain, in which agents pass on work. */
export function answersAfter(
  { lists, threads, runInfo }: Pick<AppState, 'lists' | 'threads' | 'runInfo'>,
  runId: string,
): Message[] {
  const messages = [...Object.values(lists), ...Object.values(threads)].flatMap((list) => list.items);
  const link = messages.find((message) => message.meta?.run_id === runId)?.meta ?? runInfo[runId];
  if (!link?.chain_id) return [];
  const next = (link.hop ?? 0) + 1;
  return messages.filter(
    ({ meta, author }) =>
      meta?.run_id &&
      meta.run_id !== runId &&
      meta.chain_id === link.chain_id &&
      author.id &&
      (meta.hop ?? 0) === next,
  );
}

export async function loadChainedRuns(runId: string): Promise<void> {
  await Promise.all(
    answersAfter(getState(), runId).map(({ meta, author, channel_id, thread_root_id }) => {
      const place = {
        run_id: meta!.run_id!,
        agent_id: author.id!,
        channel_id,
        thread_root_id: thread_root_id ?? null,
      };
      return loadFullSteps(place.run_id, { ...place, ended: true }, normalizeSteps(meta!.steps, place));
    }),
  );
}

const QUIET_MS = 30_000;
const QUIET_IDLE_MS = 4_000;
const REFRESH_PAUSE_MS = 10_000;
const REFRESHES_KEPT = 200;
const REFRESH_MEMORY_MS = 300_000;

interface TraceActivity {
  runId: string;
  agentId: string;
  /** Missing while the run is in progress. */
  endedAt?: number | string | null;
  /** In ms since the epoch. */
  lastActivityAt: number;
}

/**
 * Returns running runs without recent activity, whose end may have been missed. If the agent is idle, a shorter silence
 * is enough. `refreshes` stores when each run was last returned, to limit the requests.
 */
export function staleRunIds(
  traces: readonly TraceActivity[],
  busyAgentIds: ReadonlySet<string>,
  now: number,
  refreshes: Map<string, number>,
): string[] {
  const stale = traces.filter(({ runId, agentId, endedAt, lastActivityAt }) => {
    if (endedAt != null || !Number.isFinite(lastActivityAt)) return false;
    const patience = busyAgentIds.has(agentId) ? QUIET_MS : QUIET_IDLE_MS;
    return now - lastActivityAt > patience && now - (refreshes.get(runId) ?? -Infinity) >= REFRESH_PAUSE_MS;
  });
  for (const { runId } of stale) refreshes.set(runId, now);
  if (refreshes.size > REFRESHES_KEPT) {
    for (const [runId, at] of refreshes) if (now - at > REFRESH_MEMORY_MS) refreshes.delete(runId);
  }
  return stale.map((trace) => trace.runId);
}
