/*
 * Wraps one Playwright page in an event emitter that behaves like Electron's web contents. Reading
 * `page` opens the Playwright page, and `#prepare` turns its events into Electron events and
 * installs the scripts through which the page talks back. Messages from the page take two paths:
 * the binding leads to `#onMessage`, which may await, while blocking questions arrive as prompt
 * dialogs and get their answer from `#answerNow` at once. Messages to the page leave through
 * `send` as `wire` text. Size, zoom and page state are stored in fields first and then applied to
 * the open page, so they can be set before there is one.
 */
import { EventEmitter } from 'node:events';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Dialog, Disposable, Page } from 'playwright-core';
import { type Adopt, ChildWindows } from './child-windows';
import { newPage, placeWindow } from './chromium';
import { type Electron, hostEvent } from './face';
import { makeFrame } from './frame-face';
import { type GuestRequest, Guests } from './guests';
import { ipcMain } from './ipc-main';
import { NativeImage } from './native-image';
import { hearConsole } from './page-console';
import type { WindowFrame } from './page-drag-zones';
import { binding, pageScripts, prefix } from './page-scripts';
import type { PageState } from './page-side';
import { type StandInSession, sessionFor } from './session';
import { machine, machineEvents } from './settings';
import { playInput } from './synthetic-input';
import { theme } from './theme';
import { wire } from './wire';

interface ContentsHost {
  /** The window that shows the page. Embedded pages have none. */
  window: Electron.BrowserWindow | null;
  preferences: Electron.WebPreferences;
  /** The area of the system's window buttons in the page. Null if the window has the system's title bar. */
  frame?: WindowFrame | null;
  /** The Playwright page, if it already exists because `window.open` has opened it. */
  page?: Page;
}

/**
 * A decoded message from the page. `kind` selects the branch in `#onMessage` or `#answerNow`, and
 * the other fields depend on it, so each branch casts the ones it reads.
 */
interface Question {
  kind: string;
  [name: string]: unknown;
}

/**
 * Chromium's names for network errors with their numbers. `loadURL` falls back to -2 for a name
 * that isn't listed.
 */
const LOAD_ERRORS: Record<string, number> = {
  ERR_ABORTED: -3,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_FILE_NOT_FOUND: -6,
};

/**
 * Holds contents from their construction until `markDestroyed`. The static lookups read only this
 * map.
 */
const all = new Map<number, WebContents>();
/**
 * Ids only count up, so a stored id can't come to mean other contents.
 */
let nextId = 1;

/** A page and its messages to and from the application process. The real page opens when it is first needed. */
export class WebContents extends EventEmitter {
  readonly id = nextId++;
  readonly session: StandInSession;
  readonly mainFrame: Electron.WebFrameMain;
  readonly host: ContentsHost;

  /**
   * The promise is stored as soon as opening starts, so that concurrent readers share one page. A
   * crash or close clears it, and the next read opens a new page.
   */
  #page: Promise<Page> | undefined;
  /**
   * Set at the start of `#prepare`, before the scripts are installed. Code that reads this field
   * skips its work when no page is open, whereas code that awaits `page` opens one.
   */
  #live: Page | undefined;
  #state: PageState = { visible: false, focused: false, watchesKeys: false };
  /**
   * The init script that carries the latest state to documents loaded later. It is kept so that
   * the next `#applyState` can dispose of it.
   */
  #stateScript: Promise<Disposable> | undefined;
  /**
   * The size before zoom. The position matters only for a real window.
   */
  #size: Partial<Electron.Rectangle> & Electron.Size = { width: 800, height: 600 };
  /** The state of the real window: `normal` or `minimized`. Unused in headless mode. */
  #shownState = 'normal';
  #zoom = 1;
  #url = '';
  #title = '';
  #loading = false;
  #destroyed = false;
  #muted = false;
  #throttled = true;
  #userAgent = '';
  /**
   * The tail of the queue of input events. It must never reject, because a rejected tail would
   * skip the events queued after it.
   */
  #input = Promise.resolve();
  #guests = new Guests(this, (preferences) => new WebContents({ window: null, preferences }));
  #children: ChildWindows;

  static getAllWebContents = () => [...all.values()];
  static fromId = (id: number) => all.get(id);
  static getFocusedWebContents = () => [...all.values()].find((contents) => contents.#state.focused) ?? null;

  /**
   * Opens no page by itself, but takes over `host.page` if there is one. `#prepare` runs
   * synchronously up to its first await, so the fields it reads must be set before that call.
   */
  constructor(host: ContentsHost, adopt?: Adopt) {
    super();
    this.host = host;
    this.#children = new ChildWindows(adopt);
    this.session =
      (host.preferences.session as unknown as StandInSession) ?? sessionFor(host.preferences.partition ?? '');
    this.mainFrame = makeFrame(this);
    all.set(this.id, this);
    if (host.page) this.#page = this.#prepare(host.page);
    // Only an open page needs this. A page opened later gets the current color scheme in
    // `#prepare`.
    const recolor = () => void this.#live?.emulateMedia({ colorScheme: theme.current() }).catch(() => {});
    machineEvents.on('color-scheme', recolor);
    // `machineEvents` is shared by all contents, so a listener left behind would keep this object
    // in memory.
    this.once('destroyed', () => machineEvents.off('color-scheme', recolor));
    // Node emits `newListener` just before it adds a listener, so the page learns that keys are
    // watched as soon as the application asks for them.
    this.on(
      'newListener',
      (name) => name === 'before-input-event' && this.setPageState({ watchesKeys: true }),
    );
  }

  /** The Playwright page. It is opened when this is first read. */
  get page(): Promise<Page> {
    // Without this check, a late caller would open a new page for contents that are already gone.
    if (this.#destroyed) return Promise.reject(new Error('Object has been destroyed'));
    this.#page ??= newPage(this.session.partition).then((page) => this.#prepare(page));
    return this.#page;
  }

  /**
   * The listeners are attached before the first await, so that no event is missed during the
   * setup. `page` resolves only when all of this is done, so `loadURL` can't navigate before the
   * scripts are installed.
   */
  async #prepare(page: Page): Promise<Page> {
    this.#live = page;
    page.on('dialog', (dialog) => void this.#onDialog(dialog));
    hearConsole(page, (...line) => this.emit('console-message', ...line));
    page.on('request', (request) => {
      // Subresources and navigations of embedded frames don't count as loading of these contents.
      if (!request.isNavigationRequest() || request.frame() !== page.mainFrame()) return;
      this.#loading = true;
      // Playwright reports a redirect as a further request. If `/a` redirects to `/b`, listeners
      // get `did-start-loading` for the first and `will-redirect` with `/b` for the second.
      const redirected = request.redirectedFrom() !== null;
      const event = hostEvent({ url: request.url(), isMainFrame: true, isSameDocument: false });
      if (redirected) this.emit('will-redirect', event, request.url(), false, true);
      else this.emit('did-start-loading');
      // Listeners see `event` only through `will-redirect`, so only a redirect can be stopped
      // here. `#answerNow` asks about navigations that the page starts.
      if (event.defaultPrevented) void page.evaluate('window.stop()').catch(() => {});
    });
    page.on('framenavigated', (frame) => {
      if (frame !== page.mainFrame()) return;
      const before = this.#url;
      this.#url = frame.url();
      // Going from `/a#x` to `/a#y` counts as in-page, because the addresses agree up to the `#`
      // and no request is running. Reloading `/a` doesn't, because its request has set `#loading`.
      const within = before.split('#')[0] === this.#url.split('#')[0] && !this.#loading;
      if (within) this.emit('did-navigate-in-page', hostEvent({}), this.#url, true, 1, 1);
      else this.emit('did-navigate', hostEvent({}), this.#url, 200, 'OK');
    });
    page.on('domcontentloaded', () => {
      // For a real window the zoom is a style on the root element, which a new document doesn't
      // have. The headless viewport survives a navigation and needs no repeat.
      if (machine.display === 'window' && this.#zoom !== 1) void this.#applySize();
      this.emit('dom-ready', hostEvent({}));
      void this.#readTitle();
    });
    page.on('load', () => {
      // Cleared before the events, so that a listener that calls `isLoading` already gets false.
      this.#loading = false;
      this.emit('did-finish-load');
      this.emit('did-stop-loading');
      void this.#readTitle();
    });
    page.on('crash', () => {
      this.#page = undefined;
      this.emit('render-process-gone', hostEvent({}), { reason: 'crashed', exitCode: 5 });
    });
    page.on('popup', (child) => {
      void this.#children.welcome(child, (...created) => this.emit('did-create-window', ...created));
    });
    page.on(
      'download',
      (download) => void this.session.onDownload(download, this as unknown as Electron.WebContents),
    );
    // Both fields are cleared before `page-closed` is emitted, so its listeners find contents
    // without a page.
    page.on('close', () => {
      this.#live = undefined;
      this.#page = undefined;
      this.emit('page-closed');
    });

    // The text that `#onMessage` resolves to becomes the result of the call in the page.
    await page.exposeBinding(binding, (_source, text: string) => this.#onMessage(text));
    await page.emulateMedia({ colorScheme: theme.current() });
    await this.#applySize();
    // The scripts are built from the state at this moment. Later changes reach the page through
    // `#applyState`.
    const scripts = pageScripts(this.host.preferences, this.#state, this.host.frame ?? null);
    for (const content of scripts) await page.addInitScript({ content });
    await this.#applyState();
    if (this.host.page) {
      // A page from `window.open` has already loaded its empty document, so the scripts must run now.
      await page.evaluate(scripts.join('')).catch(() => {});
    }
    return page;
  }

  /**
   * Handles messages that don't block the page. A branch that breaks out of the switch answers
   * with an encoded `undefined`, so that the page still gets text it can decode.
   */
  async #onMessage(text: string): Promise<string> {
    const message = wire.decode(text) as Question;
    const channel = message.channel as string;
    const args = message.args as unknown[];
    switch (message.kind) {
      case 'send':
        this.#announce(channel, args);
        break;
      case 'invoke': {
        const event = this.#ipcEvent() as unknown as Electron.IpcMainInvokeEvent;
        const answer = await ipcMain.answer(event, channel, args);
        // A handler may return something that `wire` refuses, such as a function. The page then
        // gets the error as text and the call itself doesn't fail.
        try {
          return wire.encode(answer);
        } catch (error) {
          return wire.encode({ error: String(error) });
        }
      }
      case 'permission':
        return wire.encode(await this.session.ask(this as unknown as Electron.WebContents, message));
      case 'webview-attach':
        return wire.encode(this.#guests.attach(message.params as Record<string, string>));
      case 'webview-act':
      case 'webview-run':
      case 'webview-capture':
      case 'webview-gone':
        return wire.encode(await this.#guests.answer(message as unknown as GuestRequest));
      case 'zoom':
        this.setZoomFactor(message.factor as number);
        break;
      // Nothing reads `defaultPrevented` here, so a listener can't stop this key. The form that
      // can be stopped is in `#answerNow`.
      case 'key':
        this.emit('before-input-event', hostEvent({}), message.input);
        break;
      case 'placed':
        // The bounds are only recorded. They come from the page, so applying them would place the
        // window a second time.
        this.#size = message.bounds as Electron.Rectangle;
        this.emit('placed', message.bounds);
        break;
      case 'shortcut':
        this.emit('shortcut', message.input);
        break;
      case 'context-menu':
        this.emit('context-menu', hostEvent({}), message.params);
        break;
    }
    return wire.encode(undefined);
  }

  /**
   * Each message needs an event of its own, because listeners write their answer to `returnValue`.
   */
  #ipcEvent() {
    return hostEvent({
      sender: this as unknown as Electron.WebContents,
      senderFrame: this.mainFrame,
      processId: this.mainFrame.processId,
      frameId: this.mainFrame.routingId,
      type: 'frame' as const,
      ports: [],
      returnValue: undefined as unknown,
      reply: (channel: string, ...args: unknown[]) => this.send(channel, ...args),
    });
  }

  /**
   * The same event goes to the listeners of these contents and then to `ipcMain`. It is returned
   * so that `#answerNow` can read the `returnValue` that either of them has set.
   */
  #announce(channel: string, args: unknown[]) {
    const event = this.#ipcEvent();
    this.emit('ipc-message', event, channel, ...args);
    ipcMain.emit(channel, event, ...args);
    return event;
  }

  /**
   * An open dialog blocks the page's script, which turns a prompt into a synchronous call: a
   * message that starts with `prefix` is a question, and the text the prompt is accepted with is
   * its result. Alerts, confirmations and ordinary prompts are accepted at once, since they would
   * hold up the page.
   */
  async #onDialog(dialog: Dialog): Promise<void> {
    if (dialog.type() === 'prompt' && dialog.message().startsWith(prefix)) {
      // Stays undefined if the question can't be decoded or a listener throws. The prompt must be
      // accepted even then, or the page would remain blocked.
      let answer: unknown;
      try {
        answer = this.#answerNow(wire.decode(dialog.message().slice(prefix.length)) as Question);
      } catch (error) {
        console.error(error);
      }
      await dialog.accept(wire.encode(answer)).catch(() => {});
    } else if (dialog.type() === 'beforeunload') {
      const event = hostEvent({});
      this.emit('will-prevent-unload', event);
      // As in Electron, preventing this event unloads the page although its `beforeunload` listener objects.
      if (event.defaultPrevented) await dialog.accept().catch(() => {});
      else await dialog.dismiss().catch(() => {});
    } else await dialog.accept().catch(() => {});
  }

  /**
   * Must not await anything, because the page stands still meanwhile. Listeners have to decide
   * before they return, as the event is read right after `emit`. An unknown kind gives
   * `undefined`.
   */
  #answerNow(question: Question): unknown {
    if (question.kind === 'send-sync') {
      return this.#announce(question.channel as string, question.args as unknown[]).returnValue;
    }
    if (question.kind === 'key') {
      const event = hostEvent({});
      this.emit('before-input-event', event, question.input);
      return event.defaultPrevented ? 'prevent' : undefined;
    }
    if (question.kind === 'navigate') {
      const url = question.url as string;
      const event = hostEvent({ url, isMainFrame: true, isSameDocument: false, frame: this.mainFrame });
      this.emit('will-frame-navigate', event);
      // Both events share one object, so preventing either of them stops the navigation.
      if (!event.defaultPrevented) this.emit('will-navigate', event, url, false, true);
      return event.defaultPrevented ? 'prevent' : undefined;
    }
    if (question.kind !== 'open') return undefined;
    const asked = question as unknown as Electron.HandlerDetails;
    const { url, frameName, features } = asked;
    return this.#children.allows({ url, frameName, features }, this.#url, this.host.preferences);
  }

  /**
   * Runs at DOM ready and again at load, because scripts may set the title in between. An
   * unchanged title emits nothing, and a missing page or a failed read is ignored.
   */
  async #readTitle(): Promise<void> {
    const title = await this.#live?.title().catch(() => undefined);
    if (title === undefined || title === this.#title) return;
    this.#title = title;
    this.emit('page-title-updated', hostEvent({}), title, true);
  }

  async #applySize(): Promise<void> {
    const page = this.#live;
    if (!page) return;
    if (machine.display === 'window') {
      // The real window keeps its size, so the zoom scales the page's contents.
      const { x: left, y: top, width, height } = this.#size;
      await Promise.all([
        placeWindow(page, { left, top, width, height }),
        page.evaluate(`document.documentElement.style.zoom = '${this.#zoom}'`),
      ]).catch(() => {});
      return;
    }
    const { width, height } = this.#size;
    // A zoomed page has less room for its layout, which a smaller viewport imitates: 800 × 600 at
    // a zoom of 1.25 becomes 640 × 480.
    const layout = { width: Math.round(width / this.#zoom), height: Math.round(height / this.#zoom) };
    await page.setViewportSize(layout).catch(() => {});
  }

  /**
   * Brings the state to the open document with `evaluate` and to later documents with an init
   * script.
   */
  async #applyState(): Promise<void> {
    const page = this.#live;
    if (!page) return;
    if (machine.display === 'window') {
      const windowState = this.#state.visible ? 'normal' : 'minimized';
      // The comparison keeps a mere change of focus from placing the window again.
      if (this.#shownState !== windowState) void placeWindow(page, { windowState }).catch(() => {});
      this.#shownState = windowState;
    }
    // Must be read before the field is overwritten. If the previous script weren't disposed of,
    // each change would leave one more script with outdated state in the page.
    const before = this.#stateScript;
    // Init scripts also run in embedded frames, so the call limits itself to the top one. The `?.`
    // covers documents in which the page scripts haven't run.
    const call = `if (window === window.top) window[Symbol.for('desktop-standin')]?.setState(${JSON.stringify(this.#state)})`;
    this.#stateScript = page.addInitScript({ content: call });
    await Promise.all([
      this.#stateScript,
      page.evaluate(call),
      before?.then((script) => script.dispose()),
    ]).catch(() => {});
  }

  /** Tells the page whether it is visible and focused, and whether the application listens for key presses. */
  setPageState(change: Partial<PageState>): void {
    this.#state = { ...this.#state, ...change };
    void this.#applyState();
  }

  /**
   * Without an open page the size is only remembered, and `#prepare` applies it later.
   */
  setPageSize(size: Partial<Electron.Rectangle> & Electron.Size): void {
    this.#size = size;
    void this.#applySize();
  }

  /**
   * Opens the page if necessary and resolves after its `load` event. A failure is reported by
   * `did-fail-load` and also by a rejection with the same code, number and address.
   */
  async loadURL(url: string, options: { userAgent?: string } = {}): Promise<void> {
    if (options.userAgent) this.#userAgent = options.userAgent;
    const page = await this.page;
    this.#loading = true;
    try {
      await page.goto(url, { waitUntil: 'load' });
    } catch (error) {
      this.#loading = false;
      // An error with `net::ERR_CONNECTION_REFUSED` gives that name and -102. One without such a
      // name, for example a timeout, counts as `ERR_ABORTED` with -3.
      const code = /net::(ERR_\w+)/.exec(String(error))?.[1] ?? 'ERR_ABORTED';
      const errno = LOAD_ERRORS[code] ?? -2;
      this.emit('did-fail-load', hostEvent({}), errno, code, url, true, this.id, 1);
      this.emit('did-stop-loading');
      throw Object.assign(new Error(`${code} (${errno}) loading '${url}'`), { code, errno, url });
    }
  }

  loadFile(path: string, options: Electron.LoadFileOptions = {}): Promise<void> {
    const url = pathToFileURL(resolve(path));
    for (const [name, value] of Object.entries(options.query ?? {})) url.searchParams.set(name, value);
    // Assigning `search` replaces the whole query, including what the loop has added: `query: { a:
    // '1' }` with `search: 'b=2'` loads `?b=2`.
    if (options.search) url.search = options.search;
    if (options.hash) url.hash = options.hash;
    return this.loadURL(url.href);
  }

  send(channel: string, ...args: unknown[]): void {
    if (this.#destroyed) throw new Error('Object has been destroyed');
    // Encoding comes before the look at the page, so a value that can't be cloned throws even if
    // no page is open. The text is stringified once more below to become a string literal in the
    // evaluated source.
    const text = wire.encode({ channel, args });
    // As in Electron, messages to a page that is being closed are dropped.
    void this.#live
      ?.evaluate(`window[Symbol.for('desktop-standin')]?.deliver(${JSON.stringify(text)})`)
      .catch(() => {});
  }

  async executeJavaScript(code: string): Promise<unknown> {
    return (await this.page).evaluate(code);
  }

  async insertCSS(css: string): Promise<string> {
    await (await this.page).addStyleTag({ content: css });
    return css;
  }

  async capturePage(rect?: Electron.Rectangle): Promise<Electron.NativeImage> {
    const picture = await (await this.page).screenshot({ type: 'png', ...(rect ? { clip: rect } : {}) });
    return new NativeImage(picture) as unknown as Electron.NativeImage;
  }

  async insertText(text: string): Promise<void> {
    await (await this.page).keyboard.insertText(text);
  }

  sendInputEvent(
    event: Electron.MouseInputEvent | Electron.MouseWheelInputEvent | Electron.KeyboardInputEvent,
  ): void {
    // Events run one after another, so that a key isn't released before it is pressed.
    this.#input = this.#input.then(async () => playInput(await this.page, event)).catch(() => {});
  }

  setWindowOpenHandler(
    handler: (details: Electron.HandlerDetails) => Electron.WindowOpenHandlerResponse,
  ): void {
    this.#children.handler = handler;
  }

  getURL = () => this.#url;
  getTitle = () => this.#title;
  isLoading = () => this.#loading;
  isLoadingMainFrame = () => this.#loading;
  isDestroyed = () => this.#destroyed;
  isFocused = () => this.#state.focused;
  isCrashed = () => false;
  getZoomFactor = () => this.#zoom;
  /**
   * Zoom levels are powers of 1.2: level 0 is a factor of 1, level 1 is 1.2 and level 2 is 1.44.
   */
  getZoomLevel = () => Math.log(this.#zoom) / Math.log(1.2);
  setZoomLevel = (level: number) => this.setZoomFactor(1.2 ** level);
  getUserAgent = () => this.#userAgent;
  setUserAgent = (userAgent: string) => {
    this.#userAgent = userAgent;
  };
  isAudioMuted = () => this.#muted;
  setAudioMuted = (muted: boolean) => {
    this.#muted = muted;
  };
  getBackgroundThrottling = () => this.#throttled;
  setBackgroundThrottling = (throttled: boolean) => {
    this.#throttled = throttled;
  };
  getType = () => 'window' as const;
  getOSProcessId = () => process.pid;
  isDevToolsOpened = () => false;
  getProcessId = () => this.mainFrame.processId;

  /**
   * Also called for the page's `zoom` message. An unchanged factor returns early and spares the
   * page a needless resize.
   */
  setZoomFactor(factor: number): void {
    if (factor === this.#zoom) return;
    this.#zoom = factor;
    void this.#applySize();
  }

  focus(): void {
    this.host.window?.focus();
  }

  reload(): void {
    void this.#live?.reload().catch(() => {});
  }

  stop(): void {
    void this.executeJavaScript('window.stop()').catch(() => {});
  }

  /**
   * `command` goes into the source text without escaping, so pass only plain command names, as the
   * methods below do.
   */
  #edit(command: string): void {
    void this.executeJavaScript(`document.execCommand('${command}')`).catch(() => {});
  }
  undo = () => this.#edit('undo');
  redo = () => this.#edit('redo');
  cut = () => this.#edit('cut');
  copy = () => this.#edit('copy');
  paste = () => this.#edit('paste');
  delete = () => this.#edit('delete');
  selectAll = () => this.#edit('selectAll');

  /** Closes the page. If `polite` is set, the page may refuse with `beforeunload`. */
  async closePage(polite: boolean): Promise<'closed' | 'kept'> {
    const page = this.#live;
    if (!page) return 'closed';
    // Without `runBeforeUnload`, Playwright doesn't run the page's `beforeunload` listeners, so
    // the page has no say.
    if (!polite) {
      await page.close().catch(() => {});
      return 'closed';
    }
    return new Promise((done) => {
      page.once('close', () => done('closed'));
      // Listeners run in the order they were added, so this one sees the decision of those that
      // existed before the call. `#onDialog` reads the same flag afterwards and dismisses the
      // dialog if nobody has prevented the event.
      this.once('will-prevent-unload', (event) => !event.defaultPrevented && done('kept'));
      page.close({ runBeforeUnload: true }).catch(() => done('closed'));
    });
  }

  /**
   * Doesn't close the page. The flag is set before the event, so listeners already find
   * `isDestroyed` true. A repeated call does nothing, so `destroyed` is emitted once.
   */
  markDestroyed(): void {
    if (this.#destroyed) return;
    this.#destroyed = true;
    all.delete(this.id);
    this.emit('destroyed');
  }
}
