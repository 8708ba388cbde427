import type { Agent } from '@/lib/records/agents';
import { getApi, getState } from '../state';

/** An agent that was asked for, and the agents that were there by then. */
export interface Creation {
  name: string;
  before: ReadonlySet<string>;
}

export const creationOf = (name: string): Creation => ({
  name,
  before: new Set(getState().agents.map((agent) => agent.id)),
});

/** The same for another context, whose agents only the service knows. */
export const creationIn = async (org: string | null, name: string): Promise<Creation> => ({
  name,
  before: new Set((await getApi()!.listAgents(org)).map((agent) => agent.id)),
});

/**
 * The service may have made the agent although its answer got lost: to be asked before another is made. `org` is where,
 * for whoever may have gone to another context meanwhile.
 */
export async function findCreated(
  { name, before }: Creation,
  org?: string | null,
): Promise<Agent | undefined> {
  const agents = await getApi()!.listAgents(org);
  return agents.find((agent) => agent.name === name && !before.has(agent.id));
}
