import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { mainSettings } from '../settings/main-settings';
import { isMaximized, maximize, unmaximize } from './maximized';
import { authBounds, NORMAL_MINIMUM, overlaps } from './sizes';

/** Size and state to which the window returns after the sign-in, during which it is small and fixed. */
interface Compact {
  bounds: Rectangle;
  maximized: boolean;
}

const compact = new WeakMap<BrowserWindow, Compact>();

const compactAround = (bounds: Rectangle) => authBounds(bounds, screen.getDisplayMatching(bounds).workArea);

const setBounds = (window: BrowserWindow, bounds: Rectangle) =>
  window.setBounds(bounds, process.platform === 'darwin' && window.isVisible());

/** Moves the bounds onto a display if theirs was unplugged, for example while the window was hidden. */
function withinReach(bounds: Rectangle): Rectangle {
  const { workArea } = screen.getDisplayMatching(bounds);
  return overlaps(bounds, workArea) ? bounds : authBounds(bounds, workArea, bounds);
}

/** Moves a hidden window onto an existing display before it is shown. The system does that only for visible windows. */
export function bringWithinReach(window: BrowserWindow): void {
  if (window.isVisible() || isMaximized(window)) return;
  const bounds = window.getBounds();
  const reached = withinReach(bounds);
  if (reached !== bounds) window.setBounds(reached);
}

/** Returns the stored size and position of the window, without the position if its display is no longer there. */
export function storedBounds(): Partial<Rectangle> & Pick<Rectangle, 'width' | 'height'> {
  const { x, y, width, height } = mainSettings.get('bolmBounds');
  if (x === undefined || y === undefined) return { width, height };
  const bounds = { x, y, width, height };
  return overlaps(bounds, screen.getDisplayMatching(bounds).workArea) ? bounds : { width, height };
}

/** Returns the small size for a window that opens signed out, so that it doesn't first open large. */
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
  // Not the current bounds, because leaving full screen takes a moment on macOS, and until then they are the display's.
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

/** Reverts every change of the small sign-in size, even one by the page. */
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

/** Stores the size of the window, but neither the small sign-in size nor the bounds of a maximised window. */
export function storeWindowSize(window: BrowserWindow): void {
  const before = compact.get(window);
  const maximized = before ? before.maximized : isMaximized(window);
  try {
    mainSettings.set('bolmMaximized', maximized);
    if (before) mainSettings.set('bolmBounds', before.bounds);
    // Not the current bounds, because those of a minimised or full-screen window must not be restored.
    else if (!maximized) mainSettings.set('bolmBounds', window.getNormalBounds());
  } catch (error) {
    console.warn('[Bolm] The window size could not be stored.', error);
  }
}
