import type { StageRect, StageSurroundings } from '@shared/ipc/kinds/stage';
import { app, type Rectangle, screen } from 'electron';
import { cursorsHide } from '../cursors';
import { controlsBeside, onControls } from '../floating/floating-window';
import { overlayRect } from '../overlay';
import { PLATFORM } from '../platform';
import { surroundings } from '../setup';
import { reservedAreas } from './rules';

/** Capsule and island are at rest by then. */
const RESTS_MS = 250;

/** Since when an agent waits for the person to allow something. */
let askingSince: number | null = null;
let hiddenBefore = 0;

/** For how long in all nothing could be seen: meanwhile the time of questions stands still. */
export const hiddenMs = (): number => hiddenBefore + (askingSince === null ? 0 : Date.now() - askingSince);

/** Meanwhile nothing that any agent shows can be seen: it could cover or reword what the person allows. */
export async function withoutHints<T>(ask: () => Promise<T>): Promise<T> {
  askingSince = Date.now();
  cursorsHide();
  tellAround();
  try {
    return await ask();
  } finally {
    hiddenBefore = hiddenMs();
    askingSince = null;
    tellAround();
  }
}

/** What the stage keeps free, relative to its display. */
export function around(): StageSurroundings {
  const display = screen.getPrimaryDisplay();
  const { x, y, width, height } = display.bounds;
  const seen = overlayRect();
  const rectOf = (area: Rectangle): StageRect => ({
    x: area.x - x,
    y: area.y - y,
    w: area.width,
    h: area.height,
  });
  return {
    size: { width, height },
    capsule: seen && rectOf(seen),
    reserved: [...reservedAreas(display), ...controlsBeside('stage').map(rectOf)],
    asking: askingSince !== null,
    locale: app.getLocale() || 'de',
    platform: PLATFORM,
  };
}

export const tellAround = (): void => surroundings().host.sendTo('stage', 'onscreen:around', around());

/** Whatever agents show must not lie where the person stops them, or reads what one of them wants to do. */
export function followControls(): void {
  let resting: NodeJS.Timeout | undefined;
  onControls((kind) => {
    if (kind === 'stage') return;
    clearTimeout(resting);
    resting = setTimeout(tellAround, RESTS_MS);
  });
}
