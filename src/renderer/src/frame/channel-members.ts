/*
 * Puts a channel's agents in order and gives the one line of text that says what an agent is
 * doing. Both functions combine the agent's record with its live run, if there is one.
 */
import type { Agent, AgentState } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { queuedText } from '@/runs/queued-text';
import { agentLine, agentState, type LiveRun } from './agent-doing';

const STATE_RANK: Record<AgentState, number> = { working: 0, waiting: 1, error: 2, idle: 3, sleeping: 4 };

/** Returns the channel's agents, sorted by state (working ones first) and then by name. */
export function channelAgents(
  channel: Channel,
  agents: ReadonlyMap<string, Agent>,
  runs: ReadonlyMap<string, LiveRun>,
): Agent[] {
  const rank = (agent: Agent) => STATE_RANK[agentState(agent, runs.get(agent.id))] ?? STATE_RANK.idle;
  // Members that aren't agents, and agent ids missing from the map, are dropped.
  return channel.members
    .flatMap(({ type, id }) => (type === 'agent' ? (agents.get(id) ?? []) : []))
    .sort((a, b) => rank(a) - rank(b) || a.name.localeCompare(b.name));
}

export function memberLine(agent: Agent, run: LiveRun | undefined): string {
  const { state, current_activity, queued } = agent.status;
  // Applies only to an active agent with no run and no activity; queued work still takes
  // precedence.
  const resting = agent.is_active && !run && state === 'idle' && !current_activity;
  return (
    (agent.is_active && queued ? queuedText(queued) : '') ||
    (resting ? translate('state.idle') : agentLine(agent, run))
  );
}
