import type { StageSurroundings } from '@shared/ipc/kinds/stage';
import { app, screen } from 'electron';
import { overlayEvents, overlayRect } from '../overlay';
import { PLATFORM } from '../platform';
import { surroundings } from '../setup';
import { reservedAreas } from './rules';

/** The capsule is at rest by then. */
const RESTS_MS = 250;

/** What the stage keeps free, relative to its display. */
export function around(): StageSurroundings {
  const display = screen.getPrimaryDisplay();
  const { x, y, width, height } = display.bounds;
  const seen = overlayRect();
  return {
    size: { width, height },
    capsule: seen && { x: seen.x - x, y: seen.y - y, w: seen.width, h: seen.height },
    reserved: reservedAreas(display),
    locale: app.getLocale() || 'de',
    platform: PLATFORM,
  };
}

export const tellAround = (): void => surroundings().host.sendTo('stage', 'onscreen:around', around());

/** Whatever an agent shows must not lie over the capsule, where it can be stopped. */
export function followCapsule(): void {
  let resting: NodeJS.Timeout | undefined;
  overlayEvents.on('placed', () => {
    clearTimeout(resting);
    resting = setTimeout(tellAround, RESTS_MS);
  });
}
