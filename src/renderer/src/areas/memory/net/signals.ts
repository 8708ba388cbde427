import type { Layout } from './layout';
import type { NetEdge, NetNode } from './net-node';
import { type NetRing, type NetSignal, RING_MS } from './scene';

const STRONG_EVERY_MS = 300;
const WEAK_EVERY_MS = 420;

const oneOf = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)];

/** Manages the lights and rings that animate the net. */
export class Signals {
  signals: NetSignal[] = [];
  rings: NetRing[] = [];
  private lastStrong = 0;
  private lastWeak = 0;

  ring(node: NetNode, now: number): void {
    this.rings.push({ node, t0: now });
  }

  /** Shows a ring around a new memory, and sends lights from there to all of its neighbours. */
  announce(node: NetNode, edges: readonly NetEdge[], now: number): void {
    this.ring(node, now);
    for (const edge of edges) {
      if (edge.a !== node && edge.b !== node) continue;
      this.signals.push({ edge, t0: now + 200, dur: 1100, rev: edge.b === node, strong: true });
    }
  }

  /** Adapts running animations to a changed layout. Lights continue if their two nodes are still connected. */
  keepFor(layout: Layout): void {
    const pairs = new Map(layout.edges.map((edge) => [`${edge.a.id}\n${edge.b.id}`, edge]));
    this.signals = this.signals.flatMap((signal) => {
      const edge = pairs.get(`${signal.edge.a.id}\n${signal.edge.b.id}`);
      return edge ? [{ ...signal, edge }] : [];
    });
    this.rings = this.rings.filter(({ node }) => layout.byId.get(node.id) === node);
  }

  expire(now: number): void {
    this.signals = this.signals.filter(({ t0, dur }) => now < t0 + dur);
    this.rings = this.rings.filter(({ t0 }) => now < t0 + RING_MS);
  }

  /** Regularly sends a light from the focused node, or along a random edge if there is none. */
  send(
    edges: readonly NetEdge[],
    focus: NetNode | null,
    isVisible: (node: NetNode) => boolean,
    now: number,
  ): void {
    if (focus) {
      if (now - this.lastStrong <= STRONG_EVERY_MS) return;
      this.lastStrong = now;
      const edge = oneOf(
        edges.filter(({ a, b }) => (a === focus || b === focus) && isVisible(a) && isVisible(b)),
      );
      if (edge) this.signals.push({ edge, t0: now, dur: 900, rev: edge.b === focus, strong: true });
      return;
    }
    if (now - this.lastWeak <= WEAK_EVERY_MS) return;
    this.lastWeak = now;
    const edge = oneOf(edges);
    if (edge) this.signals.push({ edge, t0: now, dur: 1500, rev: Math.random() < 0.5, strong: false });
  }
}
