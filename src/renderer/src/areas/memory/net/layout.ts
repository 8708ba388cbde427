import type { GraphNode, MemoryGraph, MemoryGraphNode } from '../memory-graph';
import type { ColorToken } from '../use-memory-graph';
import { unitHash } from './maths';
import { hubIdOf, indexEdges, type NetEdge, type NetNode, newHub, newMemory } from './net-node';
import { COOLING, Simulation } from './simulation';

const SETTLE_STEPS = 320;
/**
 * The number of nodes up to which the net keeps moving. Each step looks at every pair of nodes, so a larger net also
 * gets fewer steps for its first layout.
 */
const MOST_MOVING = 1200;
const FEWEST_STEPS = 12;
/** The simulation's temperature after a change of a large net, high enough for new nodes to find room. */
const LARGE_HEAT = 0.008;
const STEP_MS = 16;
/** The most time that the simulation catches up on after the window has stalled. */
const MAX_BEHIND_MS = 50;

const COMPARED_FIELDS = ['name', 'content', 'description', 'confidence', 'type'] as const;
const hasChanged = (before: GraphNode, after: MemoryGraphNode): boolean =>
  before.kind !== 'memory' || COMPARED_FIELDS.some((field) => before.memory[field] !== after.memory[field]);

/** Keeps the nodes and their positions across changes of the graph. */
export class Layout {
  nodes: NetNode[] = [];
  edges: NetEdge[] = [];
  byId = new Map<string, NetNode>();
  private readonly simulation = new Simulation();
  private stepsToSettle = 0;
  private behind = 0;

  constructor(private readonly colorOf: (hubId: string) => ColorToken) {}

  /** Positions all nodes from scratch. Call `settle` until `isSettling` is false before showing them. */
  build(graph: MemoryGraph, now: number): void {
    const hubs = graph.nodes.filter((node) => node.kind === 'hub');
    this.byId = new Map(hubs.map((node, i) => [node.id, newHub(node, i, hubs.length, now + i * 70)]));
    for (const node of graph.nodes) {
      if (node.kind === 'hub') continue;
      const born = now + 260 + unitHash(`${node.id}t`) * 520;
      this.byId.set(node.id, newMemory(node, this.byId.get(hubIdOf(node)), born));
    }
    this.take(graph);
    const share = Math.min(1, (MOST_MOVING / this.nodes.length) ** 2);
    this.stepsToSettle = Math.max(FEWEST_STEPS, Math.round(SETTLE_STEPS * share));
    this.simulation.alpha = 1;
    // Reaches the same final temperature with any number of steps.
    this.simulation.cooling = 1 - (1 - COOLING) ** (SETTLE_STEPS / this.stepsToSettle);
  }

  /** Whether the net is too large to keep moving by itself. */
  get isLarge(): boolean {
    return this.nodes.length > MOST_MOVING;
  }

  /** Applies a changed graph without moving existing nodes. Returns the memories that are new or have changed. */
  merge(graph: MemoryGraph, now: number): { added: NetNode[]; changed: NetNode[] } {
    // The first layout may still be in progress, so store the positions that it has reached.
    this.simulation.store();
    const before = this.byId;
    const added: NetNode[] = [];
    const changed: NetNode[] = [];
    const newHubs = graph.nodes.filter((node) => node.kind === 'hub' && !before.has(node.id));
    this.byId = new Map();
    for (const node of graph.nodes) {
      const known = before.get(node.id);
      if (known) {
        if (node.kind === 'memory' && hasChanged(known.graph, node)) changed.push(known);
        known.graph = node;
        this.byId.set(node.id, known);
      } else if (node.kind === 'hub') {
        this.byId.set(node.id, newHub(node, newHubs.indexOf(node), newHubs.length, now));
      } else {
        const fresh = newMemory(node, this.byId.get(hubIdOf(node)), now, 30);
        this.byId.set(node.id, fresh);
        added.push(fresh);
      }
    }
    this.take(graph);
    this.heat(added.length > 0 ? 0.5 : 0.1);
    return { added, changed };
  }

  private take(graph: MemoryGraph): void {
    this.nodes = [...this.byId.values()];
    this.edges = indexEdges(graph, this.byId, this.colorOf);
    this.simulation.load(this.nodes, this.edges);
  }

  get isSettling(): boolean {
    return this.stepsToSettle > 0;
  }

  /** Continues the first layout for up to `budget` ms. With thousands of memories, it takes longer than one frame. */
  settle(budget: number): void {
    const end = performance.now() + budget;
    while (this.stepsToSettle > 0 && performance.now() < end) {
      this.simulation.step();
      this.stepsToSettle -= 1;
    }
    if (this.stepsToSettle > 0) return;
    this.simulation.cooling = COOLING;
    this.simulation.alpha = this.isLarge ? 0 : 0.12;
    this.simulation.store();
  }

  heat(alpha: number): void {
    this.simulation.heat(this.isLarge ? LARGE_HEAT : alpha);
  }

  get isAtRest(): boolean {
    return this.simulation.isCold;
  }

  /** Runs the simulation in fixed steps, regardless of the display's frame rate. */
  advance(ms: number): void {
    this.behind = Math.min(MAX_BEHIND_MS, this.behind + ms);
    if (this.behind < STEP_MS) return;
    for (; this.behind >= STEP_MS; this.behind -= STEP_MS) {
      if (!this.simulation.isCold) this.simulation.step();
    }
    this.simulation.store();
  }

  hold(node: NetNode, x: number, y: number, z: number): void {
    this.simulation.pin(node, x, y, z);
    this.heat(0.28);
  }

  release(): void {
    this.simulation.release();
  }
}
