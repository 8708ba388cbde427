/*
 * Draws the agents' pointers in one floating window per display. `drawPointers` keeps the latest
 * list in `current`, gives each pointer to its nearest display and opens a window there if needed.
 * A window gets its state only once its page has loaded. Until then nothing is sent, and `open`
 * draws `current` again when the page is ready.
 */
import { type Display, screen } from 'electron';
import { FloatingWindow } from '../floating/floating-window';
import { overlayLook } from '../overlay';
import { dependencies } from '../setup';
import { lang } from '../texts';
import type { Pointer } from './pointers';

const CLOSE_MS = 60_000;

interface DisplayWindow {
  floating: FloatingWindow;
  ready: boolean;
  closing?: NodeJS.Timeout;
}

/** By display id. A display gets its window when an agent first points there. */
const windows = new Map<number, DisplayWindow>();
let current: readonly Pointer[] = [];

export function drawPointers(pointers: readonly Pointer[]): void {
  current = pointers;
  for (const display of screen.getAllDisplays()) {
    const here = pointers.filter(({ at }) => screen.getDisplayNearestPoint(at).id === display.id);
    const shown = windows.get(display.id) ?? (here.length > 0 ? open(display) : undefined);
    if (!shown) continue;
    // Every draw stops the old timer, so a returning pointer keeps the window. While a display
    // stays empty, each draw starts the minute anew.
    clearTimeout(shown.closing);
    if (here.length === 0) shown.closing = setTimeout(() => shown.floating.close(), CLOSE_MS);
    // An empty list is sent too, or the last pointers would stay visible until the window closes.
    if (shown.ready) send(shown.floating, here);
  }
}

/** Closes all pointer windows after a change of displays, as they may no longer fit. The next step opens new ones. */
export function closePointerWindows(): void {
  // `closed` deletes from the map, so the loop runs over a copy.
  for (const { floating } of [...windows.values()]) floating.close();
}

export function pointerPageReady(page: Electron.WebContents): void {
  for (const { floating } of windows.values())
    if (floating.isAlive && floating.window.webContents === page) floating.reportReady();
}

function open(display: Display): DisplayWindow {
  const floating = new FloatingWindow({
    kind: 'cursors',
    title: 'Zavi Bolm Cursors',
    bounds: display.bounds,
    closed() {
      clearTimeout(opened.closing);
      windows.delete(display.id);
    },
  });
  const opened: DisplayWindow = { floating, ready: false };
  windows.set(display.id, opened);
  void floating.ready.then((loaded) => {
    if (!loaded) return floating.close();
    opened.ready = true;
    floating.show();
    // The pointers may have moved while the page was loading, so this takes the latest list.
    drawPointers(current);
  });
  return opened;
}

function send({ window }: FloatingWindow, pointers: readonly Pointer[]): void {
  const { host } = dependencies();
  // Pointers come in screen coordinates, but the page draws from its window's corner: with the
  // window at x 1920, a pointer at 2000 is sent as 80.
  const { x, y, width, height } = window.getBounds();
  host.sendToWindow('cursors', window, 'cursors:state', {
    cursors: pointers.map(({ agentId, name, at, action, seq }) => {
      const look = overlayLook(agentId);
      return {
        id: agentId,
        seq,
        name: look?.name || name,
        x: at.x - x,
        y: at.y - y,
        action,
        guide: look?.guide ?? false,
        icon: look?.icon ?? null,
        avatarColor: look?.avatar_color ?? null,
      };
    }),
    size: { width, height },
    lang: lang(),
  });
}
