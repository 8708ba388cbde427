import { translate } from '@/lib/texts/translate';
import type { Agent, AgentState, Channel } from '@/store/records';
import { agentLine, agentState, type LiveRun } from './agent-doing';

const STATE_RANK: Record<AgentState, number> = { working: 0, waiting: 1, error: 2, idle: 3, sleeping: 4 };

/** Who is at work comes first. */
export function channelAgents(
  channel: Channel,
  agents: ReadonlyMap<string, Agent>,
  runs: ReadonlyMap<string, LiveRun>,
): Agent[] {
  const rank = (agent: Agent) => STATE_RANK[agentState(agent, runs.get(agent.id))] ?? STATE_RANK.idle;
  return channel.members
    .flatMap(({ type, id }) => (type === 'agent' ? (agents.get(id) ?? []) : []))
    .sort((a, b) => rank(a) - rank(b) || a.name.localeCompare(b.name));
}

function waitsInLine({ status: { queued } }: Agent): string | null {
  if (!queued) return null;
  const kind = typeof queued === 'object' && 'kind' in queued ? queued.kind : queued;
  return translate(kind === 'capacity' ? 'coord.waitsSlot' : 'coord.next', { name: '' }).trim();
}

export function memberLine(agent: Agent, run: LiveRun | undefined): string {
  const { state, current_activity } = agent.status;
  const resting = agent.is_active && !run && state === 'idle' && !current_activity;
  return (
    (agent.is_active && waitsInLine(agent)) || (resting ? translate('state.idle') : agentLine(agent, run))
  );
}
