import type { Agent } from '@/lib/records/agents';
import { useStore } from '@/store/state';

export interface KnownAgents {
  byId: ReadonlyMap<string, Agent>;
  /** By lower-case slug. */
  bySlug: ReadonlyMap<string, Agent>;
}

const LASTING = ['id', 'name', 'slug', 'kind', 'icon', 'avatar_color', 'runtime'] as const;

let source: readonly Agent[] = [];
let known: KnownAgents = { byId: new Map(), bySlug: new Map() };

const isSame = (a: Agent, b: Agent | undefined) =>
  b !== undefined && LASTING.every((field) => a[field] === b[field]);

/**
 * Agents report their state every few seconds. This index stays the same meanwhile, so that message rows,
 * which only need names and looks, are left alone.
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

/** Who the agents are, not what they do: their `status` here may be old. */
export const useKnownAgents = (): KnownAgents => useStore((state) => knownAgents(state.agents));
