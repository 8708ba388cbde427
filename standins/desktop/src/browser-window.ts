/*
 * Imitates Electron's BrowserWindow on top of a browser page. Bounds, visibility and focus are
 * kept in the object and passed on to a `WebContents`, whose events in turn drive the title, the
 * placement and the closing. Settings without a visible effect are only recorded in `asked`. The
 * windows share a set of open windows, a single focus holder and a set of closings still in
 * progress. Whichever way a window closes, it leaves the open set through `#end`.
 */
import { EventEmitter } from 'node:events';
import type { Page } from 'playwright-core';
import { type Electron, hostEvent } from './face';
import { machine } from './settings';
import { WebContents } from './web-contents';
import { frameOf } from './window-frame';

type Options = Electron.BrowserWindowConstructorOptions;
type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

/** In a window's options, a maximum size of 0 means "no limit". `setMaximumSize` takes a 0 literally. */
const UNLIMITED = Number.POSITIVE_INFINITY;

const open = new Set<BrowserWindow>();
/**
 * A promise stays here only until it settles, so `pagesEnded` waits for the closings in progress
 * when it is called, not for later ones.
 */
const closing = new Set<Promise<unknown>>();
let nextId = 1;
/**
 * At most one window has the focus: `focus()` blurs the previous holder before it takes over.
 * `#end` clears this without a `blur` event.
 */
let focused: BrowserWindow | null = null;

/** Emits `created`, `closed`, `close-refused`, `focus` and `blur` with the window. */
export const windowEvents = new EventEmitter();
/**
 * Returns a copy in order of creation, so a caller can close windows while looping over the
 * result.
 */
export const openWindows = () => [...open];
/** Resolves when the pages of closed windows have ended. The application waits for this before it exits. */
export const pagesEnded = () => Promise.allSettled(closing);

export class BrowserWindow extends EventEmitter {
  readonly id = nextId++;
  readonly webContents: Electron.WebContents;
  /** Window settings of the application that no page can show, such as level, opacity and progress. Tests read them. */
  readonly asked: Record<string, unknown>;

  /**
   * The same object as `webContents`, but with its own type, which gives access to methods such as
   * `closePage` and `markDestroyed`.
   */
  #contents: WebContents;
  #options: Options;
  #bounds: Electron.Rectangle;
  /**
   * The bounds to which `restore`, `unmaximize` and leaving full screen return. They change only
   * while the state is 'normal'.
   */
  #normal: Electron.Rectangle;
  #minimum: [number, number];
  #maximum: [number, number];
  /**
   * What `show` and `hide` last asked for. Minimizing leaves it alone, so `restore` can tell
   * whether the page should be visible again.
   */
  #visible = false;
  #destroyed = false;
  /**
   * True while `close()` waits for the page. Meanwhile a second `close()` or a 'page-closed' event
   * doesn't emit `close` again.
   */
  #closing = false;
  #state: WindowState = 'normal';
  #title: string;
  #parent: Electron.BrowserWindow | null;

  static getAllWindows = () => openWindows();
  static getFocusedWindow = () => focused;
  static fromId = (id: number) => openWindows().find((window) => window.id === id) ?? null;
  static fromWebContents = (contents: Electron.WebContents) =>
    openWindows().find((window) => window.webContents === contents) ?? null;

  constructor(options: Options = {}, page?: Page) {
    super();
    this.#options = options;
    const { width = 800, height = 600 } = options;
    // Centres the window on a screen of 1920 × 1080: the default 800 × 600 gives x = 560 and y =
    // 240. A window larger than the screen starts at 0 instead of a negative position.
    const x = options.x ?? Math.max(0, Math.round((1920 - width) / 2));
    const y = options.y ?? Math.max(0, Math.round((1080 - height) / 2));
    this.#bounds = { x, y, width, height };
    this.#normal = { ...this.#bounds };
    this.#minimum = [options.minWidth ?? 0, options.minHeight ?? 0];
    // `||` instead of `??`, so that 0 becomes unlimited just like a missing value.
    this.#maximum = [options.maxWidth || UNLIMITED, options.maxHeight || UNLIMITED];
    this.#title = options.title ?? '';
    this.#parent = (options.parent ?? null) as Electron.BrowserWindow | null;
    // Has to be filled before the first `show()`, because `focus()` reads `focusable` from here.
    this.asked = {
      alwaysOnTop: options.alwaysOnTop ?? false,
      backgroundColor: options.backgroundColor ?? '#FFF',
      resizable: options.resizable ?? true,
      movable: options.movable ?? true,
      focusable: options.focusable ?? true,
      skipTaskbar: options.skipTaskbar ?? false,
      opacity: options.opacity ?? 1,
      titleBarOverlay: options.titleBarOverlay,
      titleBarStyle: options.titleBarStyle,
      frame: options.frame ?? true,
      transparent: options.transparent ?? false,
    };
    this.#contents = new WebContents(
      {
        window: this as unknown as Electron.BrowserWindow,
        preferences: options.webPreferences ?? {},
        frame: frameOf(options),
        page,
      },
      (child, childOptions) => new BrowserWindow(childOptions, child) as unknown as Electron.BrowserWindow,
    );
    this.webContents = this.#contents as unknown as Electron.WebContents;
    // `#place` reports only changes, so the initial size has to be passed on here.
    this.#contents.setPageSize(this.#bounds);
    open.add(this);
    this.#followPage();
    // The window is already in the open set, but not yet shown. Listeners therefore hear `created`
    // before this window's `focus`.
    windowEvents.emit('created', this);
    // Only an explicit `false` keeps the window hidden. A missing option shows it.
    if (options.show !== false) this.show();
    if (options.fullscreen) this.setFullScreen(true);
  }

  #followPage(): void {
    let ready = false;
    this.#contents.on('dom-ready', async () => {
      // `ready-to-show` is emitted at most once. The flag is set before the first `await`, so
      // another 'dom-ready' during the wait stops here.
      if (ready || this.#destroyed) return;
      ready = true;
      const page = await this.#contents.page;
      // After two frames, the page has been painted.
      await page
        .evaluate('new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))')
        .catch(() => {});
      // The window may have been destroyed during the wait, so this has to be checked again.
      if (!this.#destroyed) this.emit('ready-to-show');
    });
    this.#contents.on('page-title-updated', (event, title, explicit) => {
      // Listeners get the original event object, so `preventDefault()` on it keeps the old title.
      this.emit('page-title-updated', event, title, explicit);
      if (!event.defaultPrevented) this.#title = title;
    });
    this.#contents.on('placed', (bounds: Electron.Rectangle) => {
      if (this.#state === 'normal') this.#normal = bounds;
      // The real window already has these bounds, so they are not sent back to it. Only the events
      // follow.
      this.#place(bounds, true);
    });
    // The page called `window.close()`, or the person closed the real window.
    this.#contents.on('page-closed', () => {
      if (this.#destroyed || this.#closing) return;
      const event = hostEvent({});
      this.emit('close', event);
      // A prevented close leaves the window in the open set, marked as hidden without a `hide`
      // event.
      if (event.defaultPrevented) this.#visible = false;
      else this.#end();
    });
  }

  /**
   * The check makes this run once per window. If `destroy()` is called while `close()` still
   * waits, the window ends immediately, and the later result of `closePage` changes nothing. All
   * state is updated before `closed` is emitted, so listeners no longer find the window in
   * `getAllWindows()`.
   */
  #end(): void {
    if (this.#destroyed) return;
    this.#destroyed = true;
    open.delete(this);
    if (focused === this) focused = null;
    this.#contents.markDestroyed();
    this.emit('closed');
    windowEvents.emit('closed', this);
  }

  /**
   * Closing can be refused twice: first by a `close` listener of the application, then by a
   * `closePage` result other than 'closed'. Until that result arrives, the window still counts as
   * open.
   */
  close(): void {
    if (this.#destroyed || this.#closing) return;
    const event = hostEvent({});
    this.emit('close', event);
    if (event.defaultPrevented) {
      windowEvents.emit('close-refused', this);
      return;
    }
    this.#closing = true;
    const ended = this.#contents.closePage(true).then((result) => {
      // Reset in either case, so that a window whose page refused can be closed again later.
      this.#closing = false;
      if (result === 'closed') this.#end();
      else windowEvents.emit('close-refused', this);
    });
    closing.add(ended);
    void ended.finally(() => closing.delete(ended));
  }

  /**
   * Asks nobody: there is no `close` event, and the window ends without waiting for its page. The
   * page's ending is still tracked for `pagesEnded`.
   */
  destroy(): void {
    if (this.#destroyed) return;
    const ended = this.#contents.closePage(false);
    closing.add(ended);
    void ended.finally(() => closing.delete(ended));
    this.#end();
  }

  /**
   * Emits only on a change, so calling `show()` twice gives one `show` event.
   */
  #setVisible(visible: boolean): void {
    if (this.#visible === visible) return;
    this.#visible = visible;
    this.#contents.setPageState({ visible });
    this.emit(visible ? 'show' : 'hide');
  }

  show(): void {
    this.showInactive();
    this.focus();
  }
  showInactive(): void {
    // `show()` calls this method first, so it throws for a destroyed window too.
    if (this.#destroyed) throw new Error('Object has been destroyed');
    if (this.#state === 'minimized') this.restore();
    this.#setVisible(true);
  }
  hide(): void {
    // Comes first so that a hidden window never keeps the focus. Listeners get `blur` before
    // `hide`.
    this.blur();
    this.#setVisible(false);
  }
  focus(): void {
    // A hidden window can't take the focus. That is why `show()` makes the window visible before
    // it calls this.
    if (!this.#visible || focused === this || this.asked.focusable === false) return;
    focused?.blur();
    focused = this;
    this.#contents.setPageState({ focused: true });
    if (machine.display === 'window')
      void this.#contents.page.then((page) => page.bringToFront()).catch(() => {});
    this.emit('focus');
    windowEvents.emit('focus', this);
  }
  blur(): void {
    if (focused !== this) return;
    focused = null;
    this.#contents.setPageState({ focused: false });
    this.emit('blur');
    windowEvents.emit('blur', this);
  }

  /**
   * The state changes before the bounds, so `resize` and `move` listeners already see the new
   * state.
   */
  #changeState(state: WindowState, bounds: Electron.Rectangle): void {
    this.#state = state;
    this.#place(bounds);
  }
  /**
   * Stores the bounds before it emits, so listeners read the new values. Moving x from 560 to 600
   * emits `move` and `moved` but no `resize`; equal bounds emit nothing. `isThere` means that the
   * page's window has already been placed.
   */
  #place(bounds: Electron.Rectangle, isThere = false): void {
    const before = this.#bounds;
    this.#bounds = bounds;
    const resized = before.width !== bounds.width || before.height !== bounds.height;
    const moved = before.x !== bounds.x || before.y !== bounds.y;
    if ((resized || moved) && !isThere) this.#contents.setPageSize(bounds);
    if (resized) {
      this.emit('resize');
      this.emit('resized');
    }
    if (moved) {
      this.emit('move');
      this.emit('moved');
    }
  }

  minimize(): void {
    if (this.#state === 'minimized') return;
    this.#state = 'minimized';
    this.blur();
    this.#contents.setPageState({ visible: false });
    this.emit('minimize');
  }
  restore(): void {
    const before = this.#state;
    this.#changeState('normal', this.#normal);
    if (before !== 'minimized') return;
    // A window that was hidden before it was minimized stays hidden.
    this.#contents.setPageState({ visible: this.#visible });
    this.emit('restore');
  }
  maximize(): void {
    if (this.#state === 'maximized') return;
    // Bypasses `setBounds`, so size limits don't apply, and `#normal` keeps the bounds to which
    // `unmaximize` returns.
    this.#changeState('maximized', { x: 0, y: 0, width: 1920, height: 1040 });
    this.#setVisible(true);
    this.emit('maximize');
  }
  unmaximize(): void {
    if (this.#state !== 'maximized') return;
    this.#changeState('normal', this.#normal);
    this.emit('unmaximize');
  }
  setFullScreen(full: boolean): void {
    if (full === this.isFullScreen()) return;
    this.#changeState(
      full ? 'fullscreen' : 'normal',
      full ? { x: 0, y: 0, width: 1920, height: 1080 } : this.#normal,
    );
    this.emit(full ? 'enter-full-screen' : 'leave-full-screen');
  }

  /**
   * Missing fields keep their current values. The size is limited, the position is not: with a
   * minimum width of 400, a request for 300 gives 400. If the limits contradict each other, the
   * minimum wins, because it is applied last.
   */
  setBounds(change: Partial<Electron.Rectangle>, _animate?: boolean): void {
    const next = { ...this.#bounds, ...change };
    const [leastWidth, leastHeight] = this.#minimum;
    const [mostWidth, mostHeight] = this.#maximum;
    next.width = Math.max(leastWidth, Math.min(next.width, mostWidth));
    next.height = Math.max(leastHeight, Math.min(next.height, mostHeight));
    if (this.#state === 'normal') this.#normal = next;
    this.#place(next);
  }
  getBounds = () => ({ ...this.#bounds });
  getNormalBounds = () => ({ ...this.#normal });
  /**
   * The window is treated as having no frame, so content bounds and outer bounds are the same.
   */
  getContentBounds = () => ({ ...this.#bounds });
  setContentBounds = (bounds: Electron.Rectangle) => this.setBounds(bounds);
  getSize = () => [this.#bounds.width, this.#bounds.height];
  setSize = (width: number, height: number) => this.setBounds({ width, height });
  getContentSize = () => this.getSize();
  setContentSize = (width: number, height: number) => this.setBounds({ width, height });
  getPosition = () => [this.#bounds.x, this.#bounds.y];
  setPosition = (x: number, y: number) => this.setBounds({ x, y });
  /**
   * Unlike the constructor, this allows negative positions: a width of 2000 gives x = -40.
   */
  center = () =>
    this.setBounds({
      x: Math.round((1920 - this.#bounds.width) / 2),
      y: Math.round((1080 - this.#bounds.height) / 2),
    });
  /**
   * Doesn't resize the window. The new limit applies from the next `setBounds`.
   */
  setMinimumSize = (width: number, height: number) => {
    this.#minimum = [width, height];
  };
  getMinimumSize = () => [...this.#minimum];
  setMaximumSize = (width: number, height: number) => {
    this.#maximum = [width, height];
  };
  /**
   * Reports "no limit" as 0, the form that the options use.
   */
  getMaximumSize = () => this.#maximum.map((size) => (size === UNLIMITED ? 0 : size));

  isVisible = () => this.#visible && this.#state !== 'minimized';
  isMinimized = () => this.#state === 'minimized';
  isMaximized = () => this.#state === 'maximized';
  isFullScreen = () => this.#state === 'fullscreen';
  isNormal = () => this.#state === 'normal';
  isFocused = () => focused === this;
  isDestroyed = () => this.#destroyed;
  isEnabled = () => true;
  isAlwaysOnTop = () => Boolean(this.asked.alwaysOnTop);
  isResizable = () => Boolean(this.asked.resizable);
  isMovable = () => Boolean(this.asked.movable);
  isFocusable = () => Boolean(this.asked.focusable);
  setParentWindow = (parent: Electron.BrowserWindow | null) => {
    this.#parent = parent;
  };
  isModal = () => Boolean(this.#options.modal);
  getParentWindow = () => this.#parent;
  /**
   * Derived from the open windows at each call, so a closed child drops out without any
   * bookkeeping in the parent.
   */
  getChildWindows = () =>
    openWindows().filter(
      (window) => window.getParentWindow() === (this as unknown),
    ) as unknown as Electron.BrowserWindow[];
  getTitle = () => this.#title;
  setTitle = (title: string) => {
    this.#title = title;
  };
  getMediaSourceId = () => `window:${this.id}:0`;
  getNativeWindowHandle = () => Buffer.from([this.id, 0, 0, 0]);
  getOpacity = () => Number(this.asked.opacity);
  getBackgroundColor = () => String(this.asked.backgroundColor);

  loadURL = (url: string, options?: Electron.LoadURLOptions) => this.webContents.loadURL(url, options);
  loadFile = (path: string, options?: Electron.LoadFileOptions) => this.webContents.loadFile(path, options);
  reload = () => this.webContents.reload();
  capturePage = (rect?: Electron.Rectangle) => this.webContents.capturePage(rect);

  setBackgroundColor = (color: string) => this.#ask('backgroundColor', color);
  setTitleBarOverlay = (overlay: Electron.TitleBarOverlayOptions) => this.#ask('titleBarOverlay', overlay);
  setAlwaysOnTop = (flag: boolean, level = 'floating', relativeLevel = 0) => {
    this.#ask('alwaysOnTop', flag);
    this.#ask('level', { level, relativeLevel });
  };
  setVisibleOnAllWorkspaces = (flag: boolean, options?: Electron.VisibleOnAllWorkspacesOptions) =>
    this.#ask('visibleOnAllWorkspaces', { flag, ...options });
  setIgnoreMouseEvents = (ignore: boolean, options?: Electron.IgnoreMouseEventsOptions) =>
    this.#ask('ignoreMouseEvents', { ignore, ...options });
  setContentProtection = (enable: boolean) => this.#ask('contentProtection', enable);
  isContentProtected = () => Boolean(this.asked.contentProtection);
  setSkipTaskbar = (skip: boolean) => this.#ask('skipTaskbar', skip);
  setFocusable = (focusable: boolean) => this.#ask('focusable', focusable);
  setResizable = (resizable: boolean) => this.#ask('resizable', resizable);
  setMovable = (movable: boolean) => this.#ask('movable', movable);
  setMinimizable = (minimizable: boolean) => this.#ask('minimizable', minimizable);
  setMaximizable = (maximizable: boolean) => this.#ask('maximizable', maximizable);
  setFullScreenable = (fullScreenable: boolean) => this.#ask('fullScreenable', fullScreenable);
  setClosable = (closable: boolean) => this.#ask('closable', closable);
  setHasShadow = (shadow: boolean) => this.#ask('shadow', shadow);
  setOpacity = (opacity: number) => this.#ask('opacity', opacity);
  setProgressBar = (progress: number) => this.#ask('progress', progress);
  /**
   * Records only the description, not the image. `null` is recorded as it is, so a removed icon
   * can be told from one that was set.
   */
  setOverlayIcon = (icon: Electron.NativeImage | null, description: string) =>
    this.#ask('overlayIcon', icon && { description });
  setIcon = (icon: Electron.NativeImage | string) => this.#ask('icon', icon);
  setWindowButtonVisibility = (visible: boolean) => this.#ask('buttonsVisible', visible);
  setWindowButtonPosition = (position: Electron.Point | null) => this.#ask('buttonPosition', position);
  setVibrancy = (type: string | null) => this.#ask('vibrancy', type);
  setBackgroundMaterial = (material: string) => this.#ask('material', material);
  setMenuBarVisibility = (visible: boolean) => this.#ask('menuBarVisible', visible);
  setAutoHideMenuBar = (hide: boolean) => this.#ask('autoHideMenuBar', hide);
  setMenu = (menu: Electron.Menu | null) => this.#ask('menu', menu);
  removeMenu = () => this.#ask('menu', null);
  setEnabled = (enabled: boolean) => this.#ask('enabled', enabled);
  setDocumentEdited = (edited: boolean) => this.#ask('documentEdited', edited);
  setShape = (shape: Electron.Rectangle[]) => this.#ask('shape', shape);
  setAppDetails = (details: Electron.AppDetailsOptions) => this.#ask('appDetails', details);
  previewFile = (path: string, displayName?: string) => this.#ask('previewedFile', { path, displayName });
  closeFilePreview = () => this.#ask('previewedFile', undefined);
  flashFrame = (flash: boolean) => this.#ask('flashing', flash);
  /**
   * The stacking order of windows isn't modelled, so these two do nothing.
   */
  moveTop = () => {};
  moveAbove = () => {};

  /**
   * The latest value replaces the earlier one. Getters such as `isResizable` and `getOpacity` read
   * the same record, so they reflect the setters.
   */
  #ask(name: string, value: unknown): void {
    this.asked[name] = value;
  }
}
