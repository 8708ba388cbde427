/** Decides whether a mascot moves fully, lightly or not at all. */

const MOTION_MODES = ['lively', 'performance'] as const;
export type MotionMode = (typeof MOTION_MODES)[number];
type Motion = 'full' | 'lite' | 'reduce';

export const SMALL_CRITTER_PX = 36;
export const FRESH_MS = 8000;

const ACTIVE = ['working', 'thinking', 'talking', 'listening'];
const EVENTS = ['success', 'wake', 'mention'];
const LIGHT = ['working', 'thinking'];

export interface MotionInputs {
  mode: MotionMode;
  size: number;
  state: string;
  still: boolean;
  hovered: boolean;
  windowVisible: boolean;
  windowFocused: boolean;
  covered: boolean;
  /** The mascot appeared or changed its state in the last `FRESH_MS`. */
  fresh: boolean;
  systemReduced: boolean;
}

function mayMove(of: MotionInputs): boolean {
  if (of.systemReduced || !of.windowVisible) return false;
  if (of.mode === 'lively') return !of.still;
  if (of.covered || !of.windowFocused) return false;
  const small = of.size <= SMALL_CRITTER_PX;
  if (of.still) return small && of.hovered;
  if (of.hovered || ACTIVE.includes(of.state)) return true;
  return of.fresh && (!small || EVENTS.includes(of.state));
}

export function critterMotionFor(of: MotionInputs): Motion {
  if (!mayMove(of)) return 'reduce';
  const light =
    of.mode === 'performance' && of.size <= SMALL_CRITTER_PX && !of.hovered && LIGHT.includes(of.state);
  return light ? 'lite' : 'full';
}

const STORAGE_KEY = 'bolm.motion';
const MODE_EVENT = 'bolm-motion-mode';

export function readMotionMode(): MotionMode {
  try {
    return localStorage.getItem(STORAGE_KEY) === 'performance' ? 'performance' : 'lively';
  } catch {
    return 'lively';
  }
}

export function setMotionMode(mode: MotionMode): void {
  try {
    localStorage.setItem(STORAGE_KEY, mode);
  } catch {
    // Page storage is unavailable or full, so the old mode stays.
  }
  window.dispatchEvent(new Event(MODE_EVENT));
}

export function onMotionMode(changed: () => void): () => void {
  // The `storage` event reports changes made in other windows.
  window.addEventListener(MODE_EVENT, changed);
  window.addEventListener('storage', changed);
  return () => {
    window.removeEventListener(MODE_EVENT, changed);
    window.removeEventListener('storage', changed);
  };
}
