import type { RunTrace } from 'bolm-ui/runs/trace';
import { isAgentWorking } from '@/lib/agent-work';
import type { Agent, AgentState } from '@/lib/records/agents';
import { stoppedAfterStart, stopRequestedAt, useStopRequests } from '@/lib/stop-requests';
import { useServiceTime10s } from '@/runs/clock';
import { useRunTraces } from '@/runs/run-trace-provider';
import { latestTracePerAgent } from '@/runs/traces';

export interface AgentRunState {
  /** The agent's latest run that hasn't ended. */
  run: RunTrace | undefined;
  busy: boolean;
  /** Whether the person has asked the agent to stop this run. */
  stopped: boolean;
  st: AgentState;
}

export function useAgentRunState(agent: Agent): AgentRunState {
  const run = latestTracePerAgent(useRunTraces()).get(agent.id);
  const requests = useStopRequests();
  // The current time lets a stop request expire that the service never confirmed.
  const now = useServiceTime10s();
  const busy = agent.is_active && isAgentWorking(agent, run !== undefined);
  return {
    run,
    busy,
    stopped: busy && stoppedAfterStart(run?.startedAt, stopRequestedAt(requests, agent.id, now)),
    st: agent.is_active ? agent.status.state : 'sleeping',
  };
}
