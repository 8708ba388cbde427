import type { StageRect, StageSurroundings } from '@shared/ipc/kinds/stage';
import { app, type Rectangle, screen } from 'electron';
import { cursorsHide } from '../cursors';
import { controlsOfOtherWindows, onControlsChange } from '../floating/floating-window';
import { overlayRect } from '../overlay';
import { PLATFORM } from '../platform';
import { dependencies } from '../setup';
import { reservedAreas } from './rules';

/** How long the capsule and the island take to come to rest. */
const RESTS_MS = 250;

/** The time at which an agent began to wait for the person's approval; null if none is waiting. */
let askingSince: number | null = null;
let hiddenBefore = 0;

/** Returns for how long approvals have hidden agents' hints in total. A hidden question gets this time in addition. */
export const hiddenMs = (): number => hiddenBefore + (askingSince === null ? 0 : Date.now() - askingSince);

/** Hides everything that agents show while `ask` runs, since it could cover or falsify what the person approves. */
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

/** Returns what the stage must keep free, relative to its display. */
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
    reserved: [...reservedAreas(display), ...controlsOfOtherWindows('stage').map(rectOf)],
    asking: askingSince !== null,
    locale: app.getLocale() || 'de',
    platform: PLATFORM,
  };
}

export const tellAround = (): void => dependencies().host.sendTo('stage', 'onscreen:around', around());

/** Reports to the stage where other floating windows have controls, so that hints never cover Stop or an approval. */
export function followControls(): void {
  let resting: NodeJS.Timeout | undefined;
  onControlsChange((kind) => {
    if (kind === 'stage') return;
    clearTimeout(resting);
    resting = setTimeout(tellAround, RESTS_MS);
  });
}
