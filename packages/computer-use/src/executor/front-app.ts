import { setTimeout as wait } from 'node:timers/promises';
import type { ScreenSnapshot, SnapshotWindow } from '../desktop/snapshot';
import { isSameApp, MAC_MENU_LAYER, OTHER_APP, windowsAt } from '../guards/input-guard';
import { ownPids } from '../own-pids';
import { IS_WIN } from '../platform';
import { Refusal } from '../refusal';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { numberOf, textOf } from '../values';

/** Tools that see or operate the app in front. */
const IN_FRONT = [
  'os_screenshot',
  'os_get_focused_window',
  'os_scan_elements',
  'os_mouse_click',
  'os_click',
  'os_scroll',
  'os_type',
  'os_keyboard_type',
  'os_keyboard_press',
];
/** How long the system usually takes to bring an app to the front, and at most. */
const COMES_MS = 300;
const MOST_COMES_MS = 900;
const PAUSE_MS = 50;
/** Windows on higher layers don't count: the pointer, a volume display, and on Windows all that let clicks through. */
const HIGHEST_LAYER = IS_WIN ? 0 : MAC_MENU_LAYER;

const OTHER_WINDOW = new Refusal(
  'An dieser Stelle liegt inzwischen etwas anderes als bei der Anfrage -- nicht geklickt. Erst neu hinsehen, dann wieder anfragen.',
  'Something else was at this position by then. Nothing was clicked.',
  'An dieser Stelle lag inzwischen etwas anderes. Es wurde nicht geklickt.',
);

/** Returns the screen's current state, or null if it is unreadable. */
export const look = (): Promise<ScreenSnapshot | null> => desktopTools.screenSnapshot().catch(() => null);

export const positionOf = ({ x, y }: ToolArguments): [number, number] => [
  Math.round(numberOf(x)),
  Math.round(numberOf(y)),
];

/** Returns the windows that the click may reach. This application's own move away, or the click is refused later. */
function reached({ windows }: ScreenSnapshot, args: ToolArguments): SnapshotWindow[] {
  const own = ownPids();
  return windowsAt(windows, ...positionOf(args), ({ pid, layer }) => own.has(pid) || layer > HIGHEST_LAYER);
}

/** Whether these are the same windows at the same places. They may have grown. */
const areSame = (before: SnapshotWindow[], now: SnapshotWindow[]): boolean =>
  before.length === now.length &&
  before.every(({ id, pid, layer, x, y, width, height }, at) => {
    const window = now[at]!;
    return (
      window.id === id &&
      window.pid === pid &&
      window.layer === layer &&
      window.x === x &&
      window.y === y &&
      window.width >= width &&
      window.height >= height
    );
  });

export interface Target {
  /** Returns why the action would now happen elsewhere, or null. */
  elsewhere(now: ScreenSnapshot): Refusal | null;
  /** Brings the app back to the front, and returns what is then on the screen. */
  bringBack(): Promise<ScreenSnapshot | null>;
}

/**
 * Remembers for which app, and for which windows under a click, the person is asked. After their answer, this
 * application may be in front, because they answered there, or another one in which they work.
 */
export async function rememberTarget(
  tool: string,
  args: ToolArguments,
  screen?: ScreenSnapshot,
): Promise<Target | null> {
  if (!IN_FRONT.includes(tool)) return null;
  const before = screen ?? (await look());
  // The tool brings a named app to the front by itself.
  const isNamed = (tool === 'os_click' || tool === 'os_scan_elements') && textOf(args.app) !== '';
  const front = before?.front ?? null;
  const isOwn = front !== null && ownPids().has(front.pid);
  // This application matters only for a label, which would otherwise be clicked in whatever is in front.
  const app = isOwn && (tool !== 'os_click' || isNamed) ? null : front;
  const windows = before && tool === 'os_mouse_click' ? reached(before, args) : null;

  const elsewhere = (now: ScreenSnapshot) => {
    if (app && !isNamed && !isSameApp(now.front, app)) return OTHER_APP;
    return windows && !areSame(windows, reached(now, args)) ? OTHER_WINDOW : null;
  };
  return {
    elsewhere,
    async bringBack() {
      let now = await look();
      let end = performance.now() + MOST_COMES_MS;
      if (app && now && !isSameApp(now.front, app)) {
        await desktopTools.focusWindow(app.pid).catch(() => {});
        // The app begins to come only now.
        end = performance.now() + MOST_COMES_MS;
        await wait(COMES_MS);
        now = await look();
      }
      while (now && elsewhere(now) && performance.now() < end) {
        await wait(PAUSE_MS);
        now = await look();
      }
      return now;
    },
  };
}
