/*
 * Builds the graph of memories and links, and gives its hubs colours and names. The graph, the
 * index of its nodes and the list of hubs are memoised, while colours and names are read from the
 * current agent records on every render. A renamed or restyled agent therefore shows up without a
 * rebuild of the graph. Colours travel as tokens until `hubColorCss` turns them into CSS.
 */
import { agentLookOf, colorOfLook } from 'bolm-ui/critter/look';
import { useMemo } from 'react';
import type { MemoryEntry, MemoryLink } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { findGuideAgent } from '@/store/agents/agents';
import { useStore } from '@/store/state';
import { useAgentsIndex } from '@/ui/people';
import { buildMemoryGraph, type GraphNode, type MemoryHub } from './memory-graph';

/** A CSS colour. `signal` and `muted` stand for colours of the theme. */
export type ColorToken = string | undefined;

/**
 * Undefined and empty tokens both end up as the normal text colour. An agent's hub gets it when
 * the agent is not in the index.
 */
export function hubColorCss(token: ColorToken): string {
  if (token === 'signal') return 'var(--bw-accent)';
  if (token === 'muted') return 'var(--bw-text-3)';
  return token || 'var(--bw-text)';
}

export function useMemoryGraph(memories: readonly MemoryEntry[] | null, links: readonly MemoryLink[]) {
  const { agents, byId } = useAgentsIndex();
  // The records of agents change with every step of their work, but the graph depends only on their ids.
  const ids = agents.map(({ id }) => id).join('\n');
  const guideId = findGuideAgent(agents)?.id;
  const shared = useStore(({ contextOrgId }) => contextOrgId !== null);
  // The ids arrive as one string because the memo compares strings by value; a fresh array or set
  // among the dependencies would rebuild the graph on every render.
  const graph = useMemo(
    () => buildMemoryGraph(memories ?? [], links, { agentIds: new Set(ids.split('\n')), guideId, shared }),
    [memories, links, ids, guideId, shared],
  );
  const nodeById = useMemo(
    () => new Map<string, GraphNode>(graph.nodes.map((node) => [node.id, node])),
    [graph],
  );
  const hubs = useMemo(() => graph.nodes.flatMap((node) => (node.kind === 'hub' ? [node.hub] : [])), [graph]);

  const colorOf = ({ kind, agentId }: MemoryHub): ColorToken => {
    if (kind === 'zavi') return 'signal';
    if (kind === 'other') return 'muted';
    const agent = agentId && byId.get(agentId);
    return agent ? colorOfLook(agentLookOf(agent)) : undefined;
  };
  // Hubs of unknown agents are in the map too, with undefined as their colour.
  const colors = new Map(hubs.map((hub) => [hub.id, colorOf(hub)]));
  const hubName = (hub: MemoryHub): string => {
    // An agent that is not in the index is shown as an ellipsis.
    if (hub.kind === 'agent') return byId.get(hub.agentId!)?.name ?? '…';
    return translate(`memory.net.hub.${hub.kind}`);
  };
  return { graph, nodeById, hubs, colors, hubName };
}

export type MemoryGraphView = ReturnType<typeof useMemoryGraph>;

export function hubLeadText(hub: MemoryHub, name: string): string {
  return hub.kind === 'agent'
    ? translate('memory.net.hubLead.agent', { name })
    : translate(`memory.net.hubLead.${hub.kind}`);
}
