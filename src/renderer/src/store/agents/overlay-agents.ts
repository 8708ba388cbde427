import type { TalkAgent } from '@shared/bolm-bridge';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import { getBridge, getState } from '../state';

const toTalkAgent = (agent: Agent): TalkAgent => ({
  id: agent.id,
  name: agent.name,
  icon: agent.icon ?? null,
  avatar_color: agent.avatar_color ?? null,
  guide: agent.kind === 'guide',
  job: agent.job ?? null,
  active: agent.is_active !== false && !agent.suspended_reason,
  ...(agent.kind === 'guide' && { setup_done: agent.setup_done === true }),
  voice: agent.voice_effective ?? null,
});

let lastSeen: Agent[] | null = null;
let lastContext: string | null = null;
let lastSent = '';
const homes = new Map<string, string | null>();

/** Returns the agent's own context. The capsule shows agents even while the person works in another context. */
export const contextOfAgent = (agentId: string): string | null | undefined => homes.get(agentId);

/** Sends the agents to the capsule and to push-to-talk. Runs after every write to the store. */
export function syncOverlayAgents(): void {
  const { agents, contextOrgId } = getState();
  const overlay = getBridge()?.overlay;
  // The context may become known later than the agents.
  if (!overlay || (agents === lastSeen && contextOrgId === lastContext)) return;
  lastSeen = agents;
  lastContext = contextOrgId;
  for (const { id } of agents) homes.set(id, contextOrgId);
  const list = agents.map(toTalkAgent);
  // Usually, only an agent's status has changed, which the list doesn't contain.
  const written = JSON.stringify(list);
  if (written === lastSent) return;
  lastSent = written;
  overlay.setAgents(list);
}

/** Reports an agent's message to the application process, because push-to-talk may be waiting for it. */
export function tellAgentMessage({ author, channel_id, meta }: Message): void {
  if (author.type === 'agent' && !meta?.progress) getBridge()?.overlay?.message(channel_id);
}

/** Makes the next session send its list of agents, even if it is identical. */
export const forgetOverlayAgents = () => {
  lastSeen = null;
  lastSent = '';
  homes.clear();
};
