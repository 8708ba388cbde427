import type { NotchArea } from '@shared/capsule/shape';
import { type Display, screen } from 'electron';
import { runProgram } from '../desktop/programs';
import { IS_MAC } from '../platform';

const LIMITS = { timeoutMs: 3000, maxBytes: 10_000 };

const SCRIPT = `
ObjC.import('AppKit');
function run() {
  const screen = $.NSScreen.screens.objectAtIndex(0);
  const frame = screen.frame;
  let height = 0;
  try { height = screen.safeAreaInsets.top; } catch (error) {}
  const notch = height
    ? { left: screen.auxiliaryTopLeftArea.size.width, right: screen.auxiliaryTopRightArea.origin.x - frame.origin.x, height }
    : null;
  return JSON.stringify({ w: frame.size.width, h: frame.size.height, notch });
}`;

/** Notches by display and size; null if the display has none. */
const known = new Map<string, NotchArea | null>();
let asking: Promise<void> | null = null;
let forgetting = false;

const keyOf = ({ id, size }: Display): string => `${id}:${size.width}x${size.height}`;

/** Returns the display's notch. Null if it has none, or if `ensureNotch` hasn't looked it up yet. */
export const knownNotch = (display: Display): NotchArea | null => known.get(keyOf(display)) ?? null;

/** Looks up a display's notch for `knownNotch`. If another look-up is running, only waits for that: call it again. */
export async function ensureNotch(display: Display): Promise<void> {
  if (known.has(keyOf(display))) return;
  followDisplays();
  asking ??= queryNotch(display)
    .then((notch) => void known.set(keyOf(display), notch))
    .finally(() => {
      asking = null;
    });
  await asking;
}

function followDisplays(): void {
  if (forgetting) return;
  forgetting = true;
  const forget = () => known.clear();
  screen.on('display-added', forget);
  screen.on('display-removed', forget);
  screen.on('display-metrics-changed', forget);
}

async function queryNotch({ size }: Display): Promise<NotchArea | null> {
  if (!IS_MAC) return null;
  try {
    const { stdout } = await runProgram('osascript', ['-l', 'JavaScript', '-e', SCRIPT], LIMITS);
    const answer = JSON.parse(stdout);
    // The script reads the first screen, which may not be this display.
    if (Math.round(answer.w) !== size.width || Math.round(answer.h) !== size.height) return null;
    const notch = {
      left: Math.round(answer.notch.left),
      right: Math.round(answer.notch.right),
      height: Math.round(answer.notch.height),
    };
    return notch.right > notch.left && notch.height > 0 ? notch : null;
  } catch {
    return null;
  }
}
