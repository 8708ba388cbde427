import type { AgentPatch } from '@/lib/api/agents';
import type { Agent } from '@/lib/records/agents';
import { getApi } from '../state';
import { patchAgent, reloadAgents, reloadAgentsAfterFailure } from './agents';

/** The fields that a person can change and that the list of agents contains. */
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

/**
 * Saves the fields, then updates the list of agents. If the service refuses, the list doesn't change. `org` is the
 * agent's context, which the person may have left.
 */
export async function updateAgentFields(
  agentId: string,
  fields: AgentPatch,
  org?: string | null,
): Promise<Agent> {
  const answer = await getApi()!
    .updateAgent(agentId, fields, org)
    .catch((failure) => {
      reloadAgentsAfterFailure(failure);
      throw failure;
    });
  patchAgent(agentId, (agent) => ({
    // If no voice is chosen, the service decides which one is used. The reload below returns it.
    ...('voice' in fields && { voice_effective: fields.voice ?? agent.voice_effective ?? null }),
    ...Object.fromEntries(
      AGENT_STORE_FIELDS.filter((field) => field in fields).map((field) => [field, fields[field]]),
    ),
  }));
  void reloadAgents();
  return answer;
}
