import type { EdgeKind } from '../memory-graph';
import { unitHash } from './maths';
import { isHub, type NetEdge, type NetNode } from './net-node';

/** The springs of edges, by kind: rest length in layout units, and stiffness. */
const NET_SPRINGS: Record<EdgeKind, (weight: number) => readonly [length: number, stiffness: number]> = {
  by: () => [118, 0.2],
  similar: (weight) => [92, 0.06 * (0.5 + weight)],
  linked: () => [70, 0.14],
  mention: () => [92, 0.08],
  proposal: () => [46, 0.3],
};

const HUB_CHARGE = 520;
const MEMORY_CHARGE = 170;
const FAR = 500 * 500;
/** Squared distances below which two nodes may touch after one step. Hubs touch at 80, memories at 33. */
const HUB_CLOSE = 110 * 110;
const MEMORY_CLOSE = 50 * 50;
const HUB_GAP = 26;
const MEMORY_GAP = 11;
/** The share of the temperature that is lost with each step. */
export const COOLING = 0.022;
const KEPT_SPEED = 0.6;
/** The pull towards the centre along x, y and z. It is strongest vertically, which makes the net wider than high. */
const GRAVITY = [0.8, 1.9, 1] as const;
/** At or below this temperature, the net stands still. */
const COLD = 0.004;

/**
 * Simulates the forces that lay out the net. Each step looks at every pair of nodes, so the numbers are kept in flat
 * arrays, and a step creates no objects. `store` copies the results to the nodes.
 */
export class Simulation {
  /** The temperature: how far a step moves the nodes. */
  alpha = 0;
  cooling = COOLING;

  private nodes: readonly NetNode[] = [];
  /** Three numbers (x, y, z) for each node. */
  private place = new Float64Array();
  private speed = new Float64Array();
  private radius = new Float64Array();
  private hub = new Uint8Array();
  /** Hubs come first in the list of nodes. */
  private hubCount = 0;
  private from = new Uint32Array();
  private to = new Uint32Array();
  private length = new Float64Array();
  private stiffness = new Float64Array();
  private pinned = -1;
  /** Pairs of nodes that may touch, each encoded as one number. */
  private close = new Float64Array();
  private closeCount = 0;

  load(nodes: readonly NetNode[], edges: readonly NetEdge[]): void {
    const index = new Map(nodes.map((node, i) => [node, i]));
    const column = (read: (node: NetNode) => number) => Float64Array.from(nodes, read);
    const springs = edges.map(({ kind, weight }) => NET_SPRINGS[kind](weight));
    const held = this.nodes[this.pinned];
    this.nodes = nodes;
    this.place = Float64Array.from(nodes.flatMap(({ x, y, z }) => [x, y, z]));
    this.speed = Float64Array.from(nodes.flatMap(({ vx, vy, vz }) => [vx, vy, vz]));
    this.close = new Float64Array(nodes.length * 64);
    this.radius = column((node) => node.r);
    this.hub = Uint8Array.from(nodes, (node) => (isHub(node) ? 1 : 0));
    this.hubCount = nodes.filter(isHub).length;
    this.from = Uint32Array.from(edges, ({ a }) => index.get(a)!);
    this.to = Uint32Array.from(edges, ({ b }) => index.get(b)!);
    this.length = Float64Array.from(springs, ([length]) => length);
    this.stiffness = Float64Array.from(springs, ([, stiffness]) => stiffness);
    this.pinned = held ? (index.get(held) ?? -1) : -1;
  }

  store(): void {
    const { place, speed } = this;
    this.nodes.forEach((node, a) => {
      const i = 3 * a;
      node.x = place[i]!;
      node.y = place[i + 1]!;
      node.z = place[i + 2]!;
      node.vx = speed[i]!;
      node.vy = speed[i + 1]!;
      node.vz = speed[i + 2]!;
    });
  }

  /** Holds a node at a place while the person drags it. */
  pin(node: NetNode, x: number, y: number, z: number): void {
    this.pinned = this.nodes.indexOf(node);
    if (this.pinned >= 0) this.place.set([x, y, z], 3 * this.pinned);
  }

  release(): void {
    this.pinned = -1;
  }

  get isCold(): boolean {
    return this.alpha <= COLD;
  }

  heat(alpha: number): void {
    this.alpha = Math.max(this.alpha, alpha);
  }

  step(): void {
    this.repel();
    this.part();
    this.pull();
    this.move();
    this.separate();
    this.alpha -= this.alpha * this.cooling;
  }

  private repel(): void {
    const { hub, hubCount } = this;
    this.closeCount = 0;
    for (let a = 0; a + 1 < hub.length; a += 2) {
      if (a + 1 < hubCount) this.repelFrom(a, a + 1, hubCount, HUB_CHARGE);
      this.repelFrom(a, Math.max(a + 1, hubCount), hub.length, MEMORY_CHARGE);
    }
    // Writes beyond the end of the typed array were ignored.
    this.closeCount = Math.min(this.closeCount, this.close.length);
  }

  /**
   * Applies the repulsion between two nodes, `a` and the next one, and a range of others with the same charge. Nearly
   * all of a step's time is spent here. With two nodes at a time, the others are read and written half as often.
   */
  private repelFrom(a: number, first: number, end: number, charge: number): void {
    const { place, speed, alpha, close, hubCount } = this;
    const count = this.hub.length;
    const next = a + 1;
    const i = 3 * a;
    const ax = place[i]!;
    const ay = place[i + 1]!;
    const az = place[i + 2]!;
    const nextX = place[i + 3]!;
    const nextY = place[i + 4]!;
    const nextZ = place[i + 5]!;
    const own = alpha * (a < hubCount ? HUB_CHARGE : MEMORY_CHARGE);
    const nextOwn = alpha * (next < hubCount ? HUB_CHARGE : MEMORY_CHARGE);
    const near = a < hubCount ? HUB_CLOSE : MEMORY_CLOSE;
    const nextNear = next < hubCount ? HUB_CLOSE : MEMORY_CLOSE;
    let found = this.closeCount;
    let pushX = 0;
    let pushY = 0;
    let pushZ = 0;
    let nextPushX = 0;
    let nextPushY = 0;
    let nextPushZ = 0;
    for (let b = first, j = 3 * first; b < end; b++, j += 3) {
      const x = place[j]!;
      const y = place[j + 1]!;
      const z = place[j + 2]!;
      const dx = x - ax;
      const dy = y - ay;
      const dz = z - az;
      const distance = dx * dx + dy * dy + dz * dz;
      if (distance < near) close[found++] = a * count + b;
      // Half of all pairs are too far apart to count. Multiplying by 0 is twice as fast as an unpredictable branch.
      const nearness = Number(distance <= FAR) / Math.max(distance, 1);
      pushX += dx * nearness;
      pushY += dy * nearness;
      pushZ += dz * nearness;
      // The range may include the next node itself. Its distance is then 0, which moves nothing.
      const ex = x - nextX;
      const ey = y - nextY;
      const ez = z - nextZ;
      const nextDistance = ex * ex + ey * ey + ez * ez;
      if (nextDistance < nextNear && b !== next) close[found++] = next * count + b;
      const nextNearness = Number(nextDistance <= FAR) / Math.max(nextDistance, 1);
      nextPushX += ex * nextNearness;
      nextPushY += ey * nextNearness;
      nextPushZ += ez * nextNearness;
      const back = nearness * own;
      const nextBack = nextNearness * nextOwn;
      speed[j] = speed[j]! + dx * back + ex * nextBack;
      speed[j + 1] = speed[j + 1]! + dy * back + ey * nextBack;
      speed[j + 2] = speed[j + 2]! + dz * back + ez * nextBack;
    }
    this.closeCount = found;
    shift(speed, i, pushX, pushY, pushZ, -alpha * charge);
    shift(speed, i + 3, nextPushX, nextPushY, nextPushZ, -alpha * charge);
  }

  /** Separates nodes at the same position. Their repulsion has no direction, so one is derived from their ids. */
  private part(): void {
    const { place, speed, close, alpha, nodes } = this;
    const charge = (node: number) => (node < this.hubCount ? HUB_CHARGE : MEMORY_CHARGE);
    for (let pair = 0; pair < this.closeCount; pair++) {
      const a = Math.floor(close[pair]! / nodes.length);
      const b = close[pair]! % nodes.length;
      const [i, j] = [3 * a, 3 * b];
      const dx = place[j]! - place[i]!;
      const dy = place[j + 1]! - place[i + 1]!;
      if (dx * dx + dy * dy + (place[j + 2]! - place[i + 2]!) ** 2 >= 1) continue;
      const [first, second] = [nodes[a]!.id, nodes[b]!.id];
      const x = unitHash(first + second) - 0.5 - dx;
      const y = unitHash(second + first) - 0.5 - dy;
      shift(speed, i, x, y, 0, -alpha * charge(b));
      shift(speed, j, x, y, 0, alpha * charge(a));
    }
  }

  private pull(): void {
    const { place, speed, hub, from, to, length, stiffness, alpha } = this;
    for (let edge = 0; edge < from.length; edge++) {
      const a = from[edge]!;
      const b = to[edge]!;
      const [i, j] = [3 * a, 3 * b];
      const dx = place[j]! + speed[j]! - place[i]! - speed[i]!;
      const dy = place[j + 1]! + speed[j + 1]! - place[i + 1]! - speed[i + 1]!;
      const dz = place[j + 2]! + speed[j + 2]! - place[i + 2]! - speed[i + 2]!;
      const distance = Math.sqrt(dx * dx + dy * dy + dz * dz) || 1;
      const force = ((distance - length[edge]!) / distance) * alpha * stiffness[edge]!;
      const share = hub[a] ? 0.12 : hub[b] ? 0.88 : 0.5;
      shift(speed, i, dx, dy, dz, force * share);
      shift(speed, j, dx, dy, dz, -force * (1 - share));
    }
  }

  private move(): void {
    const { place, speed, hub, alpha } = this;
    for (let a = 0, i = 0; a < hub.length; a++, i += 3) {
      if (a === this.pinned) {
        speed.fill(0, i, i + 3);
        continue;
      }
      const gravity = (hub[a] ? 0.02 : 0.012) * alpha;
      for (let axis = 0; axis < 3; axis++) {
        const now = (speed[i + axis]! - place[i + axis]! * gravity * GRAVITY[axis]!) * KEPT_SPEED;
        speed[i + axis] = now;
        place[i + axis] = place[i + axis]! + now;
      }
    }
  }

  /** Moves overlapping nodes apart. Checking only pairs that were close when the step began halves the step's cost. */
  private separate(): void {
    const { place, radius, hub, close } = this;
    const count = radius.length;
    for (let pair = 0; pair < this.closeCount; pair++) {
      const a = Math.floor(close[pair]! / count);
      const b = close[pair]! % count;
      const [i, j] = [3 * a, 3 * b];
      const dx = place[j]! - place[i]!;
      const dy = place[j + 1]! - place[i + 1]!;
      const dz = place[j + 2]! - place[i + 2]!;
      const distance = Math.sqrt(dx * dx + dy * dy + dz * dz);
      const least = radius[a]! + radius[b]! + (hub[a] || hub[b] ? HUB_GAP : MEMORY_GAP);
      if (distance >= least || distance === 0) continue;
      const overlap = (least - distance) / distance;
      const share = this.shareOf(a, b);
      shift(place, i, dx, dy, dz, -overlap * share);
      shift(place, j, dx, dy, dz, overlap * (1 - share));
    }
  }

  /** Returns the share of an overlap by which the first node moves. Hubs hardly move, and a held node doesn't. */
  private shareOf(a: number, b: number): number {
    if (a === this.pinned) return 0;
    if (b === this.pinned) return 1;
    if (this.hub[a]) return 0.2;
    return this.hub[b] ? 0.8 : 0.5;
  }
}

function shift(values: Float64Array, at: number, dx: number, dy: number, dz: number, part: number): void {
  values[at] = values[at]! + dx * part;
  values[at + 1] = values[at + 1]! + dy * part;
  values[at + 2] = values[at + 2]! + dz * part;
}
