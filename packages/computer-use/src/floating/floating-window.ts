import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { WindowKind } from '@shared/ipc/window-kinds';
import { app, type BrowserWindow, type Point, type Rectangle, screen } from 'electron';
import type { SnapshotWindow } from '../desktop/snapshot';
import { IS_MAC, IS_WIN } from '../platform';
import { dependencies } from '../setup';

const POINTER_MS = 60;
const MOST_POINTER_MS = 250;
/** The speed of a pointer that is moved very fast, in screen points per millisecond. */
const FAST_HAND = 5;
const DRAG_MS = 16;
/** How long a page may take to report that it is ready. */
const READY_MS = 20_000;

/** How long the system takes to draw the screen without the floating windows. */
const GONE_MS = 50;
/** After this time, the floating windows return: a system prompt may delay the screenshot, and Stop must be visible. */
const LONGEST_PICTURE_MS = 5000;

/** In development, screenshots can include the floating windows, which are otherwise kept out of them. */
const CAPTURABLE = !app.isPackaged && process.env.ZAVI_BOLM_OVERLAY_CAPTURABLE === '1';

interface FloatingOptions {
  kind: WindowKind;
  title: string;
  bounds: Rectangle;
  level?: 'screen-saver' | 'floating';
  /** Called when the pointer enters or leaves the areas that take clicks. */
  hovered?(over: boolean): void;
  /** Called again and again with the pointer's position while there is something to click. */
  looked?(pointer: Point): void;
  /** Called when the window has closed, for whatever reason. It can't be reopened, only replaced. */
  closed?(): void;
}

interface Drag {
  timer: NodeJS.Timeout;
  ended(released: boolean): void;
}

export const contains = (area: Rectangle, { x, y }: Point): boolean =>
  x >= area.x && y >= area.y && x < area.x + area.width && y < area.y + area.height;

const distance = (area: Rectangle, { x, y }: Point): number =>
  Math.hypot(
    Math.max(area.x - x, 0, x - area.x - area.width),
    Math.max(area.y - y, 0, y - area.y - area.height),
  );

const open = new Set<FloatingWindow>();
// Close all floating windows at quit: their pages have nothing to save, and one that is loading would delay the quit.
app.on('before-quit', ({ defaultPrevented }) => {
  if (!defaultPrevented) for (const floating of open) floating.close();
});

const followers = new Set<(kind: WindowKind) => void>();

/** Calls the listener with the kind of a floating window whose clickable areas may have changed. */
export const onControlsChange = (changed: (kind: WindowKind) => void): void => void followers.add(changed);

/** Returns the clickable areas of all visible floating windows, except those of this kind. */
export const controlsOfOtherWindows = (kind: WindowKind): Rectangle[] =>
  [...open].flatMap((floating) => (floating.kind !== kind && floating.isShown ? floating.controls : []));

/** Whether this is one of the floating windows and lets clicks through at this point. */
export function isClickedThrough(window: SnapshotWindow, at: Point): boolean {
  // Two floating windows may fill the same display, and macOS doesn't say which of them this is.
  const same = [...open].filter((floating) => floating.isThis(window));
  return same.length > 0 && same.every((floating) => floating.letsThrough(at));
}

/** The number of screenshots that are being taken. */
let pictures = 0;
const fade = () => {
  for (const floating of open) if (floating.isAlive) floating.window.setOpacity(pictures > 0 ? 0 : 1);
};

/**
 * Takes a screenshot without the floating windows. Since macOS 15, screenshots include even protected windows, so they
 * are made transparent until it has been taken.
 */
export async function withoutFloatingWindows<T>(take: () => Promise<T>): Promise<T> {
  if (!IS_MAC || CAPTURABLE || Number.parseInt(process.getSystemVersion(), 10) < 15) return take();
  pictures += 1;
  fade();
  try {
    await wait(GONE_MS);
    return await new Promise<T>((taken, fail) => {
      const late = setTimeout(() => fail(new Error('timed out')), LONGEST_PICTURE_MS);
      take()
        .then(taken, fail)
        .finally(() => clearTimeout(late));
    });
  } finally {
    pictures -= 1;
    fade();
  }
}

/**
 * A transparent window above everything else, full screens included. It never takes the focus, and clicks go through
 * it except in the areas that its owner sets. The system doesn't report reliably when the pointer is over such a
 * window, so the pointer's position is polled while there is something to click: the nearer it is, the more often.
 */
export class FloatingWindow {
  readonly window: BrowserWindow;
  #level: 'screen-saver' | 'floating';
  #areas: readonly Rectangle[] = [];
  #over = false;
  #poll: NodeJS.Timeout | undefined;
  /** Milliseconds until the next poll. The pointer can't reach an area that takes clicks much sooner. */
  #pause = POINTER_MS;
  #drag: Drag | null = null;
  #ready!: (ready: boolean) => void;
  /** Resolves to true once the page can take messages, or to false if it closed or took too long. */
  readonly ready = new Promise<boolean>((settle) => {
    this.#ready = settle;
  });

  constructor(private readonly options: FloatingOptions) {
    this.#level = options.level ?? 'screen-saver';
    const window = dependencies().host.openWindow(options.kind, {
      ...sizeFor(options.bounds),
      title: options.title,
      show: false,
      frame: false,
      transparent: true,
      backgroundColor: '#00000000',
      hasShadow: false,
      resizable: false,
      movable: false,
      minimizable: false,
      maximizable: false,
      fullscreenable: false,
      focusable: false,
      skipTaskbar: true,
      alwaysOnTop: true,
      // Only a panel floats above other apps in full screen without bringing this application to the front.
      ...(IS_MAC && { type: 'panel', acceptFirstMouse: true, enableLargerThanScreen: true }),
      webPreferences: { backgroundThrottling: false },
    });
    this.window = window;
    open.add(this);
    this.#raise();
    // Without `skipTransformProcessType`, macOS treats the application as a helper and removes it from the Dock.
    window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true });
    window.setContentProtection(!CAPTURABLE);
    if (pictures > 0) window.setOpacity(0);
    if (IS_WIN) window.setSkipTaskbar(true);
    this.#letThrough();
    // Keep the title, because `isThis` recognises the window by it on Windows.
    window.on('page-title-updated', (event) => event.preventDefault());
    window.on('hide', () => this.#rest());
    window.webContents.on('render-process-gone', () => window.destroy());
    window.once('closed', () => {
      open.delete(this);
      this.#rest();
      this.#ready(false);
      options.closed?.();
    });
    setTimeout(() => this.#ready(false), READY_MS).unref();
  }

  /** To be called when the page can take messages. */
  reportReady(): void {
    this.#ready(true);
  }

  get kind(): WindowKind {
    return this.options.kind;
  }

  get controls(): readonly Rectangle[] {
    return this.#areas;
  }

  get isAlive(): boolean {
    return !this.window.isDestroyed();
  }

  get isShown(): boolean {
    return this.isAlive && this.window.isVisible();
  }

  /** Whether the pointer is over an area that takes clicks. */
  get isPointedAt(): boolean {
    return this.#over;
  }

  /** Moves and resizes the window. Returns the bounds that the system really gave it. */
  place(bounds: Rectangle, animate = false): Rectangle {
    this.window.setBounds(sizeFor(bounds), animate && IS_MAC);
    return this.window.getBounds();
  }

  /** Shows the window without focusing it. On macOS it can end up below a full-screen app, so it is raised again. */
  show(): void {
    if (!this.isAlive) return;
    if (!this.window.isVisible()) this.window.showInactive();
    this.#raise();
    this.#watch();
  }

  hide(): void {
    if (this.isAlive) this.window.hide();
  }

  close(): void {
    if (this.isAlive) this.window.destroy();
  }

  /** Sets the areas that take clicks, in screen points. Everywhere else, clicks go through the window. */
  takeClicksIn(areas: readonly Rectangle[]): void {
    const changed = !isDeepStrictEqual(areas, this.#areas);
    this.#areas = areas;
    if (changed) this.#tell();
    this.#look();
    this.#watch();
  }

  /**
   * Follows the pointer until `letGo`, and takes all clicks during that time. If the window hides, closes or loses its
   * page first, the drag ends with `released` set to false.
   */
  follow(moved: (pointer: Point) => void, ended: (released: boolean) => void): void {
    if (this.#drag || !this.isShown) return;
    this.#take();
    this.#drag = { timer: setInterval(() => moved(screen.getCursorScreenPoint()), DRAG_MS), ended };
  }

  letGo(): void {
    this.#endDrag(true);
  }

  get isDragged(): boolean {
    return this.#drag !== null;
  }

  /** Whether a window of a snapshot can be this one. */
  isThis(window: SnapshotWindow): boolean {
    if (!this.isShown || window.pid !== process.pid) return false;
    const own = this.window.getBounds();
    const sides = ['x', 'y', 'width', 'height'] as const;
    // Another window of the application could be just as large, but it wouldn't float or have this title.
    return (
      sides.every((side) => Math.abs(window[side] - own[side]) <= 2) &&
      (IS_WIN ? window.title === this.options.title : window.layer > 0)
    );
  }

  /** Whether a click at this point goes through the window. */
  letsThrough(at: Point): boolean {
    this.#look();
    return !this.#over && !this.#drag && !this.#areas.some((area) => contains(area, at));
  }

  #endDrag(released: boolean): void {
    const drag = this.#drag;
    if (!drag) return;
    this.#drag = null;
    clearInterval(drag.timer);
    this.#look();
    drag.ended(released);
  }

  #raise(): void {
    this.window.setAlwaysOnTop(true, this.#level);
  }

  #watch(): void {
    clearTimeout(this.#poll);
    if (!this.isShown || this.#areas.length === 0) return;
    this.#poll = setTimeout(() => {
      this.#look();
      this.#watch();
    }, this.#pause);
  }

  #look(): void {
    if (!this.isAlive || this.#drag) return;
    const pointer = this.#areas.length > 0 && this.isShown ? screen.getCursorScreenPoint() : null;
    const over = pointer !== null && this.#areas.some((area) => contains(area, pointer));
    if (over !== this.#over) {
      if (over) this.#take();
      else this.#letThrough();
      this.options.hovered?.(over);
    }
    if (!pointer) return;
    const away = Math.min(...this.#areas.map((area) => distance(area, pointer)));
    this.#pause = Math.min(Math.max(away / FAST_HAND, POINTER_MS), MOST_POINTER_MS);
    this.options.looked?.(pointer);
  }

  #take(): void {
    this.#over = true;
    this.window.setIgnoreMouseEvents(false);
  }

  #letThrough(): void {
    this.#over = false;
    // Don't set `forward`: on Windows, every mouse movement on the computer would then wait for this process.
    this.window.setIgnoreMouseEvents(true);
  }

  #tell(): void {
    for (const follow of followers) follow(this.kind);
  }

  #rest(): void {
    this.#tell();
    this.#endDrag(false);
    this.#watch();
    this.#look();
  }
}

/** Rounds the bounds. On Windows, a transparent window as large as its display can turn white, so it gets smaller. */
function sizeFor(bounds: Rectangle): Rectangle {
  const whole = {
    x: Math.round(bounds.x),
    y: Math.round(bounds.y),
    width: Math.round(bounds.width),
    height: Math.round(bounds.height),
  };
  const display = screen.getDisplayMatching(whole).bounds;
  const fills = whole.width === display.width && whole.height === display.height;
  return IS_WIN && fills ? { ...whole, height: whole.height - 1 } : whole;
}
