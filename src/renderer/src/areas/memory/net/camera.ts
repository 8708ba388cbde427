import { clamp, easeOutCubic } from './maths';
import { isHub, type NetNode } from './net-node';

interface NetView {
  /** Pan in pixels from the middle. */
  x: number;
  y: number;
  /** Zoom factor. */
  k: number;
  yaw: number;
  pitch: number;
}

/** Margins in pixels that fitting and focusing keep free, as other elements cover them. */
export interface NetPads {
  l: number;
  r: number;
  t: number;
  b: number;
}

const NET_DEFAULT_PADS: NetPads = { l: 48, r: 48, t: 56, b: 56 };

const NET_PERSPECTIVE = 1300;
const MIN_ZOOM = 0.35;
const MAX_ZOOM = 3.2;
const MAX_FIT = 1.6;
const START_PITCH = 0.22;
const TWEEN_MS = 620;

export const clampZoom = (k: number): number => clamp(k, MIN_ZOOM, MAX_ZOOM);

interface Tween {
  from: NetView;
  to: NetView;
  start: number;
  ms: number;
}

/** Projects the net onto the screen. Turns, moves and zooms the view. */
export class Camera {
  view: NetView = { x: 0, y: 0, k: 1, yaw: -0.35, pitch: START_PITCH };
  width = 0;
  height = 0;
  pads: () => NetPads = () => NET_DEFAULT_PADS;
  private tween: Tween | null = null;
  private extent = 300;

  /**
   * Updates the nodes' positions on the screen and their opacity. The opacity depends on the net's size, which is
   * smoothed: each call adopts only the share `following` of a change.
   */
  project(nodes: readonly NetNode[], following = 0.1): void {
    let widest = 120;
    for (const { x, y, z } of nodes) widest = Math.max(widest, Math.hypot(x, y, z));
    this.extent += (widest - this.extent) * following;
    const { extent, view } = this;
    const [cosYaw, sinYaw] = [Math.cos(view.yaw), Math.sin(view.yaw)];
    const [cosPitch, sinPitch] = [Math.cos(view.pitch), Math.sin(view.pitch)];
    for (const node of nodes) {
      const x = node.x * cosYaw + node.z * sinYaw;
      const z = node.z * cosYaw - node.x * sinYaw;
      const y = node.y * cosPitch - z * sinPitch;
      const depth = node.y * sinPitch + z * cosPitch;
      const scale = NET_PERSPECTIVE / (NET_PERSPECTIVE + depth);
      node.px = x * scale * view.k + view.x + this.width / 2;
      node.py = y * scale * view.k + view.y + this.height / 2;
      node.ps = scale;
      node.pz = depth;
      node.pf = clamp(1 - ((depth + extent) / (2 * extent)) * 0.62, 0.34, 1);
    }
  }

  /** Returns the factor by which a node's radius is scaled on the screen. */
  scaleOf(node: NetNode): number {
    return clamp(this.view.k * node.ps, 0.5, isHub(node) ? 1.2 : 1.9);
  }

  get isMoving(): boolean {
    return this.tween !== null;
  }

  stop(): void {
    this.tween = null;
  }

  /** Moves the view within `ms` milliseconds; immediately for 0. */
  moveTo(to: Partial<NetView>, now: number, ms = TWEEN_MS): void {
    const target = { ...this.view, ...to };
    this.tween = ms > 0 ? { from: this.view, to: target, start: now, ms } : null;
    if (!this.tween) this.view = target;
  }

  advance(now: number): void {
    if (!this.tween) return;
    const { from, to, start, ms } = this.tween;
    const progress = clamp((now - start) / ms, 0, 1);
    const at = (key: keyof NetView) => from[key] + (to[key] - from[key]) * easeOutCubic(progress);
    this.view = { x: at('x'), y: at('y'), k: at('k'), yaw: at('yaw'), pitch: at('pitch') };
    if (progress === 1) this.tween = null;
  }

  /** Applies a drag by `dx` and `dy` pixels that began at `view`: it turns the net, or moves it if `pan` is set. */
  dragFrom(view: NetView, dx: number, dy: number, pan: boolean): void {
    this.view = pan
      ? { ...view, x: view.x + dx, y: view.y + dy }
      : { ...view, yaw: view.yaw - dx * 0.0055, pitch: clamp(view.pitch + dy * 0.0045, -1.1, 1.1) };
  }

  /** Zooms by a factor around a point, which stays in place. */
  zoomAt(x: number, y: number, factor: number): void {
    const { view } = this;
    const k = clampZoom(view.k * factor);
    const ratio = k / view.k;
    const [left, top] = [x - this.width / 2, y - this.height / 2];
    this.view = { ...view, k, x: left - (left - view.x) * ratio, y: top - (top - view.y) * ratio };
  }

  /** Returns the view that shows all of the nodes. Returns null if there are none, or if the host has no width. */
  fitting(nodes: readonly NetNode[]): Partial<NetView> | null {
    if (nodes.length === 0 || this.width === 0) return null;
    const pads = this.pads();
    let across = 60;
    let up = 60;
    for (const { x, y, z, r } of nodes) {
      const flat = Math.hypot(x, z);
      across = Math.max(across, flat + r + 30);
      up = Math.max(up, Math.abs(y) + 0.24 * flat + r + 40);
    }
    const width = Math.max(120, this.width - pads.l - pads.r);
    const height = Math.max(120, this.height - pads.t - pads.b);
    return {
      k: clamp(Math.min(width / (2 * across), height / (2 * up)) / 1.12, MIN_ZOOM, MAX_FIT),
      x: (pads.l - pads.r) / 2,
      y: (pads.t - pads.b) / 2,
      pitch: START_PITCH,
    };
  }

  /** Returns the view in which a node is at the front and near the middle. */
  facing(node: NetNode): NetView {
    const { view } = this;
    const k = Math.max(view.k, isHub(node) ? 0.95 : 1.15);
    const turn = 2 * Math.PI;
    const facing = Math.atan2(node.x, -node.z);
    const yaw = facing + Math.round((view.yaw - facing) / turn) * turn;
    const pitch = clamp(view.pitch, -0.45, 0.45);
    const x = node.x * Math.cos(yaw) + node.z * Math.sin(yaw);
    const z = node.z * Math.cos(yaw) - node.x * Math.sin(yaw);
    const y = node.y * Math.cos(pitch) - z * Math.sin(pitch);
    const depth = node.y * Math.sin(pitch) + z * Math.cos(pitch);
    const scale = NET_PERSPECTIVE / (NET_PERSPECTIVE + depth);
    const pads = this.pads();
    return {
      k,
      yaw,
      pitch,
      x: -x * scale * k + (pads.l - pads.r) / 2,
      y: -y * scale * k + (pads.t - pads.b) / 4,
    };
  }
}
