import type { CapsulePayload } from '@shared/capsule/payload';
import { app } from 'electron';
import { ensureNotch, knownNotch } from '../floating/notch';
import { PLATFORM } from '../platform';
import { dependencies } from '../setup';
import { capsule, isEmpty, overlayEvents, redraw } from './capsule';
import {
  capsuleWindow,
  hideSoon,
  isReady,
  keepShown,
  openCapsuleWindow,
  placeWindow,
  resizeWindow,
  windowBounds,
} from './capsule-window';
import { heldAt } from './drag';
import { isAnswerOpen, type Layout, layout } from './layout';
import { type IntendedPlace, intendedPlace } from './positions';
import { emitControlChange, rows } from './rows';
import { isLive, keepPlaces, nextChangeAt, prune } from './sessions';
import { foldAnswer, watchFocus } from './voice';

const SHORTEST_WAIT_MS = 250;

let live = new Set<string>();
let waking: NodeJS.Timeout | undefined;

/** Updates the window and its page to match `capsule`. */
export async function render(): Promise<void> {
  letTimePass();
  if (isEmpty()) return leave();
  keepShown();
  await ensureNotch(intendedPlace().display);
  // If the capsule has become empty in the meantime, another call has already hidden it.
  if (isEmpty()) return;
  const place = intendedPlace();
  const next = layout(place, knownNotch(place.display), heldAt());
  const floating = capsuleWindow() ?? openWindow(next);
  if (!capsule.reaching) {
    // `resizeWindow` shrinks with a delay, which is too late while the capsule is dragged or makes room for a click.
    if (capsule.aside || floating.isDragged) placeWindow(next.window);
    else resizeWindow(next.window);
  }
  if (!isReady()) return;
  dependencies().host.sendTo('capsule', 'overlay:state', payload(place, next));
  floating.takeClicksIn([next.area]);
  if (floating.isShown) return floating.show();
  floating.show();
  overlayEvents.emit('placed');
}

function openWindow({ window }: Layout) {
  const opened = openCapsuleWindow(window, foldAnswer);
  watchFocus(opened.window);
  return opened;
}

/** Ends sessions whose time is up, and sets a timer for the next one that can end. */
function letTimePass(): void {
  // While the pointer is over the capsule, rows must not move up: it could end up over another agent's Stop.
  if (capsuleWindow()?.isPointedAt) capsule.state = keepPlaces(capsule.state, Date.now());
  const busy = (agentId: string) => capsule.busy.has(agentId);
  capsule.state = prune(capsule.state, Date.now(), busy);
  clearTimeout(waking);
  const next = nextChangeAt(capsule.state, busy);
  if (next !== null) {
    const wait = Math.max(SHORTEST_WAIT_MS, next - Date.now() + 20);
    waking = setTimeout(() => void redraw(), wait);
  }
  const before = live;
  live = new Set(capsule.state.sessions.filter(isLive).map(({ agentId }) => agentId));
  for (const agentId of before) {
    if (live.has(agentId)) continue;
    capsule.progress.delete(agentId);
    overlayEvents.emit('ended', agentId);
  }
  emitControlChange();
}

function leave(): void {
  const { width = 0, height = 0 } = windowBounds() ?? {};
  if (isReady())
    dependencies().host.sendTo('capsule', 'overlay:state', {
      mode: capsule.state.mode,
      agents: [],
      size: { width, height },
    });
  capsuleWindow()?.takeClicksIn([]);
  hideSoon();
}

function payload({ display }: IntendedPlace, next: Layout): CapsulePayload {
  const { notch, area, docked, bleed, floats, messageMax } = next;
  const now = Date.now();
  return {
    mode: capsule.state.mode,
    listOpen: capsule.state.listOpen,
    docked,
    notch: notch && { width: notch.right - notch.left, height: notch.height },
    size: { width: area.width, height: area.height },
    bleed,
    canHome: floats,
    platform: PLATFORM,
    locale: app.getLocale() || 'de',
    now,
    agents: rows(now),
    messageExpanded: isAnswerOpen(),
    messageMax,
    canHideHints: capsule.hinting.size > 0,
    display: { id: String(display.id) },
  };
}
