/*
 * Finds the node at a point on the screen and turns pointer and wheel events on the host into
 * camera movements and calls to the net. A press picks a node and records the starting state,
 * later moves are measured from that state, and the release either ends a drag or counts as a
 * click. Without a press, moves only update the hover and the cursor.
 */
import type { Camera } from './camera';
import { HUB_RADIUS, isHub, type NetNode } from './net-node';

const MOVED_PX = 4;
const MEMORY_REACH = 7;

/** Returns the visible node at a point, the one in front if there are several. */
export function pickNode(
  nodes: readonly NetNode[],
  isVisible: (node: NetNode) => boolean,
  camera: Camera,
  x: number,
  y: number,
): NetNode | null {
  let picked: NetNode | null = null;
  for (const node of nodes) {
    // A smaller `pz` is nearer. At equal depth the earlier node in the list stays picked.
    if (!isVisible(node) || (picked && picked.pz <= node.pz)) continue;
    // Memories get 7 extra pixels at any zoom, so small ones can still be hit: a radius of 5 at
    // scale 2 reaches 17 pixels.
    const reach = isHub(node)
      ? HUB_RADIUS * camera.scaleOf(node)
      : node.r * camera.scaleOf(node) + MEMORY_REACH;
    if (Math.hypot(node.px - x, node.py - y) <= reach) picked = node;
  }
  return picked;
}

/**
 * The state at the press. It stays fixed except for `moved`, so each move is applied to the start
 * and rounding errors don't add up.
 */
interface Drag {
  node: NetNode | null;
  pan: boolean;
  moved: boolean;
  startX: number;
  startY: number;
  view: Camera['view'];
  /** Where the dragged node was when the drag began. */
  at: { x: number; y: number; z: number; scale: number };
}

interface PointerTarget {
  camera: Camera;
  pick: (x: number, y: number) => NetNode | null;
  hover: (node: NetNode | null, x: number, y: number) => void;
  click: (node: NetNode | null) => void;
  hold: (node: NetNode, x: number, y: number, z: number) => void;
  release: () => void;
  /** Called whenever the person uses the net; with `moved` if they have moved or zoomed the view. */
  touched: (moved?: boolean) => void;
}

/** Turns clicks, drags and the wheel into actions on the net. `end` stops listening. */
export function listenToPointer(
  host: HTMLElement,
  net: PointerTarget,
): { isDragging: () => boolean; end: () => void } {
  const { camera } = net;
  let drag: Drag | null = null;
  const ends = new AbortController();
  // The shared signal lets `end` remove all listeners at once. `passive: false` is needed for
  // `preventDefault` to work on the wheel.
  const on = <K extends keyof HTMLElementEventMap>(name: K, hear: (event: HTMLElementEventMap[K]) => void) =>
    host.addEventListener(name, hear, { signal: ends.signal, passive: false });
  const place = (event: MouseEvent) => {
    const box = host.getBoundingClientRect();
    return { x: event.clientX - box.left, y: event.clientY - box.top };
  };
  const showCursor = (node: NetNode | null) => {
    host.style.cursor = node ? 'pointer' : 'grab';
  };

  on('pointerdown', (event) => {
    if (event.button !== 0) return;
    const { x, y } = place(event);
    const node = net.pick(x, y);
    camera.stop();
    drag = {
      node,
      pan: event.shiftKey || event.altKey,
      moved: false,
      startX: x,
      startY: y,
      view: camera.view,
      at: { x: node?.x ?? 0, y: node?.y ?? 0, z: node?.z ?? 0, scale: node?.ps ?? 1 },
    };
    net.touched();
    try {
      host.setPointerCapture(event.pointerId);
    } catch {
      // The pointer was already released. The event about its release arrives next and ends the drag.
    }
  });

  const follow = ({ node, pan, view, at }: Drag, dx: number, dy: number) => {
    if (node) {
      // Move the node in the plane that faces the person.
      const u = dx / (view.k * at.scale);
      // Pixels become layout units: 30 pixels at zoom 1.5 and node scale 2 are 10 units. Without
      // yaw and pitch, they change only x and y.
      const v = dy / (view.k * at.scale);
      const depth = -v * Math.sin(view.pitch);
      net.hold(
        node,
        at.x + u * Math.cos(view.yaw) - depth * Math.sin(view.yaw),
        at.y + v * Math.cos(view.pitch),
        at.z + u * Math.sin(view.yaw) + depth * Math.cos(view.yaw),
      );
      net.hover(null, 0, 0);
      return;
    }
    camera.dragFrom(view, dx, dy, pan);
    if (pan) net.touched(true);
  };

  on('pointermove', (event) => {
    const { x, y } = place(event);
    if (!drag) {
      const node = net.pick(x, y);
      showCursor(node);
      net.hover(node, x, y);
      return;
    }
    const [dx, dy] = [x - drag.startX, y - drag.startY];
    // Small jitters still count as a click: (3, 2) is about 3.6 pixels and is ignored. Once
    // `moved` is set it stays set, so returning to the start doesn't make a click.
    if (!drag.moved && Math.hypot(dx, dy) < MOVED_PX) return;
    drag.moved = true;
    host.style.cursor = 'grabbing';
    net.touched();
    follow(drag, dx, dy);
  });

  const endDrag = (event: PointerEvent) => {
    if (!drag) return;
    const { node, moved } = drag;
    // Cleared before the callbacks, so `isDragging` is already false in them, and a second ending
    // event does nothing.
    drag = null;
    net.release();
    net.touched();
    showCursor(node);
    if (host.hasPointerCapture(event.pointerId)) host.releasePointerCapture(event.pointerId);
    // A cancelled pointer never clicks. A click on empty space passes null.
    if (event.type === 'pointerup' && !moved) net.click(node);
  };
  on('pointerup', endDrag);
  on('pointercancel', endDrag);
  on('pointerleave', () => {
    if (!drag) net.hover(null, 0, 0);
  });

  on('wheel', (event) => {
    event.preventDefault();
    const { x, y } = place(event);
    camera.stop();
    // The exponential makes opposite turns cancel out: a `deltaY` of 100 scales by about 0.80 and
    // -100 by about 1.25. Browsers report a trackpad pinch as a wheel event with `ctrlKey` and
    // small deltas, hence the larger factor.
    camera.zoomAt(x, y, Math.exp(-event.deltaY * (event.ctrlKey ? 0.012 : 0.0022)));
    net.touched(true);
  });

  host.style.cursor = 'grab';
  return { isDragging: () => drag !== null, end: () => ends.abort() };
}
