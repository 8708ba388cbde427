import { activityText } from 'bolm-ui/runs/sentences';
import type { Agent } from '@/lib/records/agents';
import { currentLang } from '@/lib/texts/translate';
import { useKnownAgents } from '@/ui/known-agents';
import { runActivityLine } from '@/ui/run-lines';
import { queuedText } from './queued-text';
import { useRunTraces } from './run-trace-provider';
import { activeTraces } from './traces';

/** Describes in one line what an agent is doing right now. Null while it is idle. */
export function useAgentActivityLine(agent: Agent | null | undefined): string | null {
  const runs = useRunTraces();
  const { byId } = useKnownAgents();
  if (!agent) return null;
  if (agent.status.queued) return queuedText(agent.status.queued);
  const run = activeTraces(runs).find(({ agentId }) => agentId === agent.id);
  if (run) return runActivityLine(run, runs, (id) => byId.get(id)?.name ?? '…', currentLang());
  const activity = agent.status.current_activity?.trim();
  return activity ? activityText(activity, currentLang()) : null;
}

const ONLY_STATE = /^(wartet|waits|arbeitet|works)$/i;

/** Like `useAgentActivityLine`, but null if the line would only repeat the agent's state, which is shown next to it. */
export function useAgentDoing(agent: Agent | null | undefined): string | null {
  const line = useAgentActivityLine(agent);
  return line && !ONLY_STATE.test(line) ? line : null;
}
