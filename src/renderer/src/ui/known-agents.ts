import type { Agent } from '@/lib/records/agents';
import { useStore } from '@/store/state';

export interface KnownAgents {
  byId: ReadonlyMap<string, Agent>;
  /** The agents by their slugs in lower case. */
  bySlug: ReadonlyMap<string, Agent>;
}

const LASTING = ['id', 'name', 'slug', 'kind', 'icon', 'avatar_color', 'runtime'] as const;

let source: readonly Agent[] = [];
let known: KnownAgents = { byId: new Map(), bySlug: new Map() };

const isSame = (a: Agent, b: Agent | undefined) =>
  b !== undefined && LASTING.every((field) => a[field] === b[field]);

/**
 * Returns the same index until an agent's name or look changes. Message rows need nothing else, and would otherwise
 * render every few seconds, whenever an agent reports its state.
 */
function knownAgents(agents: readonly Agent[]): KnownAgents {
  if (agents === source) return known;
  const same = agents.length === source.length && agents.every((agent, i) => isSame(agent, source[i]));
  source = agents;
  if (!same) {
    known = {
      byId: new Map(agents.map((agent) => [agent.id, agent])),
      bySlug: new Map(agents.map((agent) => [agent.slug.toLowerCase(), agent])),
    };
  }
  return known;
}

/** Returns the agents for showing their names and looks. Their `status` may be outdated. */
export const useKnownAgents = (): KnownAgents => useStore((state) => knownAgents(state.agents));
