import { activityText, moodOfPhase } from 'bolm-ui/runs/sentences';
import type { RunTrace } from 'bolm-ui/runs/trace';
import { useMemo } from 'react';
import type { Agent, AgentState } from '@/lib/records/agents';
import { currentLang, translate } from '@/lib/texts/translate';
import { useRunTraces } from '@/runs/run-trace-provider';
import { latestTracePerAgent } from '@/runs/traces';
import { useAgentsIndex } from '@/ui/people';
import { runActivityLine } from '@/ui/run-lines';

export interface LiveRun {
  trace: RunTrace;
  line: string;
}

/** Returns each agent's current run with a one-line description, by agent id. Idle agents are left out. */
export function useLiveRuns(): ReadonlyMap<string, LiveRun> {
  const traces = useRunTraces();
  const { byId } = useAgentsIndex();
  return useMemo(() => {
    const nameOf = (id: string) => byId.get(id)?.name ?? '…';
    return new Map(
      [...latestTracePerAgent(traces)].map(([id, trace]) => [
        id,
        { trace, line: runActivityLine(trace, traces, nameOf, currentLang()) },
      ]),
    );
  }, [traces, byId]);
}

/** Derives the state from the current run, if there is one: it is more precise than the reported status. */
export function agentState(agent: Agent, run: LiveRun | undefined): AgentState {
  if (!run) return agent.status.state;
  return moodOfPhase(run.trace.phase) === 'waiting' ? 'waiting' : 'working';
}

export const agentActivity = ({ status }: Agent): string =>
  status.current_activity ? activityText(status.current_activity, currentLang()) : '';

/** Returns the line shown under an agent's name. */
export function agentLine(agent: Agent, run: LiveRun | undefined): string {
  if (!agent.is_active) return translate('agents.off');
  const { state } = agent.status;
  return (
    run?.line || agentActivity(agent) || (state === 'idle' ? (agent.job ?? '') : translate(`state.${state}`))
  );
}
