/*
 * Draws the memories as shapes, with labels and expanding rings, on two canvases that have the
 * hubs' elements between them. `drawMemories` chooses the canvas for each memory by comparing it
 * with the hubs' spots, and returns what it drew. `drawLabels` needs that list afterwards, because
 * a label's position and opacity follow from the memory's final radius and alpha. Everything
 * relies on the screen values that `Camera.project` stored in the nodes for this frame.
 */
import type { MemoryEntry } from '@/lib/records/memories';
import { easeOutCubic } from './maths';
import { HUB_RADIUS, isHub, type NetNode } from './net-node';
import { emphasis, focusOf, growth, isRelated, RING_MS, type Scene } from './scene';
import { tokenColor } from './theme';

type Context = CanvasRenderingContext2D;

/** Where a hub's face is on the screen. It covers the memories behind it. */
export interface HubSpot {
  x: number;
  y: number;
  /**
   * Comparable with a node's `pz`: the larger value is farther away.
   */
  depth: number;
  scale: number;
}

/** A memory as it was drawn, for placing its label. */
interface DrawnMemory {
  node: NetNode;
  memory: MemoryEntry;
  alpha: number;
  /**
   * In screen pixels, with growth, zoom and hovering already applied.
   */
  radius: number;
}

export function drawRings(front: Context, scene: Scene, now: number): void {
  const { camera, theme } = scene;
  front.strokeStyle = theme.accent;
  front.lineWidth = 1.5;
  for (const { node, t0 } of scene.rings) {
    const progress = (now - t0) / RING_MS;
    if (progress < 0 || progress > 1 || !scene.isVisible(node)) continue;
    const scale = Math.max(camera.view.k * node.ps, 0.7);
    front.globalAlpha = (1 - progress) * 0.8;
    front.beginPath();
    // With `r` 10 and scale 1, the ring widens from 14 to 48 pixels, and easing takes it to 43.75
    // by half time.
    front.arc(node.px, node.py, (node.r + 4 + easeOutCubic(progress) * 34) * scale, 0, 2 * Math.PI);
    front.stroke();
  }
}

function tracePolygon(
  context: Context,
  x: number,
  y: number,
  corners: readonly (readonly [number, number])[],
) {
  context.beginPath();
  // On an empty path, the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (const [dx, dy] of corners) context.lineTo(x + dx, y + dy);
  context.closePath();
}

/** Each type has its own shape, so that it can be told apart without colours. */
function traceShape(context: Context, type: string, { px, py }: NetNode, r: number): void {
  if (type === 'user') {
    context.beginPath();
    context.arc(px, py, r, 0, 2 * Math.PI);
  } else if (type === 'feedback') {
    const half = 1.22 * r;
    tracePolygon(context, px, py, [
      [0, -half],
      [half, 0],
      [0, half],
      [-half, 0],
    ]);
  } else if (type === 'project') {
    const half = 0.92 * r;
    context.beginPath();
    context.roundRect(px - half, py - half, 2 * half, 2 * half, 0.34 * half);
  } else {
    tracePolygon(context, px, py, [
      [0, -1.25 * r],
      [1.2 * r, 0.9 * r],
      [-1.2 * r, 0.9 * r],
    ]);
  }
}

function drawMemory(
  context: Context,
  scene: Scene,
  { node, memory, alpha, radius }: DrawnMemory,
  now: number,
) {
  const { theme } = scene;
  const proposal = Boolean(memory.proposal_for);
  if (proposal) {
    // Swings between 0 and 1, which moves the halo from 7 to 10 pixels beyond the shape. A still
    // net holds the middle value, so that occasional redraws don't make the halo jump.
    const pulse = scene.still ? 0.5 : 0.5 + 0.5 * Math.sin(now / 520);
    context.globalAlpha = alpha * (0.16 + 0.16 * pulse);
    context.fillStyle = theme.accent;
    context.beginPath();
    context.arc(node.px, node.py, radius + 7 + 3 * pulse, 0, 2 * Math.PI);
    context.fill();
  }
  const color = proposal ? theme.accent : tokenColor(theme, node.color, theme.text);
  const filled = proposal || memory.confidence === 'confirmed';
  context.globalAlpha = alpha;
  traceShape(context, memory.type, node, radius);
  // An unfilled shape is painted in the background colour, so that the edges running to its centre
  // don't show through the outline.
  context.fillStyle = filled ? color : theme.bg;
  context.fill();
  if (!filled) {
    context.strokeStyle = color;
    context.lineWidth = 1.7;
    context.setLineDash(memory.confidence === 'intuition' ? [2.2, 2.6] : []);
    context.stroke();
    // The context keeps its dashes between calls, so the selection ring below would be dashed too.
    context.setLineDash([]);
  }
  if (node !== scene.selected) return;
  context.strokeStyle = theme.accent;
  context.lineWidth = 2;
  context.beginPath();
  context.arc(node.px, node.py, radius + 6, 0, 2 * Math.PI);
  context.stroke();
}

/**
 * True if the memory is nearer than the hub and reaches its face, so that it has to be painted
 * above it. The circles count as touching when their centres are closer than both radii plus 2
 * pixels.
 */
const covers = (hub: HubSpot, { node, radius }: DrawnMemory): boolean =>
  hub.depth > node.pz && Math.hypot(hub.x - node.px, hub.y - node.py) < HUB_RADIUS * hub.scale + radius + 2;

/** Draws the memories, the farthest first. Those in front of a face go on the canvas above the faces. */
export function drawMemories(
  back: Context,
  front: Context,
  scene: Scene,
  hubs: readonly HubSpot[],
  now: number,
): DrawnMemory[] {
  const drawn: DrawnMemory[] = [];
  // `filter` returns a new array, so sorting leaves the order of `scene.nodes` alone.
  const byDepth = scene.nodes
    .filter((node) => !isHub(node) && scene.isVisible(node))
    .sort((a, b) => b.pz - a.pz);
  for (const node of byDepth) {
    const grown = growth(scene, node, now);
    if (grown <= 0 || node.graph.kind !== 'memory') continue;
    // Depth dims a related memory to 0.85 at most, so it stays readable at the back of the net.
    const alpha = emphasis(scene, node) * (isRelated(scene, node) ? Math.max(node.pf, 0.85) : node.pf);
    const radius = node.r * grown * scene.camera.scaleOf(node) * (node === scene.hovered ? 1.22 : 1);
    const entry = { node, memory: node.graph.memory, alpha, radius };
    // A memory behind a hub stays on the back canvas, where the hub's element covers it.
    drawMemory(hubs.some((hub) => covers(hub, entry)) ? front : back, scene, entry, now);
    drawn.push(entry);
  }
  return drawn;
}

interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

const overlap = (a: Box, b: Box): boolean =>
  a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;

const MAX_LABEL = 30;
const labelOf = ({ name }: MemoryEntry): string =>
  name.length > MAX_LABEL ? `${name.slice(0, MAX_LABEL - 1)}…` : name;

/**
 * Returns how important a memory's label is when several need the same place. Returns null if the memory gets no label.
 */
function labelRank(scene: Scene, { node }: DrawnMemory): { priority: number; strong: boolean } | null {
  const scale = scene.camera.view.k * node.ps;
  const degree = node.near.size;
  const strong = isRelated(scene, node) || (scene.found?.has(node) ?? false);
  // A well-connected memory gets its label at a smaller zoom: with 6 neighbours a scale of 0.95 is
  // enough instead of 1.25, but it has to be nearer the front.
  const near = (scale >= 1.25 && node.pf > 0.6) || (scale >= 0.95 && degree >= 6 && node.pf > 0.7);
  if (!strong && !near) return null;
  // The steps of 500 rank the focus above related or found memories, and those above the rest.
  // Within a step the number of neighbours decides: a found memory with 12 gets 512.
  return { priority: (node === focusOf(scene) ? 1000 : strong ? 500 : 0) + degree, strong };
}

export function drawLabels(
  front: Context,
  scene: Scene,
  hubs: readonly HubSpot[],
  drawn: readonly DrawnMemory[],
  now: number,
): void {
  const { theme } = scene;
  // Reserves the hubs' faces and 20 pixels below each before any label is placed, as labels are on
  // the canvas above them.
  const taken: Box[] = hubs.map(({ x, y, scale }) => {
    const half = HUB_RADIUS * scale;
    return { x: x - half, y: y - half, w: 2 * half, h: 2 * half + 20 };
  });
  const candidates = drawn
    .filter(({ node }) => growth(scene, node, now) > 0.9)
    .flatMap((entry) => {
      const rank = labelRank(scene, entry);
      return rank ? [{ ...entry, ...rank }] : [];
    })
    .sort((a, b) => b.priority - a.priority);
  front.textAlign = 'center';
  front.textBaseline = 'top';
  for (const { node, memory, alpha, radius, strong } of candidates) {
    const text = labelOf(memory);
    // `measureText` uses the current font, so the weight has to be set before the width is read.
    front.font = `${strong ? 500 : 400} 11px ${theme.font}`;
    const top = node.py + radius + 5;
    const w = front.measureText(text).width + 8;
    const box = { x: node.px - w / 2, y: top - 1, w, h: 15 };
    // Labels don't move aside. The list is sorted by priority, so the more important label has
    // already claimed the place and this one is dropped for the frame.
    if (taken.some((other) => overlap(box, other))) continue;
    taken.push(box);
    front.globalAlpha = alpha * 0.82;
    front.fillStyle = theme.bg;
    front.beginPath();
    front.roundRect(box.x, box.y, box.w, box.h, 4);
    front.fill();
    front.globalAlpha = alpha * (strong ? 1 : 0.8);
    front.fillStyle = strong ? theme.text : theme.text2;
    front.fillText(text, node.px, top);
  }
}
