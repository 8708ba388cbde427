import type { Camera } from './camera';
import { clamp, easeOutBack } from './maths';
import type { NetEdge, NetNode } from './net-node';
import type { NetTheme } from './theme';

/** A light that travels along an edge. */
export interface NetSignal {
  edge: NetEdge;
  t0: number;
  dur: number;
  /** Whether it travels from `b` to `a`. */
  rev: boolean;
  strong: boolean;
}

/** A ring that spreads from a new or changed memory. */
export interface NetRing {
  node: NetNode;
  t0: number;
}

export const RING_MS = 1400;
const GROW_MS = 420;

/** Everything that is needed to draw one frame of the net. */
export interface Scene {
  nodes: readonly NetNode[];
  edges: readonly NetEdge[];
  signals: readonly NetSignal[];
  rings: readonly NetRing[];
  camera: Camera;
  theme: NetTheme;
  selected: NetNode | null;
  hovered: NetNode | null;
  still: boolean;
  isVisible: (node: NetNode) => boolean;
  /** The nodes that match the search; null without a search. */
  found: ReadonlySet<NetNode> | null;
}

/** Returns the node under the pointer, otherwise the selected one. */
export const focusOf = (scene: Scene): NetNode | null => scene.hovered ?? scene.selected;

export function isRelated(scene: Scene, node: NetNode): boolean {
  const focus = focusOf(scene);
  return focus !== null && (focus === node || focus.near.has(node.id));
}

export function emphasis(scene: Scene, node: NetNode): number {
  if (focusOf(scene)) return isRelated(scene, node) ? 1 : 0.2;
  return scene.found && !scene.found.has(node) ? 0.14 : 1;
}

export function growth(scene: Scene, node: NetNode, now: number): number {
  if (scene.still) return 1;
  return now < node.born ? 0 : easeOutBack(clamp((now - node.born) / GROW_MS, 0, 1));
}
