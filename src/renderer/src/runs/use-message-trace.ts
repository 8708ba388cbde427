import { buildTraces, parentFinder } from 'bolm-ui/runs/build-traces';
import type { RunTrace, RunTraces, TraceStep } from 'bolm-ui/runs/trace';
import { normalizeSteps } from 'bolm-ui/runs/trace-items';
import { useMemo } from 'react';
import type { Message } from '@/lib/records/messages';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';

interface MessageTrace {
  run: RunTrace | null;
  /** The traces of `run` and of other runs, such as those to which it handed work. */
  runs: RunTraces;
}

const stepsOf = ({ meta, author, channel_id, thread_root_id }: Message): TraceStep[] =>
  normalizeSteps(meta?.steps, {
    run_id: meta?.run_id ?? '',
    agent_id: author.id ?? '',
    channel_id,
    thread_root_id: thread_root_id ?? null,
  });

/** Rebuilds a past run from the steps stored in its message and in later messages of its chain. */
export function traceOfMessage(message: Message, lists: AppState['lists']): MessageTrace {
  const { run_id: runId = '', chain_id: chainId, hop = 0 } = message.meta ?? {};
  const chains = new Map<string, { chainId: string; hop: number }>();
  const completed = [runId];
  const steps = stepsOf(message);
  const own = steps.length;
  if (chainId) {
    chains.set(runId, { chainId, hop });
    for (const other of Object.values(lists).flatMap((list) => list.items)) {
      const { meta, author } = other;
      if (!meta?.run_id || meta.run_id === runId || meta.chain_id !== chainId || !author.id) continue;
      if (!Array.isArray(meta.steps) || (meta.hop ?? 0) <= hop) continue;
      chains.set(meta.run_id, { chainId, hop: meta.hop ?? 0 });
      completed.push(meta.run_id);
      steps.push(...stepsOf(other));
    }
  }
  const runs = buildTraces(steps, { completed, parentOf: parentFinder(chains) });
  const run = runs.get(runId) ?? null;
  return { run: run && (run.items.length > 0 || own > 0) ? run : null, runs };
}

export function useMessageTrace(message: Message, live: RunTraces): MessageTrace {
  const runId = message.author.id ? message.meta?.run_id : undefined;
  const trace = runId ? live.get(runId) : undefined;
  const rebuilds = runId !== undefined && !trace;
  // Only messages whose run must be rebuilt subscribe to the lists. The others would re-render without need.
  const lists = useStore((state) => (rebuilds && message.meta?.chain_id ? state.lists : null));
  const rebuilt = useMemo(
    () => (rebuilds ? traceOfMessage(message, lists ?? {}) : null),
    [rebuilds, message, lists],
  );
  return rebuilt ?? { run: trace ?? null, runs: live };
}
