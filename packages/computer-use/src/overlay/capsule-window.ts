import { type Rectangle, screen, systemPreferences } from 'electron';
import { FloatingWindow } from '../floating/floating-window';
import { surroundings } from '../setup';
import { isEmpty, overlayEvents, redraw } from './capsule';

/** By then the page has drawn the capsule smaller. */
const SHRINK_MS = 260;
const HIDE_MS = 320;
const CLOSE_MS = 60_000;
const REOPEN_MS = 5000;

let floating: FloatingWindow | null = null;
let ready = false;
let bounds: Rectangle | null = null;
/** What was asked for last; the system may have put it elsewhere. */
let asked: Rectangle | null = null;
let shrinking: NodeJS.Timeout | undefined;
/** It is about to hide, or hidden and about to close. */
let going: NodeJS.Timeout | undefined;

/** The one window of the capsule; null when there is none. */
export const capsuleWindow = (): FloatingWindow | null => (floating?.isAlive ? floating : null);
export const isShown = (): boolean => floating?.isShown === true;
export const isReady = (): boolean => ready;
export const isDragged = (): boolean => floating?.isDragged === true;

/** Where the window really is; null when there is none. */
export const windowBounds = (): Rectangle | null => bounds;

export const reducedMotion = (): boolean => {
  try {
    return systemPreferences.getAnimationSettings().prefersReducedMotion;
  } catch {
    return false;
  }
};

/** Hidden until it is shown; `closed` hears of its end by whatever cause. */
export function openCapsuleWindow(first: Rectangle, closed: () => void): FloatingWindow {
  const opened = new FloatingWindow({
    kind: 'capsule',
    title: 'Zavi Bolm',
    bounds: first,
    // Its page may not hear that the pointer has left.
    hovered: (over) => over || surroundings().host.sendTo('capsule', 'overlay:hover-reset'),
    closed() {
      if (floating !== opened) return;
      floating = null;
      ready = false;
      bounds = null;
      asked = null;
      clearTimeout(shrinking);
      keepShown();
      closed();
      // Stop belongs there. A page that can't live must not keep the computer busy.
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
  if (!placed || (asked && bounds && same(asked, next) && same(bounds, placed.window.getBounds()))) return;
  asked = next;
  bounds = placed.place(next, animate && !reducedMotion());
  if (bounds.x !== next.x || bounds.y !== next.y)
    console.warn('[Overlay] Lage vom System geändert', next, bounds);
  overlayEvents.emit('placed');
}

/** Grows at once; shrinks when the page has drawn the capsule smaller within it. */
export function resizeWindow(next: Rectangle): void {
  clearTimeout(shrinking);
  const { width = 0, height = 0 } = bounds ?? {};
  const shrinks = next.width < width || next.height < height;
  placeWindow(shrinks ? widened(next, Math.max(next.width, width), Math.max(next.height, height)) : next);
  if (shrinks) shrinking = setTimeout(() => placeWindow(next), SHRINK_MS);
}

/** Around the same middle of the top edge, where the page draws the capsule. */
const widened = ({ x, y, width: own }: Rectangle, width: number, height: number): Rectangle => ({
  x: Math.round(x + own / 2 - width / 2),
  y,
  width,
  height,
});

export const stopShrinking = (): void => clearTimeout(shrinking);

/** Lets the page take its leave, hides the window, and closes it when nobody comes for a while. */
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

/** What people see of it: docked, the window reaches above the display. */
export function visibleBounds(): Rectangle | null {
  if (!isShown() || !bounds) return null;
  const top = Math.max(bounds.y, screen.getDisplayMatching(bounds).bounds.y);
  return { ...bounds, y: top, height: bounds.y + bounds.height - top };
}

const same = (a: Rectangle, b: Rectangle): boolean =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
