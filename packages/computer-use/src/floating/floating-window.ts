import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import type { WindowKind } from '@shared/ipc/window-kinds';
import { app, type BrowserWindow, type Point, type Rectangle, screen } from 'electron';
import type { SnapshotWindow } from '../desktop/snapshot';
import { IS_MAC, IS_WIN } from '../platform';
import { surroundings } from '../setup';

const POINTER_MS = 60;
const MOST_POINTER_MS = 250;
/** A hand that throws the pointer at something, in screen points each ms. */
const FAST_HAND = 5;
const DRAG_MS = 16;
/** A page that hasn't reported by then won't. */
const READY_MS = 20_000;

/** The system has drawn the screen without them by then. */
const GONE_MS = 50;
/** A picture that takes longer may wait for the person, whom the system asks about it: they must see Stop. */
const LONGEST_PICTURE_MS = 5000;

/** Development may take pictures of what is otherwise kept out of them. */
const CAPTURABLE = !app.isPackaged && process.env.ZAVI_BOLM_OVERLAY_CAPTURABLE === '1';

interface FloatingOptions {
  kind: WindowKind;
  title: string;
  bounds: Rectangle;
  level?: 'screen-saver' | 'floating';
  /** The pointer came onto what takes clicks, or left it. */
  hovered?(over: boolean): void;
  /** Where the pointer is, told while there is something to click. */
  looked?(pointer: Point): void;
  /** By whatever cause. Whoever opens it again makes a new one. */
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
// Their pages have nothing to lose. Asked politely, one that is still loading would hold up the quitting.
app.on('before-quit', ({ defaultPrevented }) => {
  if (!defaultPrevented) for (const floating of open) floating.close();
});

const followers = new Set<(kind: WindowKind) => void>();

/** Tells whose controls have changed, moved or gone. */
export const onControls = (changed: (kind: WindowKind) => void): void => void followers.add(changed);

/** What the small windows offer to click now, but for those of one kind. */
export const controlsBeside = (kind: WindowKind): Rectangle[] =>
  [...open].flatMap((floating) => (floating.kind !== kind && floating.isShown ? floating.controls : []));

/** Whether it is one of the small windows and lets a click through at this point. */
export function isClickedThrough(window: SnapshotWindow, at: Point): boolean {
  // Two of them may fill the same display, and macOS doesn't say which of them it is.
  const same = [...open].filter((floating) => floating.isThis(window));
  return same.length > 0 && same.every((floating) => floating.letsThrough(at));
}

/** Pictures that are being taken. */
let pictures = 0;
const fade = () => {
  for (const floating of open) if (floating.isAlive) floating.window.setOpacity(pictures > 0 ? 0 : 1);
};

/** Since macOS 15 pictures show also what is protected from them: it is out of sight until this one is taken. */
export async function outOfPicture<T>(take: () => Promise<T>): Promise<T> {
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
 * it except in the areas that its owner names. The system doesn't say reliably when the pointer is over such a
 * window, so the pointer is asked for while there is something to click, and never otherwise:
 * the nearer it is, the more often.
 */
export class FloatingWindow {
  readonly window: BrowserWindow;
  #level: 'screen-saver' | 'floating';
  #areas: readonly Rectangle[] = [];
  #over = false;
  #poll: NodeJS.Timeout | undefined;
  /** Until the pointer can have come to what takes clicks. */
  #pause = POINTER_MS;
  #drag: Drag | null = null;
  #ready!: (ready: boolean) => void;
  /** False when the page closed or took too long before it could take anything. */
  readonly ready = new Promise<boolean>((settle) => {
    this.#ready = settle;
  });

  constructor(private readonly options: FloatingOptions) {
    this.#level = options.level ?? 'screen-saver';
    const window = surroundings().host.openWindow(options.kind, {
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
      // Only as a panel does it float above other apps' full screens without bringing this application forward.
      ...(IS_MAC && { type: 'panel', acceptFirstMouse: true, enableLargerThanScreen: true }),
      webPreferences: { backgroundThrottling: false },
    });
    this.window = window;
    open.add(this);
    this.#raise();
    // Without the last option macOS takes the whole application for a helper and removes it from the Dock.
    window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true });
    window.setContentProtection(!CAPTURABLE);
    if (pictures > 0) window.setOpacity(0);
    if (IS_WIN) window.setSkipTaskbar(true);
    this.#letThrough();
    // The input guard knows some of them by their title.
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

  /** The page can take messages. */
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

  /** The pointer is over what takes clicks. */
  get isPointedAt(): boolean {
    return this.#over;
  }

  /** Answers where the system really put it. */
  place(bounds: Rectangle, animate = false): Rectangle {
    this.window.setBounds(sizeFor(bounds), animate && IS_MAC);
    return this.window.getBounds();
  }

  /** Without taking the focus; on macOS showing can leave it below full-screen applications, so it is raised again. */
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

  /** In screen points. None: every click goes through. */
  takeClicksIn(areas: readonly Rectangle[]): void {
    const changed = !isDeepStrictEqual(areas, this.#areas);
    this.#areas = areas;
    if (changed) this.#tell();
    this.#look();
    this.#watch();
  }

  /**
   * Follows the pointer until `letGo`, and takes every click meanwhile. When the window hides, closes or loses its
   * page first, the drag ends too, as one that nobody released.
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

  /** Whether a window on the screen can be this one. */
  isThis(window: SnapshotWindow): boolean {
    if (!this.isShown || window.pid !== process.pid) return false;
    const own = this.window.getBounds();
    const sides = ['x', 'y', 'width', 'height'] as const;
    // Any other window of the application could be just as large, but none floats or has this title.
    return (
      sides.every((side) => Math.abs(window[side] - own[side]) <= 2) &&
      (IS_WIN ? window.title === this.options.title : window.layer > 0)
    );
  }

  /** Whether what is clicked here lies behind it. */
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
    // Without `forward`: on Windows it has every mouse movement of the computer wait for this process.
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

/** A transparent window exactly as large as its display can turn white on Windows. */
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
