import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { mainSettings } from '../settings/main-settings';
import { isMaximized, maximize, unmaximize } from './maximized';
import { authBounds, NORMAL_MINIMUM, overlaps } from './sizes';

/** While the person signs in, the window is small and fixed; this is what it returns to afterwards. */
interface Compact {
  bounds: Rectangle;
  maximized: boolean;
}

const compact = new WeakMap<BrowserWindow, Compact>();

const compactAround = (bounds: Rectangle) => authBounds(bounds, screen.getDisplayMatching(bounds).workArea);

const setBounds = (window: BrowserWindow, bounds: Rectangle) =>
  window.setBounds(bounds, process.platform === 'darwin' && window.isVisible());

/** A display can be unplugged while the window is hidden or small: nobody would find it there. */
function withinReach(bounds: Rectangle): Rectangle {
  const { workArea } = screen.getDisplayMatching(bounds);
  return overlaps(bounds, workArea) ? bounds : authBounds(bounds, workArea, bounds);
}

/** Of a window that is about to be shown. The system moves only those that it shows. */
export function bringWithinReach(window: BrowserWindow): void {
  if (window.isVisible() || isMaximized(window)) return;
  const bounds = window.getBounds();
  const reached = withinReach(bounds);
  if (reached !== bounds) window.setBounds(reached);
}

/** Without a position when that lies on a display that is gone, where nobody would find the window. */
export function storedBounds(): Partial<Rectangle> & Pick<Rectangle, 'width' | 'height'> {
  const { x, y, width, height } = mainSettings.get('bolmBounds');
  if (x === undefined || y === undefined) return { width, height };
  const bounds = { x, y, width, height };
  return overlaps(bounds, screen.getDisplayMatching(bounds).workArea) ? bounds : { width, height };
}

/** For a window that opens signed out: it starts small instead of opening large and jumping. */
export function startCompact(): { bounds: Rectangle; hold: (window: BrowserWindow) => void } {
  const { x, y, width, height } = storedBounds();
  const bounds =
    x === undefined || y === undefined ? screen.getPrimaryDisplay().workArea : { x, y, width, height };
  const state = { bounds, maximized: mainSettings.get('bolmMaximized') };
  return {
    bounds: compactAround(bounds),
    hold: (window) => {
      compact.set(window, state);
      window.setMinimumSize(1, 1);
    },
  };
}

export function setAuthWindow(window: BrowserWindow, on: boolean): void {
  if (window.isDestroyed() || on === compact.has(window)) return;
  if (on) enter(window);
  else leave(window);
}

function enter(window: BrowserWindow): void {
  // macOS takes its time to leave full screen; until then the current bounds are the display's.
  const bounds = window.getNormalBounds();
  if (window.isFullScreen()) window.setFullScreen(false);
  compact.set(window, { bounds, maximized: isMaximized(window) });
  unmaximize(window);
  setFixed(window, true);
  setBounds(window, compactAround(bounds));
}

function leave(window: BrowserWindow): void {
  const before = compact.get(window);
  compact.delete(window);
  setFixed(window, false);
  if (!before) return;
  setBounds(window, withinReach(before.bounds));
  if (before.maximized) maximize(window);
}

function setFixed(window: BrowserWindow, fixed: boolean): void {
  window.setResizable(!fixed);
  window.setMaximizable(!fixed);
  window.setFullScreenable(!fixed);
  window.setMinimumSize(fixed ? 1 : NORMAL_MINIMUM.width, fixed ? 1 : NORMAL_MINIMUM.height);
}

/** Undoes every change of the compact size, those that the page makes included. */
export function holdCompactSize(window: BrowserWindow): void {
  window.on('will-resize', (event) => {
    if (compact.has(window)) event.preventDefault();
  });
  const hold = () => {
    if (!compact.has(window) || window.isFullScreen()) return;
    const now = window.getBounds();
    const { width, height } = compactAround(now);
    if (now.width !== width || now.height !== height) window.setBounds({ ...now, width, height });
  };
  window.on('resize', hold);
  window.on('leave-full-screen', hold);
}

/** The compact size is never stored, nor are the bounds of a maximised window. */
export function storeWindowSize(window: BrowserWindow): void {
  const before = compact.get(window);
  const maximized = before ? before.maximized : isMaximized(window);
  try {
    mainSettings.set('bolmMaximized', maximized);
    if (before) mainSettings.set('bolmBounds', before.bounds);
    // Minimised or in full screen, the current bounds are not the ones to return to.
    else if (!maximized) mainSettings.set('bolmBounds', window.getNormalBounds());
  } catch (error) {
    console.warn('[Bolm] The window size could not be stored.', error);
  }
}
