import { islandExtra, islandSize, messageMaxHeight, type NotchArea, type Size } from '@shared/capsule/shape';
import type { Point, Rectangle } from 'electron';
import { IS_MAC } from '../platform';
import { capsule } from './capsule';
import { clampOrigin, type DisplayBounds, homeOrigin, placedOrigin } from './place';
import type { IntendedPlace } from './positions';

/**
 * How far the window extends above the display while the capsule is at the top edge. This hides the upper corners,
 * which macOS rounds. Elsewhere, that part of the window could take clicks on a display above this one.
 */
const TOP_BLEED = IS_MAC ? 24 : 0;

export interface Layout {
  /** The bounds of the capsule itself. */
  area: Rectangle;
  /** The bounds of the window around the capsule. */
  window: Rectangle;
  /** The capsule is attached to the top edge of the display. */
  docked: boolean;
  /** The notch around which the capsule is rendered. */
  notch: NotchArea | null;
  bleed: number;
  /** The person has moved the capsule away from its usual place at the top edge. */
  floats: boolean;
  messageMax: number;
}

/** Returns the bounds of a capsule and its window. Only a docked window extends above the display. */
export function around(
  origin: Point,
  size: Size,
  docked: boolean,
): Pick<Layout, 'area' | 'window' | 'bleed'> {
  const bleed = docked ? TOP_BLEED : 0;
  const area = { ...origin, ...size };
  return { area, bleed, window: { ...area, y: area.y - bleed, height: area.height + bleed } };
}

/** Returns the capsule's size without progress and spoken answer, as it is during a drag. */
export function plainSize(notch: NotchArea | null): Size {
  const { mode, listOpen, sessions } = capsule.state;
  return islandSize({ mode, listOpen, count: sessions.length, notch });
}

/** Returns where the capsule and its window have to be. `dragged`: where a drag holds the capsule, as in `heldAt`. */
export function layout(
  { display, placement }: IntendedPlace,
  known: NotchArea | null,
  dragged: Point | null,
): Layout {
  const floats = placement !== null || capsule.detached;
  const notch = floats || capsule.aside ? null : known;
  const messageMax = messageMaxHeight(display.bounds.height, notch?.height);
  const size = sizeNow(notch, messageMax);
  const origin = originOf(display, placement, notch, size, dragged);
  // While the capsule dodges an agent's click, it may be below the top edge, and is then not attached to it.
  const docked = !floats && origin.y === display.bounds.y;
  return { ...around(origin, size, docked), docked, notch, floats, messageMax };
}

function originOf(
  display: DisplayBounds,
  placement: IntendedPlace['placement'],
  notch: NotchArea | null,
  size: Size,
  dragged: Point | null,
): Point {
  const held = dragged ?? capsule.aside;
  if (held) return clampOrigin(display, held, size);
  return placement ? placedOrigin(display, placement, size) : homeOrigin(display, notch, size);
}

/** Whether a spoken answer is unfolded. That is possible only while no agent has a row. */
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
