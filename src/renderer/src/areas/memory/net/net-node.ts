import type { EdgeKind, GraphEdge, GraphNode, MemoryGraph } from '../memory-graph';
import { hubNodeId } from '../memory-graph';
import type { ColorToken } from '../use-memory-graph';
import { unitHash } from './maths';

export const HUB_RADIUS = 27;

export interface NetNode {
  id: string;
  graph: GraphNode;
  /** Position in layout units; `y` grows downwards. */
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  r: number;
  /** When the node begins to appear, in ms of the frame clock. */
  born: number;
  /** The ids of its neighbours. */
  near: Set<string>;
  /** The colour of the hub that a memory belongs to. */
  color: ColorToken;
  /** The latest projection: position in pixels, scale, depth, and the opacity at that distance (0.34 to 1). */
  px: number;
  py: number;
  ps: number;
  pz: number;
  pf: number;
}

export interface NetEdge {
  a: NetNode;
  b: NetNode;
  kind: EdgeKind;
  weight: number;
}

export const isHub = (node: NetNode): boolean => node.graph.kind === 'hub';

const newNode = (graph: GraphNode, born: number): NetNode => ({
  id: graph.id,
  graph,
  x: 0,
  y: 0,
  z: 0,
  vx: 0,
  vy: 0,
  vz: 0,
  r: graph.kind === 'hub' ? HUB_RADIUS : 5,
  born,
  near: new Set(),
  color: undefined,
  px: 0,
  py: 0,
  ps: 1,
  pz: 0,
  pf: 1,
});

/** Creates the node of a hub. Hubs are placed on a tilted ring. */
export function newHub(graph: GraphNode, index: number, count: number, born: number): NetNode {
  const radius = 70 + 34 * count;
  const angle = (index / Math.max(count, 1)) * 2 * Math.PI - Math.PI / 2;
  return Object.assign(newNode(graph, born), {
    x: Math.cos(angle) * radius * 1.15,
    y: Math.sin(2 * angle + 0.6) * radius * 0.42,
    z: Math.sin(angle) * radius * 0.95,
  });
}

/** Creates the node of a memory, close to its hub. */
export function newMemory(
  graph: GraphNode,
  hub: NetNode | undefined,
  born: number,
  distance = 50 + unitHash(`${graph.id}d`) * 70,
): NetNode {
  const around = unitHash(graph.id) * 2 * Math.PI;
  const up = (unitHash(`${graph.id}z`) - 0.5) * Math.PI;
  return Object.assign(newNode(graph, born), {
    x: (hub?.x ?? 0) + Math.cos(around) * Math.cos(up) * distance,
    y: (hub?.y ?? 0) + Math.sin(up) * distance,
    z: (hub?.z ?? 0) + Math.sin(around) * Math.cos(up) * distance,
  });
}

export const hubIdOf = (graph: GraphNode): string =>
  graph.kind === 'memory' ? hubNodeId(graph.by) : graph.id;

function joined(edge: GraphEdge, nodes: ReadonlyMap<string, NetNode>): NetEdge[] {
  const [a, b] = [nodes.get(edge.s), nodes.get(edge.t)];
  return a && b ? [{ a, b, kind: edge.kind, weight: edge.weight }] : [];
}

/** Resolves the edges, and sets the neighbours of all nodes and the size and colour of memories. */
export function indexEdges(
  graph: MemoryGraph,
  nodes: ReadonlyMap<string, NetNode>,
  colorOf: (hubId: string) => ColorToken,
): NetEdge[] {
  for (const node of nodes.values()) node.near = new Set();
  const edges = graph.edges.flatMap((edge) => joined(edge, nodes));
  for (const { a, b } of edges) {
    a.near.add(b.id);
    b.near.add(a.id);
  }
  for (const node of nodes.values()) {
    if (node.graph.kind === 'hub') continue;
    const { memory, by } = node.graph;
    const length = Math.min(memory.content.length + memory.description.length, 400);
    node.r = 4.6 + Math.min(node.near.size, 9) * 0.5 + (length / 400) * 1.6;
    node.color = colorOf(by);
  }
  return edges;
}
