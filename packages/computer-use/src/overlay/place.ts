import type { GooFrame } from '@shared/capsule/payload';
import type { NotchArea, Size } from '@shared/capsule/shape';
import type { Point, Rectangle } from 'electron';

/** Within this distance, a dragged capsule snaps to its usual place at the top edge. */
export const MAGNET_PX = 60;
/** Within this distance, a black drop is drawn between the top edge and the dragged capsule. */
const GOO_PX = 170;
const GOO_PADDING = 18;
const DODGE_MARGIN = 16;
/** How long the capsule stays aside after an agent's last click at its place. */
export const DODGE_HOLD_MS = 2500;

/** Where the person has left the capsule on a display. */
export interface CapsulePlacement {
  /** The distance between the capsule's centre and the display's left edge. */
  cx: number;
  top: number;
}

export interface DisplayBounds {
  bounds: Rectangle;
}

/** Returns the capsule's usual place: in the middle of the display's top edge, or around its notch. */
export function homeOrigin({ bounds }: DisplayBounds, notch: NotchArea | null, { width }: Size): Point {
  const centre = notch ? (notch.left + notch.right) / 2 : bounds.width / 2;
  return { x: Math.round(bounds.x + centre - width / 2), y: bounds.y };
}

export const placedOrigin = (display: DisplayBounds, { cx, top }: CapsulePlacement, size: Size): Point =>
  clampOrigin(
    display,
    {
      x: Math.round(display.bounds.x + cx - size.width / 2),
      y: Math.round(display.bounds.y + top),
    },
    size,
  );

/** Keeps the capsule within the display. If it is wider than that, it is aligned with the right edge. */
export const clampOrigin = ({ bounds }: DisplayBounds, { x, y }: Point, { width, height }: Size): Point => ({
  x: Math.min(Math.max(x, bounds.x), bounds.x + bounds.width - width),
  y: Math.min(Math.max(y, bounds.y), bounds.y + bounds.height - height),
});

export const placementOf = (
  { bounds }: DisplayBounds,
  { x, y }: Point,
  { width }: Size,
): CapsulePlacement => ({
  cx: Math.round(x - bounds.x + width / 2),
  top: Math.round(y - bounds.y),
});

/** Returns the distance from the capsule to its usual place, each measured at the middle of its upper side. */
export const magnetDistance = (origin: Point, size: Size, home: Point, homeSize: Size): number =>
  Math.hypot(origin.x + size.width / 2 - (home.x + homeSize.width / 2), origin.y - home.y);

/** Returns the black drop between the top edge and a dragged capsule; null if the capsule is too near or too far. */
export function gooFrame(
  capsule: Rectangle,
  island: Rectangle,
  distance: number,
  { bounds }: DisplayBounds,
  padding = GOO_PADDING,
): GooFrame | null {
  if (distance <= MAGNET_PX || distance >= GOO_PX) return null;
  const left = Math.max(Math.min(capsule.x, island.x) - padding, bounds.x);
  const top = Math.max(Math.min(capsule.y, island.y) - padding, bounds.y);
  const right = Math.min(Math.max(rightOf(capsule), rightOf(island)) + padding, rightOf(bounds));
  const bottom = Math.min(Math.max(bottomOf(capsule), bottomOf(island)) + padding, bottomOf(bounds));
  const centre = island.x + island.width / 2;
  const within = (area: Rectangle): Rectangle => ({ ...area, x: area.x - left, y: area.y - top });
  return {
    window: { x: left, y: top, width: right - left, height: bottom - top },
    capsule: within(capsule),
    island: within(island),
    t: Math.round((1 - (distance - MAGNET_PX) / (GOO_PX - MAGNET_PX)) * 1000) / 1000,
    corner: Math.abs(capsule.x - centre) < Math.abs(rightOf(capsule) - centre) ? 'left' : 'right',
  };
}

/**
 * Returns where the capsule moves when an agent acts at a point; null if it isn't in the way. `alongTop`: it stays at
 * the top edge if there is room.
 */
export function dodgeOrigin(
  capsule: Rectangle,
  display: DisplayBounds,
  { x, y }: Point,
  { alongTop }: { alongTop: boolean },
): Point | null {
  if (!near(capsule, { x, y })) return null;
  const { bounds } = display;
  const gap = 2 * DODGE_MARGIN;
  const right = { x: x + gap, y: capsule.y };
  const left = { x: x - gap - capsule.width, y: capsule.y };
  const below = { x: capsule.x, y: y + gap };
  const above = { x: capsule.x, y: y - gap - capsule.height };
  const fitsRight = right.x + capsule.width <= rightOf(bounds);
  const fitsLeft = left.x >= bounds.x;
  if (alongTop && fitsRight) return right;
  if (alongTop && fitsLeft) return left;
  const free =
    below.y + capsule.height <= bottomOf(bounds)
      ? below
      : above.y >= bounds.y
        ? above
        : fitsRight
          ? right
          : left;
  return clampOrigin(display, free, capsule);
}

const near = (area: Rectangle, { x, y }: Point): boolean =>
  x >= area.x - DODGE_MARGIN &&
  x < rightOf(area) + DODGE_MARGIN &&
  y >= area.y - DODGE_MARGIN &&
  y < bottomOf(area) + DODGE_MARGIN;

const rightOf = ({ x, width }: Rectangle): number => x + width;
const bottomOf = ({ y, height }: Rectangle): number => y + height;
