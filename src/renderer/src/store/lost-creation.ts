import type { Agent } from '@/lib/records/agents';
import { getApi, getState } from './state';

/** An agent that was asked for, and the agents that were there by then. */
export interface Creation {
  name: string;
  before: ReadonlySet<string>;
}

export const creationOf = (name: string): Creation => ({
  name,
  before: new Set(getState().agents.map((agent) => agent.id)),
});

/** The service may have made the agent although its answer got lost: to be asked before another is made. */
export async function findCreated({ name, before }: Creation): Promise<Agent | undefined> {
  const agents = await getApi()!.listAgents();
  return agents.find((agent) => agent.name === name && !before.has(agent.id));
}
