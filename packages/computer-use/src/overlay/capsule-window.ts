import { type Rectangle, screen, systemPreferences } from 'electron';
import { FloatingWindow } from '../floating/floating-window';
import { dependencies } from '../setup';
import { isEmpty, overlayEvents, redraw } from './capsule';

/** How long the page takes to animate the capsule to a smaller size. */
const SHRINK_MS = 260;
const HIDE_MS = 320;
const CLOSE_MS = 60_000;
const REOPEN_MS = 5000;

let floating: FloatingWindow | null = null;
let ready = false;
let bounds: Rectangle | null = null;
/** The bounds that were last requested. The system may have put the window elsewhere. */
let requested: Rectangle | null = null;
let shrinking: NodeJS.Timeout | undefined;
/** Set while the window is about to hide, or hidden and about to close. */
let going: NodeJS.Timeout | undefined;

/** Returns the capsule's only window; null if there is none. */
export const capsuleWindow = (): FloatingWindow | null => (floating?.isAlive ? floating : null);
export const isShown = (): boolean => floating?.isShown === true;
export const isReady = (): boolean => ready;
export const isDragged = (): boolean => floating?.isDragged === true;

/** Returns where the window really is; null if there is none. */
export const windowBounds = (): Rectangle | null => bounds;

export const reducedMotion = (): boolean => {
  try {
    return systemPreferences.getAnimationSettings().prefersReducedMotion;
  } catch {
    return false;
  }
};

/** Opens the capsule's window, hidden at first. `closed` is called when it closes for whatever reason. */
export function openCapsuleWindow(first: Rectangle, closed: () => void): FloatingWindow {
  const opened = new FloatingWindow({
    kind: 'capsule',
    title: 'Zavi Bolm',
    bounds: first,
    // The page itself may not notice that the pointer has left.
    hovered: (over) => over || dependencies().host.sendTo('capsule', 'overlay:hover-reset'),
    closed() {
      if (floating !== opened) return;
      floating = null;
      ready = false;
      bounds = null;
      requested = null;
      clearTimeout(shrinking);
      keepShown();
      closed();
      // Reopen it, since it contains Stop, but with a delay: the page may crash every time.
      if (!isEmpty()) setTimeout(redraw, REOPEN_MS).unref();
    },
  });
  floating = opened;
  void opened.ready.then((loaded) => {
    if (floating !== opened) return;
    ready = loaded;
    if (loaded) void redraw();
    else opened.close();
  });
  return opened;
}

export function placeWindow(next: Rectangle, animate = false): void {
  const placed = capsuleWindow();
  if (!placed || (requested && bounds && same(requested, next) && same(bounds, placed.window.getBounds())))
    return;
  requested = next;
  bounds = placed.place(next, animate && !reducedMotion());
  if (bounds.x !== next.x || bounds.y !== next.y)
    console.warn('[Overlay] Lage vom System geändert', next, bounds);
  overlayEvents.emit('placed');
}

/** Resizes the window. It grows immediately, but shrinks only after the page has animated the capsule. */
export function resizeWindow(next: Rectangle): void {
  clearTimeout(shrinking);
  const { width = 0, height = 0 } = bounds ?? {};
  const shrinks = next.width < width || next.height < height;
  placeWindow(shrinks ? widened(next, Math.max(next.width, width), Math.max(next.height, height)) : next);
  if (shrinks) shrinking = setTimeout(() => placeWindow(next), SHRINK_MS);
}

/** Returns larger bounds with the same middle of the top edge, because the page renders the capsule there. */
const widened = ({ x, y, width: own }: Rectangle, width: number, height: number): Rectangle => ({
  x: Math.round(x + own / 2 - width / 2),
  y,
  width,
  height,
});

export const stopShrinking = (): void => clearTimeout(shrinking);

/** Hides the window after the page's closing animation, and closes it if it isn't needed again for a while. */
export function hideSoon(): void {
  const leaving = capsuleWindow();
  if (!leaving || going) return;
  going = setTimeout(() => {
    leaving.hide();
    overlayEvents.emit('placed');
    going = setTimeout(() => leaving.close(), CLOSE_MS);
  }, HIDE_MS);
}

export function keepShown(): void {
  clearTimeout(going);
  going = undefined;
}

/** Returns the part of the window that is on the display. At the top edge, the window can extend above it. */
export function visibleBounds(): Rectangle | null {
  if (!isShown() || !bounds) return null;
  const top = Math.max(bounds.y, screen.getDisplayMatching(bounds).bounds.y);
  return { ...bounds, y: top, height: bounds.y + bounds.height - top };
}

const same = (a: Rectangle, b: Rectangle): boolean =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
