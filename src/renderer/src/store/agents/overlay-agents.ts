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

/** The agent's own context: the capsule shows it also while the person looks at another one. */
export const homeOf = (agentId: string): string | null | undefined => homes.get(agentId);

/** Runs after every write of the store: capsule and push-to-talk show and address these agents. */
export function syncOverlayAgents(): void {
  const { agents, contextOrgId } = getState();
  const overlay = getBridge()?.overlay;
  // Where they are at home may be known only after them.
  if (!overlay || (agents === lastSeen && contextOrgId === lastContext)) return;
  lastSeen = agents;
  lastContext = contextOrgId;
  for (const { id } of agents) homes.set(id, contextOrgId);
  const list = agents.map(toTalkAgent);
  // Mostly an agent only reported what it does, which is none of the list's business.
  const written = JSON.stringify(list);
  if (written === lastSent) return;
  lastSent = written;
  overlay.setAgents(list);
}

/** Push-to-talk may be waiting for this answer. */
export function tellAgentMessage({ author, channel_id, meta }: Message): void {
  if (author.type === 'agent' && !meta?.progress) getBridge()?.overlay?.message(channel_id);
}

/** The next sign-in session sends its list again, even an identical one. */
export const forgetOverlayAgents = () => {
  lastSeen = null;
  lastSent = '';
  homes.clear();
};
