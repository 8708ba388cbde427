import { setTimeout as pause } from 'node:timers/promises';
import { type Rectangle, screen } from 'electron';
import { dependencies } from '../setup';
import { capsule, redraw } from './capsule';
import { capsuleWindow, isDragged, stopShrinking, visibleBounds } from './capsule-window';
import { DODGE_HOLD_MS, dodgeOrigin } from './place';
import { intendedPlace } from './positions';

/** How long the system takes to move a window. */
const MOVED_MS = 60;

let returning: NodeJS.Timeout | undefined;

/** Moves the capsule away from where an agent is about to act, unless the person is dragging it. */
export async function dodge(x: number, y: number): Promise<void> {
  const area: Rectangle | null = visibleBounds();
  if (!area || isDragged() || capsule.state.sessions.length === 0) return;
  const display = screen.getDisplayNearestPoint({ x: Math.round(x), y: Math.round(y) });
  const { display: own, placement } = intendedPlace();
  if (display.id !== own.id && !capsule.aside) return;
  const origin = dodgeOrigin(area, display, { x, y }, { alongTop: !placement });
  if (!origin) return stayAside();
  // The agent's pointer may be over one of the capsule's buttons, which must not take the click.
  capsuleWindow()?.takeClicksIn([]);
  dependencies().host.sendTo('capsule', 'overlay:hover-reset');
  capsule.aside = origin;
  stopShrinking();
  await redraw();
  stayAside();
  await pause(MOVED_MS);
}

function stayAside(): void {
  if (!capsule.aside) return;
  clearTimeout(returning);
  returning = setTimeout(() => {
    capsule.aside = null;
    void redraw();
  }, DODGE_HOLD_MS);
}
