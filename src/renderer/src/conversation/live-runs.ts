/*
 * Combines the stored runs with their steps into `LiveRun` objects, kept in one map by run id.
 * `liveRuns` is the selector behind `useLiveRuns` and holds its last input and result in module
 * variables, so all callers share one map. The functions after it work on those runs: they pick an
 * agent's newest open one and put its state into words.
 */
import { isFailedRun, isStoppedRun } from 'bolm-ui/runs/run-status';
import { useMemo } from 'react';
import { translate } from '@/lib/texts/translate';
import type { RunInfo, RunStep } from '@/store/records';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { type ActivityRun, isOpenRun, type RunWords } from './activity-model';
import { useKnownAgents } from './known-agents';

export interface LiveRun extends ActivityRun {
  /**
   * In milliseconds: the end of a finished run, or else the later of its start and its last step.
   * It is 0 if none of these has a valid time.
   */
  lastActivity: number;
  /** On what the agent works, in its own words. */
  task: string;
}

/**
 * Turns a missing or unreadable time into null rather than NaN, so that the `??` chains in
 * `liveRun` can fall back to the next one.
 */
const time = (at: unknown): number | null => {
  const ms = Date.parse(String(at ?? ''));
  return Number.isNaN(ms) ? null : ms;
};

/** Agents hand work on in a chain: the run before this one is a step nearer to its start. */
function parentOf(run: RunInfo, runs: readonly RunInfo[]): string | null {
  // A `hop` of 0 is the start of its chain and has no parent. A run with `hop` 2 looks for `hop` 1
  // in the same chain, and gets null if that run isn't in the list.
  if (!run.chain_id || !run.hop) return null;
  const before = runs.find((other) => other.chain_id === run.chain_id && other.hop === run.hop! - 1);
  return before?.run_id ?? null;
}

function liveRun(info: RunInfo, steps: readonly RunStep[], runs: readonly RunInfo[]): LiveRun {
  const last = steps.at(-1);
  const running = info.status === 'running';
  const startedAt = time(info.started_at);
  // Null exactly while the status is `running`. A finished run without a valid finish time takes
  // that of its last step, then its start, then 0, so it never looks open.
  const endedAt = running ? null : (time(info.finished_at) ?? time(last?.at) ?? startedAt ?? 0);
  // Only the very last step counts: once another kind of step follows a tool call, the phase is
  // `thinking` again and the task is empty.
  const tool = last?.kind === 'tool_call' ? last : undefined;
  return {
    runId: info.run_id,
    agentId: info.agent_id,
    channelId: info.channel_id ?? null,
    threadRootId: info.thread_root_id ?? null,
    startedAt,
    endedAt,
    ok: !isFailedRun(info) && !isStoppedRun(info),
    stopped: isStoppedRun(info),
    phase: tool ? 'working' : 'thinking',
    parentRunId: parentOf(info, runs),
    info: { posted: info.posted ?? [] },
    lastActivity: endedAt ?? Math.max(startedAt ?? 0, time(last?.at) ?? 0),
    task: typeof tool?.title === 'string' ? tool.title : '',
  };
}

type Source = Pick<AppState, 'runInfo' | 'steps'>;
let source: Source | undefined;
let runs: ReadonlyMap<string, LiveRun> = new Map();

/** Made once per change for the whole page: headers, lines and lists all read it. */
function liveRuns({ runInfo, steps }: Source): ReadonlyMap<string, LiveRun> {
  // Compares by identity, so the store has to replace `runInfo` or `steps` on a change; an edit in
  // place would go unnoticed. Changes elsewhere in the state return the same map.
  if (source?.runInfo === runInfo && source.steps === steps) return runs;
  source = { runInfo, steps };
  const infos = Object.values(runInfo);
  // One changed run rebuilds them all, since a parent is looked up among all the others.
  runs = new Map(infos.map((info) => [info.run_id, liveRun(info, steps[info.run_id] ?? [], infos)]));
  return runs;
}

export const useLiveRuns = (): ReadonlyMap<string, LiveRun> => useStore(liveRuns);

/**
 * Undefined if the agent has no open run. `filter` has made a new array, so sorting it leaves the
 * shared map alone.
 */
export const newestOpenRun = (all: ReadonlyMap<string, LiveRun>, agentId: string | undefined) =>
  [...all.values()]
    .filter((run) => run.agentId === agentId && isOpenRun(run))
    .sort((a, b) => b.lastActivity - a.lastActivity)[0];

export const runSentence = ({ task }: Pick<LiveRun, 'task'>): string =>
  task ? `${translate('state.working')} · ${task}` : translate('state.working');

export function useRunWords(): RunWords<LiveRun> {
  const { byId } = useKnownAgents();
  const agents = useStore((state) => state.agents);
  return useMemo(
    () => ({
      sentence: runSentence,
      lastActivity: (run) => run.lastActivity,
      // An agent that isn't known shows as an ellipsis, and its queue below is undefined.
      nameOf: (id) => byId.get(id)?.name ?? '…',
      queuedOf: (id) => agents.find((agent) => agent.id === id)?.status.queued,
    }),
    [byId, agents],
  );
}
