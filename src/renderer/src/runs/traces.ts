import { buildTraces, parentFinder, type RunChains } from 'bolm-ui/runs/build-traces';
import {
  isOpenTrace,
  type RunRecord,
  type RunTrace,
  type RunTraces,
  type TraceItem,
} from 'bolm-ui/runs/trace';
import type { Message } from '@/lib/records/messages';
import type { RunInfo, RunStep } from '@/lib/records/runs';
import type { AppState } from '@/store/types';

/** A run without new steps for this long counts as ended, although the service never reported its end. */
const FORGOTTEN_MS = 300_000;

const textOr = <T>(value: unknown, otherwise: T): string | T =>
  typeof value === 'string' && value ? value : otherwise;

function toRunInfo(run: RunInfo): RunRecord | null {
  if (!run.agent_id) return null;
  const trigger = run.trigger as Record<string, unknown> | null | undefined;
  return {
    run_id: run.run_id,
    agent_id: run.agent_id,
    source: run.source ?? '',
    status: run.status,
    trigger: trigger?.title || trigger?.module_name ? { ...trigger, title: textOr(trigger.title, '') } : null,
    started_at: run.started_at ?? null,
    finished_at: run.finished_at ?? null,
    error: run.error ?? null,
    posted: (run.posted ?? []).map(
      (place: { channel_id?: string | null; thread_root_id?: string | null }) => ({
        channel_id: place.channel_id ?? null,
        thread_root_id: place.thread_root_id ?? null,
      }),
    ),
    session_id: textOr(run.session_id, null),
    steps_count: typeof run.steps_count === 'number' ? run.steps_count : 0,
    channel_id: run.channel_id ?? null,
    thread_root_id: run.thread_root_id ?? null,
    chain_id: run.chain_id ?? null,
    hop: run.hop ?? null,
  };
}

interface Answers {
  chains: RunChains;
  answered: ReadonlySet<string>;
}

type Link = readonly [runId: string, chainId: string | undefined, hop: number, byAgent: boolean];

/** The runs found in each list of messages. An event replaces only one list, so the others aren't searched again. */
const linkCache = new WeakMap<readonly Message[], readonly Link[]>();

function linksIn(messages: readonly Message[]): readonly Link[] {
  let links = linkCache.get(messages);
  if (!links) {
    links = messages.flatMap(({ meta, author }): Link[] =>
      meta?.run_id ? [[meta.run_id, meta.chain_id, meta.hop ?? 0, author.type === 'agent']] : [],
    );
    linkCache.set(messages, links);
  }
  return links;
}

/**
 * Finds in the loaded messages the position of each run in its chain, and which runs have posted an answer. Agents that
 * pass on work to each other form a chain of runs.
 */
export function runChains(lists: AppState['lists'], threads: AppState['threads']): Answers {
  const chains = new Map<string, { chainId: string; hop: number }>();
  const answered = new Set<string>();
  for (const { items } of [...Object.values(lists), ...Object.values(threads)]) {
    for (const [runId, chainId, hop, byAgent] of linksIn(items)) {
      if (chainId) chains.set(runId, { chainId, hop });
      if (byAgent) answered.add(runId);
    }
  }
  return { chains, answered };
}

export function buildRunTraces(
  steps: Readonly<Record<string, RunStep[]>>,
  runInfo: Readonly<Record<string, RunInfo>>,
  { chains, answered }: Answers,
  now: number,
  waitingAgents: Iterable<string> = [],
): Map<string, RunTrace> {
  const runs = Object.values(runInfo).flatMap((run) => toRunInfo(run) ?? []);
  const completed = Object.entries(steps).flatMap(([runId, own]) => {
    const status = runInfo[runId]?.status ?? 'running';
    const last = Date.parse(own.at(-1)?.at ?? '');
    return status === 'running' && now - last > FORGOTTEN_MS ? [runId] : [];
  });
  // A live run has no message yet, so its chain is taken from its record.
  const known = new Map(chains);
  for (const { run_id, chain_id, hop } of runs) {
    if (chain_id && !known.has(run_id)) known.set(run_id, { chainId: chain_id, hop: hop ?? 0 });
  }
  const traces = buildTraces(Object.values(steps).flat(), {
    runs,
    completed,
    answered,
    parentOf: parentFinder(known),
  });
  // The service reports which agents are waiting, but not in which run, so it is assumed to be the latest.
  const latest = latestTracePerAgent(traces);
  for (const agentId of waitingAgents) {
    const trace = latest.get(agentId);
    if (trace) traces.set(trace.runId, { ...trace, phase: 'waiting' });
  }
  return traces;
}

const itemTime = (item: TraceItem): number => ('at' in item ? item.at : (item.endedAt ?? item.startedAt));

export const traceLastActivity = (trace: RunTrace): number =>
  trace.endedAt ?? trace.items.reduce((latest, item) => Math.max(latest, itemTime(item)), trace.startedAt);

/** Returns the runs that haven't ended, the most recently active first. */
export const activeTraces = (traces: RunTraces): RunTrace[] =>
  [...traces.values()]
    .filter(isOpenTrace)
    .map((trace) => ({ trace, at: traceLastActivity(trace) }))
    .sort((a, b) => b.at - a.at)
    .map(({ trace }) => trace);

export function latestTracePerAgent(traces: RunTraces): Map<string, RunTrace> {
  const latest = new Map<string, RunTrace>();
  for (const trace of activeTraces(traces)) if (!latest.has(trace.agentId)) latest.set(trace.agentId, trace);
  return latest;
}
