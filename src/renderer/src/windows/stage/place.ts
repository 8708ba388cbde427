import type { Size } from '@shared/capsule/shape';
import type { StageRect } from '@shared/ipc/kinds/stage';
import type { Corner, Side } from './elements';

/** The distance in pixels between a bubble and its anchor, which leaves room for the arrow. */
const GAP = 12;
const MARGIN = 12;
/** How many pixels of a bubble's edge have to face the anchor, so that the arrow can point at it. */
const FACING = 28;

/** Where a bubble should be: beside an anchor, in a corner, or else in the middle below the capsule. */
export interface Wish {
  anchor?: StageRect;
  side?: Side;
  corner?: Corner;
}

export interface Place {
  x: number;
  y: number;
  /** On which side of its anchor the bubble is. Null if it has no anchor or there was no room beside it. */
  side: Side | null;
}

const OPPOSITE: Record<Side, Side> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' };
const SIDES: Side[] = ['bottom', 'top', 'right', 'left'];

export const overlaps = (one: StageRect, other: StageRect): boolean =>
  one.x < other.x + other.w &&
  other.x < one.x + one.w &&
  one.y < other.y + other.h &&
  other.y < one.y + one.h;

const within = (value: number, least: number, most: number): number => Math.max(least, Math.min(value, most));

/** Moves a bubble onto the display. If it is too large, its top left corner stays visible. */
export const onScreen = ({ x, y }: { x: number; y: number }, { width, height }: Size, screen: Size) => ({
  x: Math.round(within(x, MARGIN, screen.width - width - MARGIN)),
  y: Math.round(within(y, MARGIN, screen.height - height - MARGIN)),
});

/** Returns the best place for a bubble outside all `taken` areas or, if there is none, at least outside all `kept`. */
export function placeFor(
  own: Size,
  wish: Wish,
  screen: Size,
  taken: readonly StageRect[],
  kept: readonly StageRect[] = [],
): Place {
  const { anchor, side, corner } = wish;
  if (!anchor) return { ...nearestFree(restOf(own, corner, screen), own, screen, taken, kept), side: null };
  const sides = side ? [side, OPPOSITE[side], ...SIDES] : SIDES;
  for (const each of sides) {
    const found = beside(anchor, each, own, screen, taken);
    if (found) return { ...found, side: each };
  }
  const below = facing(anchor, 'bottom', own);
  const place = nearestFree(below, own, screen, [...taken, anchor], kept);
  return { ...place, side: null };
}

function restOf({ width, height }: Size, corner: Corner | undefined, screen: Size) {
  if (!corner) return { x: (screen.width - width) / 2, y: 0 };
  return {
    x: corner.endsWith('left') ? 0 : screen.width - width,
    y: corner.startsWith('top') ? 0 : screen.height - height,
  };
}

/** Returns the position in the middle of one side of the anchor. */
function facing({ x, y, w, h }: StageRect, side: Side, { width, height }: Size) {
  const middle = { x: x + (w - width) / 2, y: y + (h - height) / 2 };
  if (side === 'top') return { ...middle, y: y - GAP - height };
  if (side === 'bottom') return { ...middle, y: y + h + GAP };
  return { ...middle, x: side === 'left' ? x - GAP - width : x + w + GAP };
}

/** Returns the free position on one side of the anchor that is nearest to the middle, or null if there is none. */
function beside(anchor: StageRect, side: Side, own: Size, screen: Size, taken: readonly StageRect[]) {
  const wanted = facing(anchor, side, own);
  const [along, across, length, extent] =
    side === 'top' || side === 'bottom'
      ? (['x', 'y', 'w', 'width'] as const)
      : (['y', 'x', 'h', 'height'] as const);
  const reach = Math.min(FACING, anchor[length]);
  const places = spots(wanted, own, taken)
    .map((spot) => onScreen({ ...wanted, [along]: spot[along] }, own, screen))
    .filter(
      (spot) =>
        spot[across] === Math.round(wanted[across]) &&
        spot[along] + own[extent] >= anchor[along] + reach &&
        spot[along] <= anchor[along] + anchor[length] - reach &&
        isFree(spot, own, taken),
    );
  return nearest(places, wanted);
}

/** Returns the free position nearest to `wanted`. If there is none, the bubble covers something but stays visible. */
function nearestFree(
  wanted: { x: number; y: number },
  own: Size,
  screen: Size,
  taken: readonly StageRect[],
  kept: readonly StageRect[],
) {
  const places = spots(wanted, own, taken).map((spot) => onScreen(spot, own, screen));
  const clearOf = (areas: readonly StageRect[]) =>
    nearest(
      places.filter((spot) => isFree(spot, own, areas)),
      wanted,
    );
  return clearOf(taken) ?? clearOf(kept) ?? onScreen(wanted, own, screen);
}

/** Returns the wanted position and those right beside each taken area. The nearest free position is one of them. */
function spots(wanted: { x: number; y: number }, own: Size, taken: readonly StageRect[]) {
  const xs = [wanted.x, ...taken.flatMap(({ x, w }) => [x - own.width - MARGIN, x + w + MARGIN])];
  const ys = [wanted.y, ...taken.flatMap(({ y, h }) => [y - own.height - MARGIN, y + h + MARGIN])];
  return xs.flatMap((x) => ys.map((y) => ({ x, y })));
}

const isFree = (at: { x: number; y: number }, { width, height }: Size, taken: readonly StageRect[]) =>
  !taken.some((area) => overlaps({ ...at, w: width, h: height }, area));

const nearest = <T extends { x: number; y: number }>(places: T[], to: { x: number; y: number }): T | null =>
  places.reduce<T | null>((best, place) => (best && far(best, to) <= far(place, to) ? best : place), null);

const far = (one: { x: number; y: number }, other: { x: number; y: number }): number =>
  Math.hypot(one.x - other.x, one.y - other.y);
