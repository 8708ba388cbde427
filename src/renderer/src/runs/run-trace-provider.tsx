import { serviceNow } from '@shared/service-clock';
import { isOpenTrace, type RunTraces } from 'bolm-ui/runs/trace';
import { createContext, type ReactNode, use, useEffect, useMemo, useRef, useState } from 'react';
import { staleRunIds } from '@/store/agents/run-steps';
import { refreshRuns } from '@/store/agents/run-updates';
import { useStore } from '@/store/state';
import { useServiceTime10s } from './clock';
import { buildRunTraces, runChains, traceLastActivity } from './traces';

const STALE_CHECK_MS = 2000;

/** Reloads open runs without recent activity, because the event that reported their end may have been missed. */
function useStaleRunRefresh(traces: RunTraces, workingAgents: ReadonlySet<string>): void {
  const asked = useRef(new Map<string, number>());
  const [check, setCheck] = useState(0);
  const anyOpen = useMemo(() => [...traces.values()].some(isOpenTrace), [traces]);
  useEffect(() => {
    if (!anyOpen) return;
    const timer = setInterval(() => setCheck((count) => count + 1), STALE_CHECK_MS);
    return () => clearInterval(timer);
  }, [anyOpen]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `check` repeats this with every tick of the timer
  useEffect(() => {
    if (!anyOpen) return;
    const activities = [...traces.values()].map((trace) => ({
      runId: trace.runId,
      agentId: trace.agentId,
      endedAt: trace.endedAt,
      lastActivityAt: traceLastActivity(trace),
    }));
    const stale = staleRunIds(activities, workingAgents, serviceNow(), asked.current);
    if (stale.length > 0) void refreshRuns(stale).catch(() => {});
  }, [traces, workingAgents, anyOpen, check]);
}

function useLiveRunTraces(): RunTraces {
  const steps = useStore((state) => state.steps);
  const runInfo = useStore((state) => state.runInfo);
  const lists = useStore((state) => state.lists);
  const threads = useStore((state) => state.threads);
  // Joined to a string, so that a change of status causes no re-render as long as the same agents are working.
  const working = useStore((state) =>
    state.agents
      .filter(({ status }) => status.state === 'working' || status.state === 'waiting')
      .map((agent) => agent.id)
      .join(' '),
  );
  const waiting = useStore((state) =>
    state.agents
      .filter(({ status }) => status.state === 'waiting')
      .map((agent) => agent.id)
      .join(' '),
  );
  const now = useServiceTime10s();
  const answers = useMemo(() => runChains(lists, threads), [lists, threads]);
  const traces = useMemo(
    () => buildRunTraces(steps, runInfo, answers, now, waiting.split(' ')),
    [steps, runInfo, answers, now, waiting],
  );
  const workingAgents = useMemo(() => new Set(working.split(' ')), [working]);
  useStaleRunRefresh(traces, workingAgents);
  return traces;
}

const NO_TRACES: RunTraces = new Map();
const Traces = createContext(NO_TRACES);

/** Computes the traces of all runs once for the whole page. */
export function RunTraceProvider({ children }: { children: ReactNode }) {
  return <Traces value={useLiveRunTraces()}>{children}</Traces>;
}

export const useRunTraces = (): RunTraces => use(Traces);
