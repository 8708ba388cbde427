import { islandExtra, islandSize, messageMaxHeight, type NotchArea, type Size } from '@shared/capsule/shape';
import type { Point, Rectangle } from 'electron';
import { IS_MAC } from '../platform';
import { capsule } from './capsule';
import { clampOrigin, type DisplayBounds, homeOrigin, placedOrigin } from './place';
import type { Standing } from './positions';

/**
 * macOS rounds the corners of every window. At its home the window reaches so far above the display, and the capsule
 * begins straight at the edge. Elsewhere that part would lie on a display above this one and take clicks there.
 */
const TOP_BLEED = IS_MAC ? 24 : 0;

export interface Layout {
  /** The capsule itself. */
  area: Rectangle;
  /** The window around it. */
  window: Rectangle;
  /** It grows out of the top edge. */
  docked: boolean;
  /** Around which it is drawn. */
  notch: NotchArea | null;
  bleed: number;
  /** The person has put it elsewhere than its home. */
  floats: boolean;
  messageMax: number;
}

/** How a capsule of this size sits at a place: only at the display's top edge does its window reach above it. */
export function around(
  origin: Point,
  size: Size,
  docked: boolean,
): Pick<Layout, 'area' | 'window' | 'bleed'> {
  const bleed = docked ? TOP_BLEED : 0;
  const area = { ...origin, ...size };
  return { area, bleed, window: { ...area, y: area.y - bleed, height: area.height + bleed } };
}

/** With its steps alone, as it is while it is dragged. */
export function plainSize(notch: NotchArea | null): Size {
  const { mode, listOpen, sessions } = capsule.state;
  return islandSize({ mode, listOpen, count: sessions.length, notch });
}

/** `dragged`: where the drag holds it, in free space. */
export function layout(
  { display, placement }: Standing,
  known: NotchArea | null,
  dragged: Point | null,
): Layout {
  const floats = placement !== null || capsule.detached;
  const notch = floats || capsule.aside ? null : known;
  const messageMax = messageMaxHeight(display.bounds.height, notch?.height);
  const size = sizeNow(notch, messageMax);
  const origin = originOf(display, placement, notch, size, dragged);
  // Standing aside below the edge it is no longer part of it.
  const docked = !floats && origin.y === display.bounds.y;
  return { ...around(origin, size, docked), docked, notch, floats, messageMax };
}

function originOf(
  display: DisplayBounds,
  placement: Standing['placement'],
  notch: NotchArea | null,
  size: Size,
  dragged: Point | null,
): Point {
  const held = dragged ?? capsule.aside;
  if (held) return clampOrigin(display, held, size);
  return placement ? placedOrigin(display, placement, size) : homeOrigin(display, notch, size);
}

/** A spoken answer is unfolded, which it can only be alone. */
export const isAnswerOpen = (): boolean =>
  Boolean(capsule.voice) &&
  capsule.voiceExpanded &&
  capsule.state.sessions.length === 0 &&
  capsule.state.mode === 'expanded';

function sizeNow(notch: NotchArea | null, maxMessageH: number): Size {
  const { state, voice, voiceMeasure: measure, progress } = capsule;
  const count = state.sessions.length + (voice ? 1 : 0);
  const expanded = isAnswerOpen();
  const [only] = state.sessions;
  const extra = voice
    ? islandExtra({
        messageChars: voice.text.length,
        messageHeight: measure?.wide === expanded ? measure.height : null,
        overflow: measure?.overflow,
        expanded,
        maxMessageH,
      })
    : islandExtra({ progress: only?.endsAt === null && progress.has(only.agentId) });
  return islandSize({ mode: state.mode, listOpen: state.listOpen, count, notch, extra, wide: expanded });
}
