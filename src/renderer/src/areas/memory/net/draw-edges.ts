/*
 * Draws the net's edges as straight lines and its signals as dots that travel along them. Both
 * functions read the screen positions and depth fade that `Camera.project` last wrote to the
 * nodes, so projecting has to come first. Edges are drawn before signals, which keeps the dots
 * above the lines. Both leave `globalAlpha` changed.
 */
import { clamp, easeOutCubic } from './maths';
import type { NetEdge } from './net-node';
import { emphasis, focusOf, growth, type Scene } from './scene';
import { tokenColor } from './theme';

const DASHES: Partial<Record<NetEdge['kind'], number[]>> = { proposal: [4, 4], mention: [2, 4] };
const SOLID: number[] = [];

function strokeOf({ theme }: Scene, { kind, weight, a }: NetEdge): [color: string, alpha: number] {
  if (kind === 'by') return [tokenColor(theme, a.color, theme.text2), 0.26];
  if (kind === 'proposal') return [theme.accent, 0.85];
  // A `similar` edge of weight 0.9 gets 0.1 + 0.4 * 0.5 = 0.3. Below a weight of 0.42, the floor
  // of 0.06 in `drawEdges` takes over.
  return [theme.text3, kind === 'similar' ? 0.1 + (weight - 0.5) * 0.5 : 0.34];
}

export function drawEdges(back: CanvasRenderingContext2D, scene: Scene, now: number): void {
  const focus = focusOf(scene);
  back.lineCap = 'round';
  for (const edge of scene.edges) {
    const { a, b, kind } = edge;
    if (!scene.isVisible(a) || !scene.isVisible(b)) continue;
    const grown = Math.min(growth(scene, a, now), growth(scene, b, now));
    if (grown <= 0) continue;
    const [color, base] = strokeOf(scene, edge);
    const touches = focus === a || focus === b;
    const fade = (a.pf + b.pf) / 2;
    const shown = touches ? Math.max(0.6, fade) : Math.min(emphasis(scene, a), emphasis(scene, b)) * fade;
    // The floor of 0.06 applies before the fading, so a distant edge can still end up fainter than
    // that.
    back.globalAlpha = clamp(touches ? Math.max(base, 0.78) : base, 0.06, 1) * shown * Math.min(1, grown);
    back.strokeStyle = touches && kind !== 'by' ? scene.theme.accentText : color;
    back.lineWidth = touches ? 1.5 : kind === 'proposal' ? 1.4 : 1;
    back.setLineDash(DASHES[kind] ?? SOLID);
    back.beginPath();
    back.moveTo(a.px, a.py);
    back.lineTo(b.px, b.py);
    back.stroke();
  }
  // Without this, the ring around a selected memory on the same canvas would inherit the last
  // edge's dashes.
  back.setLineDash(SOLID);
}

export function drawSignals(back: CanvasRenderingContext2D, scene: Scene, now: number): void {
  back.fillStyle = scene.theme.accent;
  for (const { edge, t0, dur, rev, strong } of scene.signals) {
    const progress = (now - t0) / dur;
    if (progress < 0 || progress > 1 || !scene.isVisible(edge.a) || !scene.isVisible(edge.b)) continue;
    const [from, to] = rev ? [edge.b, edge.a] : [edge.a, edge.b];
    const way = easeOutCubic(progress);
    const between = (read: 'px' | 'py' | 'ps') => from[read] + (to[read] - from[read]) * way;
    // Fades in from 0 and out to 0. At half time the dot is brightest, though easing has already
    // taken it 0.875 of the way.
    back.globalAlpha = Math.sin(Math.PI * progress) * (strong ? 1 : 0.6) * ((from.pf + to.pf) / 2);
    back.beginPath();
    const radius = (strong ? 2.6 : 1.9) * clamp(between('ps') * scene.camera.view.k, 0.7, 1.6);
    back.arc(between('px'), between('py'), radius, 0, 2 * Math.PI);
    back.fill();
  }
}
