import { isMotionReduced, onReducedMotion } from 'bolm-ui/critter/surroundings';
import type { GraphNode, MemoryGraph } from '../memory-graph';
import type { ColorToken } from '../use-memory-graph';
import { Camera, clampZoom, type NetPads } from './camera';
import { drawEdges, drawSignals } from './draw-edges';
import { drawLabels, drawMemories, drawRings } from './draw-memories';
import { Layout } from './layout';
import { isHub, type NetNode } from './net-node';
import { HubElements } from './place-hubs';
import { listenToPointer, pickNode } from './pointer';
import type { Scene } from './scene';
import { Signals } from './signals';
import { readTheme } from './theme';

interface MemoryNetOptions {
  colorOf: (hubId: string) => ColorToken;
  onSelect: (nodeId: string | null) => void;
  /** `at` is the pointer's position in the host. */
  onHover: (nodeId: string | null, at: { x: number; y: number } | null) => void;
  /** Called once the first frame has been drawn. */
  onDrawn: () => void;
}

type NodeRule = (node: GraphNode) => boolean;

export interface MemoryNet {
  update: (graph: MemoryGraph) => void;
  select: (nodeId: string | null) => void;
  pulse: (nodeId: string) => void;
  fit: () => void;
  setPad: (pads: () => NetPads) => void;
  zoomBy: (factor: number) => void;
  /** Rotates the net as if it were dragged by this many pixels, or moves it if `pan` is set. */
  dragBy: (dx: number, dy: number, pan: boolean) => void;
  setFilter: (shows: NodeRule) => void;
  setQuery: (matches: NodeRule | null) => void;
  destroy: () => void;
}

const TURN_SPEED = 0.066;
const TURN_AFTER_MS = 2200;
const ZOOM_MS = 220;
/** How long the first layout may block the page when it begins, and then in each frame. */
const SETTLE_AT_ONCE_MS = 24;
const SETTLE_IN_FRAME_MS = 30;

/**
 * Draws the memories as a net in three dimensions. The host contains two canvases and, between them, the elements of
 * the hubs. The net reports clicks and hovering, and the caller decides what is selected.
 */
export function createMemoryNet(host: HTMLElement, graph: MemoryGraph, options: MemoryNetOptions): MemoryNet {
  const back = canvasOf(host, 'data-net-back');
  const front = canvasOf(host, 'data-net-front');
  const hubElements = new HubElements(host.querySelector<HTMLElement>('[data-net-hubs]')!);
  const camera = new Camera();
  const layout = new Layout(options.colorOf);
  const signals = new Signals();
  let theme = readTheme(host);
  let still = isMotionReduced();
  let selected: NetNode | null = null;
  let hovered: NetNode | null = null;
  let shows: NodeRule = () => true;
  let matches: NodeRule | null = null;
  /** The nodes that match the search. Computed once, since each frame needs it for every node and edge. */
  let found: ReadonlySet<NetNode> | null = null;
  /** The person has zoomed or moved the view, so it is no longer fitted automatically until they ask for it. */
  let viewMoved = false;
  let lastTouch = 0;
  let lastFrame = performance.now();
  /** Set when the next frame has to be drawn although nothing moves. */
  let changed = true;
  let drawn = false;
  /** The id of the requested animation frame; 0 while nothing moves. */
  let request = 0;
  const wake = () => {
    changed = true;
    request ||= requestAnimationFrame(frame);
  };

  const isVisible = (node: NetNode) => isHub(node) || shows(node.graph);

  /** Whether the net moves only when it changes or the person uses it. */
  const isCalm = () => still || layout.isLarge;
  const findMatches = () => {
    found = matches && new Set(layout.nodes.filter(({ graph }) => matches!(graph)));
  };

  function fitNow(): void {
    const view = camera.fitting(layout.nodes.filter(isVisible));
    if (view) camera.moveTo(view, 0, 0);
  }

  /** Points the camera at the selected node or the whole net, after the nodes have been positioned. */
  function lookAtLayout(): void {
    if (selected) camera.moveTo(camera.facing(selected), 0, 0);
    else if (!viewMoved) fitNow();
  }

  function resize(): void {
    camera.width = host.clientWidth;
    camera.height = host.clientHeight;
    for (const context of [back, front]) {
      const ratio = window.devicePixelRatio || 1;
      const { canvas } = context;
      canvas.width = Math.round(camera.width * ratio);
      canvas.height = Math.round(camera.height * ratio);
      canvas.style.width = `${camera.width}px`;
      canvas.style.height = `${camera.height}px`;
      context.setTransform(ratio, 0, 0, ratio, 0, 0);
    }
    if (!viewMoved && !selected) fitNow();
    wake();
    if (!drawn) return;
    // Resizing clears the canvases. Draw now, since the empty canvases would be visible until the next frame.
    camera.project(layout.nodes);
    draw(performance.now());
  }

  function build(next: MemoryGraph): void {
    layout.build(next, performance.now());
    layout.settle(SETTLE_AT_ONCE_MS);
    findMatches();
    lookAtLayout();
  }

  const scene = (): Scene => ({
    nodes: layout.nodes,
    edges: layout.edges,
    signals: signals.signals,
    rings: signals.rings,
    camera,
    theme,
    selected,
    hovered,
    still: isCalm(),
    isVisible,
    found,
  });

  function draw(now: number): void {
    for (const context of [back, front]) context.clearRect(0, 0, camera.width, camera.height);
    const picture = scene();
    drawEdges(back, picture, now);
    if (!picture.still) drawSignals(back, picture, now);
    drawRings(front, picture, now);
    const hubs = hubElements.place(picture, now);
    const drawn = drawMemories(back, front, picture, hubs, now);
    drawLabels(front, picture, hubs, drawn, now);
    for (const context of [back, front]) context.globalAlpha = 1;
  }

  /** Turns the net slowly while the person isn't using it. */
  function turn(now: number, ms: number): void {
    const busy = camera.isMoving || selected || hovered || pointer.isDragging();
    if (isCalm() || busy || document.hidden || now - lastTouch <= TURN_AFTER_MS) return;
    camera.view = { ...camera.view, yaw: camera.view.yaw + TURN_SPEED * Math.min(0.05, ms / 1000) };
  }

  function frame(now: number): void {
    request = requestAnimationFrame(frame);
    const ms = now - lastFrame;
    lastFrame = now;
    if (layout.isSettling) {
      layout.settle(SETTLE_IN_FRAME_MS);
      if (layout.isSettling) return;
      lookAtLayout();
    }
    const moving = !layout.isAtRest || camera.isMoving || signals.rings.length > 0;
    if (isCalm() && !moving && !changed) {
      cancelAnimationFrame(request);
      request = 0;
      return;
    }
    changed = false;
    layout.advance(ms);
    camera.advance(now);
    turn(now, ms);
    camera.project(layout.nodes, layout.isLarge ? 1 : undefined);
    signals.expire(now);
    if (!isCalm() && !document.hidden) signals.send(layout.edges, selected ?? hovered, isVisible, now);
    draw(now);
    if (!drawn) options.onDrawn();
    drawn = true;
  }

  function hover(node: NetNode | null, at: { x: number; y: number } | null): void {
    if (node !== hovered) wake();
    hovered = node;
    options.onHover(node?.id ?? null, node && at);
  }

  const pointer = listenToPointer(host, {
    camera,
    pick: (x, y) => pickNode(layout.nodes, isVisible, camera, x, y),
    hover: (node, x, y) => hover(node, { x, y }),
    click: (node) => options.onSelect(node?.id ?? null),
    hold: (node, x, y, z) => layout.hold(node, x, y, z),
    release: () => layout.release(),
    touched: (moved = false) => {
      viewMoved ||= moved;
      lastTouch = performance.now();
      wake();
    },
  });

  const sizes = new ResizeObserver(resize);
  sizes.observe(host);
  const themes = new MutationObserver(() => {
    theme = readTheme(host);
    wake();
  });
  for (const element of [document.documentElement, document.body])
    themes.observe(element, { attributes: true });
  const stopMotion = onReducedMotion(() => {
    still = isMotionReduced();
    wake();
  });

  resize();
  if (graph.nodes.length > 0) build(graph);
  wake();

  return {
    update(next) {
      wake();
      if (layout.nodes.length === 0) {
        build(next);
        return;
      }
      const now = performance.now();
      const { added, changed: reread } = layout.merge(next, now);
      findMatches();
      signals.keepFor(layout);
      for (const node of reread) signals.ring(node, now);
      for (const node of added) signals.announce(node, layout.edges, now);
      if (selected && !layout.byId.has(selected.id)) {
        selected = null;
        options.onSelect(null);
      }
      if (hovered && !layout.byId.has(hovered.id)) hover(null, null);
    },
    select(nodeId) {
      lastTouch = performance.now();
      wake();
      const node = (nodeId && layout.byId.get(nodeId)) || null;
      if (node === selected) return;
      selected = node;
      if (node) camera.moveTo(camera.facing(node), lastTouch, still ? 0 : undefined);
    },
    pulse(nodeId) {
      const node = layout.byId.get(nodeId);
      if (node) signals.ring(node, performance.now());
      wake();
    },
    fit() {
      viewMoved = false;
      wake();
      const view = camera.fitting(layout.nodes.filter(isVisible));
      if (view) camera.moveTo(view, performance.now(), still ? 0 : undefined);
    },
    setPad(pads) {
      camera.pads = pads;
    },
    zoomBy(factor) {
      const { x, y, k } = camera.view;
      const next = clampZoom(k * factor);
      const ratio = next / k;
      viewMoved = true;
      lastTouch = performance.now();
      wake();
      camera.moveTo({ k: next, x: x * ratio, y: y * ratio }, lastTouch, still ? 0 : ZOOM_MS);
    },
    dragBy(dx, dy, pan) {
      camera.stop();
      camera.dragFrom(camera.view, dx, dy, pan);
      viewMoved ||= pan;
      lastTouch = performance.now();
      wake();
    },
    setFilter(next) {
      shows = next;
      wake();
      layout.heat(0.08);
      if (!selected || isVisible(selected)) return;
      selected = null;
      options.onSelect(null);
    },
    setQuery(next) {
      matches = next;
      findMatches();
      wake();
    },
    destroy() {
      cancelAnimationFrame(request);
      // With an id other than 0, `wake` requests no further frames.
      request = -1;
      pointer.end();
      sizes.disconnect();
      themes.disconnect();
      stopMotion();
    },
  };
}

const canvasOf = (host: HTMLElement, mark: string): CanvasRenderingContext2D =>
  host.querySelector<HTMLCanvasElement>(`canvas[${mark}]`)!.getContext('2d')!;
