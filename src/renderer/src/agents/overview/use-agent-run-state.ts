import type { RunTrace } from 'bolm-ui/runs/trace';
import { isAgentWorking } from '@/lib/agent-work';
import type { Agent, AgentState } from '@/lib/records/agents';
import { stoppedAfterStart, stopRequestedAt, useStopRequests } from '@/lib/stop-requests';
import { useServiceTime10s } from '@/runs/clock';
import { useRunTraces } from '@/runs/run-trace-provider';
import { latestTracePerAgent } from '@/runs/traces';

export interface AgentRunState {
  /** Its newest open run. */
  run: RunTrace | undefined;
  busy: boolean;
  /** The person has just asked it to stop. */
  stopped: boolean;
  st: AgentState;
}

export function useAgentRunState(agent: Agent): AgentRunState {
  const run = latestTracePerAgent(useRunTraces()).get(agent.id);
  const requests = useStopRequests();
  // A request that nothing came of is forgotten after a while.
  const now = useServiceTime10s();
  const busy = agent.is_active && isAgentWorking(agent, run !== undefined);
  return {
    run,
    busy,
    stopped: busy && stoppedAfterStart(run?.startedAt, stopRequestedAt(requests, agent.id, now)),
    st: agent.is_active ? agent.status.state : 'sleeping',
  };
}
