/*
 * Turns memory entries and the links from the service into a graph of sources, memories and
 * weighted edges. Entries are first indexed by node id and by name, then edges are added in order
 * of precedence, because the collector keeps the first edge of a pair and ignores later ones. The
 * finished graph is plain data, from which the neighbours of a node are read by scanning the
 * edges.
 */
import type { MemoryEntry, MemoryLink, MemoryOrigin } from '@/lib/records/memories';
import { nameFinder } from './mentions';
import { isProposal } from './records';

/** A source of memories, such as the person or an agent. */
export interface MemoryHub {
  /**
   * The bare id, without the "h:" prefix that the node of this hub carries.
   */
  id: string;
  kind: 'you' | 'members' | 'zavi' | 'agent' | 'other';
  agentId?: string;
}

export interface HubGraphNode {
  id: string;
  kind: 'hub';
  hub: MemoryHub;
}

export interface MemoryGraphNode {
  id: string;
  kind: 'memory';
  memory: MemoryEntry;
  /** The id of the hub that the memory belongs to. */
  by: string;
}

export type GraphNode = HubGraphNode | MemoryGraphNode;
export type EdgeKind = 'by' | 'proposal' | 'mention' | 'linked' | 'similar';

/**
 * The direction tells the roles: from a memory to its hub, from a proposal to its target, or from
 * the text to the memory it names.
 */
export interface GraphEdge {
  s: string;
  t: string;
  kind: EdgeKind;
  weight: number;
}

export interface MemoryGraph {
  nodes: GraphNode[];
  edges: GraphEdge[];
}

interface HubContext {
  agentIds: ReadonlySet<string>;
  guideId?: string;
  /** Set in an organisation, where the service doesn't say which member wrote a memory. */
  shared?: boolean;
}

/**
 * The prefixes keep the two id spaces apart: a memory with the id "other" is "m:other", while the
 * hub is "h:other".
 */
export const memoryNodeId = (memoryId: string): string => `m:${memoryId}`;
export const hubNodeId = (hubId: string): string => `h:${hubId}`;

/**
 * "you" and "members" can share a rank because one context yields only one of them.
 */
const HUB_ORDER = { you: 0, members: 0, zavi: 1, agent: 2, other: 3 };
const UNKNOWN_WEIGHT = 0.6;

function hubOf(origin: MemoryOrigin | null | undefined, context: HubContext): MemoryHub {
  if (origin?.type === 'user') {
    const kind = context.shared ? 'members' : 'you';
    return { id: kind, kind };
  }
  if (origin?.type === 'brain' || origin?.type === 'chat') return { id: 'zavi', kind: 'zavi' };
  const agentId = origin?.type === 'agent' ? origin.agent_id : null;
  // Must come before the lookup in agentIds, which may contain the guide too. An agent in neither
  // place falls through to "other".
  if (agentId && agentId === context.guideId) return { id: 'zavi', kind: 'zavi' };
  if (agentId && context.agentIds.has(agentId)) return { id: `a:${agentId}`, kind: 'agent', agentId };
  return { id: 'other', kind: 'other' };
}

/** Collects edges. Only the first edge between two nodes is kept. */
class Edges {
  readonly list: GraphEdge[] = [];
  private readonly pairs = new Set<string>();

  add(s: string, t: string, kind: EdgeKind, weight = 1): void {
    if (s === t) return;
    // Sorting the two ids makes the key independent of direction: "m:b" to "m:a" and "m:a" to
    // "m:b" both give "m:a", a line break, "m:b".
    const pair = s < t ? `${s}\n${t}` : `${t}\n${s}`;
    if (this.pairs.has(pair)) return;
    this.pairs.add(pair);
    this.list.push({ s, t, kind, weight });
  }
}

export function buildMemoryGraph(
  memories: readonly MemoryEntry[],
  links: readonly MemoryLink[],
  context: HubContext,
): MemoryGraph {
  const hubs = new Map<string, MemoryHub>();
  const nodes = new Map<string, MemoryGraphNode>();
  const byName = new Map<string, MemoryGraphNode>();
  for (const memory of memories) {
    const id = memoryNodeId(memory.id);
    // For a repeated id, the first entry wins.
    if (nodes.has(id)) continue;
    const hub = hubOf(memory.origin, context);
    if (!hubs.has(hub.id)) hubs.set(hub.id, hub);
    const node: MemoryGraphNode = { id, kind: 'memory', memory, by: hub.id };
    nodes.set(id, node);
    // Proposals stay out of the name index, so names resolve to real entries. If two entries share
    // a name apart from case, the later one takes it.
    if (!isProposal(memory)) byName.set(memory.name.toLowerCase(), node);
  }

  const edges = new Edges();
  // These edges can't displace a relation between memories, as one end is always a hub.
  for (const node of nodes.values()) edges.add(node.id, hubNodeId(node.by), 'by');
  for (const { id, memory } of nodes.values()) {
    const target = memory.proposal_for && byName.get(memory.proposal_for.toLowerCase());
    if (target) edges.add(id, target.id, 'proposal');
  }
  const mentionedIn = nameFinder([...byName].map(([name, node]) => [name, node.id]));
  for (const { id, memory } of nodes.values()) {
    if (isProposal(memory)) continue;
    // The space keeps the last word of the description apart from the first word of the content.
    // An entry that names itself is dropped by add.
    for (const named of mentionedIn(`${memory.description} ${memory.content}`))
      edges.add(id, named, 'mention');
  }
  for (const { a, b, kind, weight } of links) {
    const [s, t] = [memoryNodeId(a), memoryNodeId(b)];
    // Links to entries that aren't in the list are skipped, so both ends of an edge exist as
    // nodes.
    if (!nodes.has(s) || !nodes.has(t)) continue;
    // A missing or NaN weight becomes 0.6, but a real 0 is kept.
    const strength = Number.isFinite(weight) ? (weight as number) : UNKNOWN_WEIGHT;
    edges.add(s, t, kind === 'linked' ? 'linked' : 'similar', strength);
  }

  const hubNodes = [...hubs.values()]
    .sort((a, b) => HUB_ORDER[a.kind] - HUB_ORDER[b.kind] || a.id.localeCompare(b.id))
    .map((hub): HubGraphNode => ({ id: hubNodeId(hub.id), kind: 'hub', hub }));
  return { nodes: [...hubNodes, ...nodes.values()], edges: edges.list };
}

/**
 * This order differs from the precedence while building: a link ranks above a mention here,
 * although a mention wins when both join the same pair.
 */
const KIND_ORDER: EdgeKind[] = ['proposal', 'linked', 'mention', 'similar', 'by'];

export interface Neighbour {
  id: string;
  kind: EdgeKind;
  weight: number;
}

/** Returns the neighbours of a node, with the closest relations first. */
export const memoryNeighbours = (graph: MemoryGraph, nodeId: string): Neighbour[] =>
  graph.edges
    .filter(({ s, t }) => s === nodeId || t === nodeId)
    .map(({ s, t, kind, weight }) => ({ id: s === nodeId ? t : s, kind, weight }))
    .sort(
      (a, b) =>
        KIND_ORDER.indexOf(a.kind) - KIND_ORDER.indexOf(b.kind) ||
        b.weight - a.weight ||
        a.id.localeCompare(b.id),
    );
