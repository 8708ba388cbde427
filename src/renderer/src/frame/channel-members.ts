import { translate } from '@/lib/texts/translate';
import type { Agent, AgentState, Channel } from '@/store/records';
import { agentLine } from './sidebar-model';

const STATE_RANK: Record<AgentState, number> = { working: 0, waiting: 1, error: 2, idle: 3, sleeping: 4 };

/** Who is at work comes first. */
export function channelAgents(channel: Channel, agents: ReadonlyMap<string, Agent>): Agent[] {
  const rank = (agent: Agent) => STATE_RANK[agent.status.state] ?? STATE_RANK.idle;
  return channel.members
    .flatMap(({ type, id }) => (type === 'agent' ? (agents.get(id) ?? []) : []))
    .sort((a, b) => rank(a) - rank(b) || a.name.localeCompare(b.name));
}

function waitsInLine({ status: { queued } }: Agent): string | null {
  if (!queued) return null;
  const kind = typeof queued === 'object' && 'kind' in queued ? queued.kind : queued;
  return translate(kind === 'capacity' ? 'coord.waitsSlot' : 'coord.next', { name: '' }).trim();
}

export const memberLine = (agent: Agent): string =>
  (agent.is_active && waitsInLine(agent)) ||
  (agent.is_active && agent.status.state === 'idle' && !agent.status.current_activity
    ? translate('state.idle')
    : agentLine(agent));
