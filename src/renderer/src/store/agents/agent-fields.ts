import type { AgentPatch } from '@/lib/api/agents';
import type { Agent } from '@/lib/records/agents';
import { getApi } from '../state';
import { patchAgent, reloadAgents, showAgentsAfter } from './agents';

/** What the list of agents knows of the fields that a person can change. */
const AGENT_STORE_FIELDS = [
  'name',
  'slug',
  'avatar_color',
  'icon',
  'runtime',
  'environment_access',
  'os_access',
  'os_device_id',
  'job',
  'voice',
  'voice_effective',
  'desktop_access',
  'device_access',
  'is_active',
] as const satisfies readonly (keyof Agent)[];

/** The one way in which an agent's fields are written. A refusal changes nothing here. */
export async function updateAgentFields(agentId: string, fields: AgentPatch): Promise<Agent> {
  const answer = await getApi()!
    .updateAgent(agentId, fields)
    .catch((failure) => {
      showAgentsAfter(failure);
      throw failure;
    });
  patchAgent(agentId, (agent) => ({
    // The new voice is what the agent speaks with; without one the service's own goes on.
    ...('voice' in fields && { voice_effective: fields.voice ?? agent.voice_effective ?? null }),
    ...Object.fromEntries(
      AGENT_STORE_FIELDS.filter((field) => field in fields).map((field) => [field, fields[field]]),
    ),
  }));
  void reloadAgents();
  return answer;
}
