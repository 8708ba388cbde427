import type { GooFrame } from '@shared/capsule/payload';
import type { Size } from '@shared/capsule/shape';
import { type Display, type Point, type Rectangle, screen } from 'electron';
import { ensureNotch, knownNotch } from '../floating/notch';
import { dependencies } from '../setup';
import { capsule, redraw } from './capsule';
import { capsuleWindow, placeWindow, reducedMotion, stopShrinking, visibleBounds } from './capsule-window';
import { around, plainSize } from './layout';
import { clampOrigin, gooFrame, homeOrigin, MAGNET_PX, magnetDistance } from './place';
import { forgetPlace, intendedPlace, keepAt, keepAtHome } from './positions';

/** If the pointer moves less than this, the person has clicked, not dragged. */
const CLICK_PX = 4;
/** The pointer stays at least this far within the capsule, even if the capsule becomes smaller. */
const EDGE = { x: 12, y: 8 };

let moved = false;
/** Bounds of the dragged capsule. The window is larger while it also shows the black drop above the capsule. */
let held: Rectangle | null = null;

/** Returns where a drag has moved the capsule; null if it hasn't moved yet, or is held at the top edge. */
export const heldAt = (): Point | null => (capsule.detached ? held : null);

export function startDrag(): void {
  const start = visibleBounds();
  const floating = capsuleWindow();
  if (!start || !floating || floating.isDragged) return;
  const press = screen.getCursorScreenPoint();
  // Relative to the middle of the top edge, because the capsule may change its size during the drag.
  const grip = { x: press.x - start.x - start.width / 2, y: press.y - start.y };
  const { display, placement } = intendedPlace();
  moved = false;
  held = start;
  capsule.snappedTo = placement ? null : display;
  floating.follow(
    (pointer) => {
      moved ||= Math.hypot(pointer.x - press.x, pointer.y - press.y) >= CLICK_PX;
      if (moved) drag(pointer, grip);
    },
    (released) => endDrag(released),
  );
}

export const releaseDrag = (): void => capsuleWindow()?.letGo();

function drag(pointer: Point, grip: Point): void {
  capsule.aside = null;
  stopShrinking();
  const display = screen.getDisplayNearestPoint(pointer);
  void ensureNotch(display);
  const notch = knownNotch(display);
  const size = plainSize(null);
  const home = plainSize(notch);
  const homeAt = homeOrigin(display, notch, home);
  const pulled = { x: pointer.x - grip.x - size.width / 2, y: pointer.y - grip.y };
  const distance = magnetDistance(pulled, size, homeAt, home);

  if (distance <= MAGNET_PX) {
    reach(null);
    if (capsule.snappedTo?.id === display.id) return;
    capsule.snappedTo = display;
    capsule.detached = false;
    placeWindow(around(homeAt, home, true).window, true);
    void redraw();
    return;
  }

  held = { ...clampOrigin(display, underPointer(pointer, grip, size), size), ...size };
  const frame = reducedMotion() ? null : gooFrame(held, { ...homeAt, ...home }, distance, display);
  const changes = !capsule.detached || (frame !== null) !== capsule.reaching;
  capsule.snappedTo = null;
  capsule.detached = true;
  reach(frame);
  placeWindow(frame?.window ?? held);
  if (changes) void redraw();
}

function underPointer(pointer: Point, grip: Point, size: Size): Point {
  const x = Math.min(Math.max(grip.x + size.width / 2, EDGE.x), size.width - EDGE.x);
  return { x: Math.round(pointer.x - x), y: Math.round(pointer.y - Math.min(grip.y, size.height - EDGE.y)) };
}

/** Makes the page draw the black drop between the top edge and the dragged capsule or, for null, remove it. */
function reach(frame: GooFrame | null): void {
  if (!frame && !capsule.reaching) return;
  capsule.reaching = frame !== null;
  dependencies().host.sendTo('capsule', 'overlay:goo', frame);
}

/** Ends a drag. The new place is stored only if the person released the capsule there. */
function endDrag(released: boolean): void {
  const home: Display | null = capsule.snappedTo;
  const place = held;
  reach(null);
  capsule.snappedTo = null;
  capsule.detached = false;
  held = null;
  if (released && moved) {
    if (home) keepAtHome(home);
    else if (place) keepAt(place);
  }
  void redraw();
}

export function goHome(): void {
  forgetPlace();
  capsule.detached = false;
  capsule.aside = null;
  void redraw();
}
