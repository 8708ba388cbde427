import type { Agent } from '@/lib/records/agents';
import { getApi, getState } from '../state';

/** The name of an agent that is being created, and the ids of the agents that existed before. */
export interface Creation {
  name: string;
  before: ReadonlySet<string>;
}

export const creationOf = (name: string): Creation => ({
  name,
  before: new Set(getState().agents.map((agent) => agent.id)),
});

/** Like `creationOf`, but for another context, whose agents have to be requested from the service. */
export const creationIn = async (org: string | null, name: string): Promise<Creation> => ({
  name,
  before: new Set((await getApi()!.listAgents(org)).map((agent) => agent.id)),
});

/**
 * Returns the agent if it was created although the response was lost. A retry must check this first. `org` is the
 * context of the creation, which the person may have left since.
 */
export async function findCreated(
  { name, before }: Creation,
  org?: string | null,
): Promise<Agent | undefined> {
  const agents = await getApi()!.listAgents(org);
  return agents.find((agent) => agent.name === name && !before.has(agent.id));
}
