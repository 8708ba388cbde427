/*
 * Gives a browser page the Electron features that its bridge script and the application process
 * use. Messages to the application process leave either through `post`, which doesn't block the
 * page, or through `ask`, which blocks it until an answer comes. Messages from there arrive
 * through the object defined at the end, whose `deliver` passes them to the listeners on
 * `ipcRenderer`. The browser functions it relies on are captured first, since some get replaced
 * further down. The closures inside `installPageSide` share the page state, the zoom and the wire.
 */
import type { installDragZones, WindowFrame } from './page-drag-zones';
import type { installWebviews } from './page-webview';
import type { makeWire } from './wire';

export interface PageState {
  visible: boolean;
  focused: boolean;
  /** Whether the application process listens for `before-input-event`. */
  watchesKeys: boolean;
}

export interface PageSetup {
  binding: string;
  prefix: string;
  state: PageState;
  /** Whether to report when the person moves or resizes the window. */
  reportsPlace: boolean;
  /** The area of the system's window buttons in the page. Null if the window has the system's title bar. */
  frame: WindowFrame | null;
  process: { platform: string; arch: string; argv: string[]; env: Record<string, string>; versions: object };
}

/** The functions that the application process calls in a page, at `window[Symbol.for('desktop-standin')]`. */
interface PageSide {
  deliver(text: string): void;
  setState(state: PageState): void;
  runBridge(bridge: (...names: unknown[]) => void): void;
  /** Whether the system handles a click at this point itself, so that the page doesn't receive it. */
  takesPress(x: number, y: number): boolean;
}

/**
 * Runs in every document before the document's own scripts. The function is sent as source text, so it can't use
 * anything from outside itself.
 *
 * Synchronous requests (may this window be opened?) use `prompt()`: it is the only call that waits for Playwright, and
 * no content policy forbids it.
 */
export function installPageSide(
  newWire: typeof makeWire,
  setup: PageSetup,
  webviews: typeof installWebviews | null,
  dragZones: typeof installDragZones,
): void {
  type Listener = (event: unknown, ...args: unknown[]) => void;
  type Post = (text: string) => Promise<string>;
  const globals = window as unknown as Record<string | symbol, unknown>;
  // Frames inside the page get nothing, and a second run in the same document stops here, because
  // the object defined on the last line is already there.
  if (window !== window.top || globals[Symbol.for('desktop-standin')]) return;

  const wire = newWire();
  const post = globals[setup.binding] as Post;
  // The page's own scripts run later and no longer find the function by its name; `post` keeps it
  // usable here.
  delete globals[setup.binding];
  const realPrompt = window.prompt.bind(window);
  // Kept because `window.open` is replaced below; calling the replacement from there would ask
  // again without end.
  const realOpen = window.open.bind(window);
  // A dismissed prompt gives undefined. Opening a window then counts as refused, while a
  // navigation or key press goes ahead, since those stop only on `prevent`.
  const ask = (question: Record<string, unknown>): unknown => {
    const answer = realPrompt(setup.prefix + wire.encode(question));
    return answer === null ? undefined : wire.decode(answer);
  };
  const send = (message: Record<string, unknown>) => void post(wire.encode(message));

  // Playwright makes all pages visible, but a page in a hidden window must know that it is hidden.
  let state = setup.state;
  const define = (name: string, get: () => unknown) =>
    Object.defineProperty(document, name, { configurable: true, get });
  define('visibilityState', () => (state.visible ? 'visible' : 'hidden'));
  define('hidden', () => !state.visible);
  document.hasFocus = () => state.focused;
  const setState = (next: PageState) => {
    const before = state;
    // The new state is in place before the events fire, so a listener that reads `document.hidden`
    // or `hasFocus()` gets the new value. An unchanged field fires nothing.
    state = next;
    if (before.visible !== next.visible) document.dispatchEvent(new Event('visibilitychange'));
    if (before.focused !== next.focused) window.dispatchEvent(new Event(next.focused ? 'focus' : 'blur'));
  };

  class Emitter {
    #listeners = new Map<string, Listener[]>();
    on(name: string, listener: Listener) {
      // Each change stores a new array, so `emit` can loop over the old one: a listener added
      // during a message hears only the next one, and a removed one still hears the current one.
      this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
      return this;
    }
    once(name: string, listener: Listener) {
      const first: Listener = (...args) => {
        // Removed before the call, so a message emitted from within the listener doesn't run it
        // again.
        this.off(name, first);
        listener(...args);
      };
      return this.on(name, first);
    }
    off(name: string, listener: Listener) {
      const list = this.#listeners.get(name) ?? [];
      const at = list.lastIndexOf(listener);
      if (at >= 0) this.#listeners.set(name, list.toSpliced(at, 1));
      return this;
    }
    addListener(name: string, listener: Listener) {
      return this.on(name, listener);
    }
    removeListener(name: string, listener: Listener) {
      return this.off(name, listener);
    }
    removeAllListeners(name?: string) {
      if (name === undefined) this.#listeners.clear();
      else this.#listeners.delete(name);
      return this;
    }
    listenerCount(name: string) {
      return this.#listeners.get(name)?.length ?? 0;
    }
    emit(name: string, ...args: unknown[]) {
      for (const listener of this.#listeners.get(name) ?? []) {
        try {
          listener(...(args as [unknown]));
        } catch (error) {
          // After an error in one listener, the others must still receive the message.
          reportError(error);
        }
      }
      return this.listenerCount(name) > 0;
    }
  }

  class IpcRenderer extends Emitter {
    send(channel: string, ...args: unknown[]) {
      send({ kind: 'send', channel, args });
    }
    async invoke(channel: string, ...args: unknown[]) {
      const answer = wire.decode(await post(wire.encode({ kind: 'invoke', channel, args }))) as {
        value?: unknown;
        error?: string;
      };
      if (answer.error !== undefined) {
        throw new Error(`Error invoking remote method '${channel}': ${answer.error}`);
      }
      return answer.value;
    }
    sendSync(channel: string, ...args: unknown[]) {
      return ask({ kind: 'send-sync', channel, args });
    }
  }
  const ipcRenderer = new IpcRenderer();

  /** Copies a value like Electron's context bridge: functions can still be called, but methods of classes get lost. */
  const cross = (root: unknown, freeze: boolean): unknown => {
    // Maps each original to its copy within one crossing. The copy is entered before its
    // properties are filled, so an object that contains itself ends in the same copy instead of
    // endless recursion.
    const copies = new Map<object, unknown>();
    const copy = (value: unknown): unknown => {
      if (typeof value === 'symbol') throw new TypeError('An object could not be cloned.');
      if (typeof value === 'function') {
        // Arguments are copied on the way in and results on the way out, each with a fresh map.
        // Neither is frozen, even when the API itself is.
        return (...args: unknown[]) => cross(value(...args.map((arg) => cross(arg, false))), false);
      }
      if (value === null || typeof value !== 'object') return value;
      if (copies.has(value)) return copies.get(value);
      if (value instanceof Promise) return value.then((result) => cross(result, false));
      const isPlain = Array.isArray(value) || Object.prototype.toString.call(value) === '[object Object]';
      // Page nodes and blobs pass as themselves; other special objects, such as dates and maps,
      // are cloned.
      if (!isPlain) return value instanceof Node || value instanceof Blob ? value : structuredClone(value);
      const made: object = Array.isArray(value) ? [] : {};
      copies.set(value, made);
      // Takes only an object's own enumerable properties with string keys, which is why methods on
      // a prototype don't survive.
      Object.assign(made, Object.fromEntries(Object.entries(value).map(([key, item]) => [key, copy(item)])));
      return freeze ? Object.freeze(made) : made;
    };
    return copy(root);
  };
  const contextBridge = {
    exposeInMainWorld(key: string, api: unknown) {
      if (key in globals)
        throw new Error(`Cannot bind an API on top of an existing property on the window object`);
      Object.defineProperty(globals, key, { value: cross(api, true), enumerable: true });
    },
  };

  let zoom = 1;
  const webFrame = {
    setZoomFactor(factor: number) {
      zoom = factor;
      send({ kind: 'zoom', factor });
    },
    getZoomFactor: () => zoom,
    // Each level multiplies the size by 1.2: level 2 gives the factor 1.44, and `getZoomLevel`
    // gets back to 2 with the logarithm.
    setZoomLevel: (level: number) => webFrame.setZoomFactor(1.2 ** level),
    getZoomLevel: () => Math.log(zoom) / Math.log(1.2),
  };
  const webUtils = { getPathForFile: (file: File) => (file as File & { path?: string }).path ?? '' };

  const modules: Record<string, unknown> = {
    electron: { ipcRenderer, contextBridge, webFrame, webUtils },
    events: { EventEmitter: Emitter, default: Emitter },
    timers: { setTimeout, clearTimeout, setInterval, clearInterval },
    url: { URL, URLSearchParams },
  };
  const load = (name: string) => {
    // `node:url` becomes `url`, and `electron/renderer` becomes `electron`. Names outside the
    // table throw.
    const found = modules[name.replace(/^node:/, '').replace(/^electron\/.*/, 'electron')];
    if (!found) throw new Error(`module not found: ${name}`);
    return found;
  };

  window.open = (url = '', frameName = '', features = '') => {
    const target = url === '' ? 'about:blank' : new URL(String(url), document.baseURI).href;
    const allowed = ask({ kind: 'open', url: target, frameName, features });
    // The new page starts empty, so that it gets its bridge before the application process loads the address.
    return allowed ? realOpen('about:blank', frameName || '_blank', features || 'popup') : null;
  };
  const openLink = (event: MouseEvent) => {
    // The composed path finds the link even when the click hit an element inside it or inside an
    // open shadow root.
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (event.defaultPrevented || !link?.href || link.hasAttribute('download')) return;
    const elsewhere = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
    // Matches `_blank` and plain frame names. An empty target, `_self`, `_parent` and `_top` don't
    // match, so the browser follows those links itself.
    if (!elsewhere && !/^(_blank|[^_].*)$/.test(link.target)) return;
    if (link.protocol === 'javascript:') return;
    // Cancelled before asking, so a refused link does nothing at all.
    event.preventDefault();
    if (ask({ kind: 'open', url: link.href, frameName: '', features: '' })) realOpen('about:blank', '_blank');
  };
  // These run in the bubbling phase, after the page's own handlers on elements, so `openLink` can
  // see whether one of them cancelled the click.
  window.addEventListener('click', openLink);
  window.addEventListener('auxclick', (event) => event.button === 1 && openLink(event));

  const navigation = (window as unknown as { navigation?: EventTarget }).navigation;
  navigation?.addEventListener('navigate', (event) => {
    const { destination, navigationType, downloadRequest, cancelable } = event as Event & {
      destination: { url: string; sameDocument: boolean };
      navigationType: string;
      downloadRequest: string | null;
    };
    // These go ahead without a question: jumps within the document, steps through the history,
    // downloads, and navigations that couldn't be cancelled anyway.
    if (!cancelable || destination.sameDocument || navigationType === 'traverse' || downloadRequest !== null)
      return;
    if (ask({ kind: 'navigate', url: destination.url }) === 'prevent') event.preventDefault();
  });

  const describeKey = (event: KeyboardEvent) => ({
    type: event.type === 'keydown' ? 'keyDown' : 'keyUp',
    key: event.key,
    code: event.code,
    isAutoRepeat: event.repeat,
    isComposing: event.isComposing,
    shift: event.shiftKey,
    control: event.ctrlKey,
    alt: event.altKey,
    meta: event.metaKey,
    location: event.location,
    modifiers: [],
  });
  const onKey = (event: KeyboardEvent) => {
    if (!state.watchesKeys) return;
    const input = describeKey(event);
    // Plain letters are sent without waiting for a response. A synchronous request for each would slow down typing.
    const plain = event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey;
    // Shift alone keeps a key plain, so `A` is only reported, while `Enter` and Ctrl+C wait for an
    // answer. A prevented key doesn't reach the shortcut listener below either.
    if (plain) send({ kind: 'key', input });
    else if (ask({ kind: 'key', input }) === 'prevent') {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  // Capturing on the window puts this ahead of listeners on the document's elements.
  window.addEventListener('keydown', onKey, true);
  window.addEventListener('keyup', onKey, true);
  // Menu shortcuts only react to key presses that the page hasn't handled.
  window.addEventListener('keydown', (event) => {
    const shortcut = event.ctrlKey || event.metaKey || event.altKey || /^F\d+$/.test(event.key);
    if (shortcut && !event.defaultPrevented) send({ kind: 'shortcut', input: describeKey(event) });
  });

  window.addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return;
    event.preventDefault();
    const target = event.target as HTMLElement;
    const path = event.composedPath();
    const field = target.closest?.('input, textarea') as HTMLInputElement | null;
    // A field's selection is cut from its value by position: `hello` with 1 to 3 gives `el`. The
    // page's own selection is used only outside fields.
    const selection =
      field?.value?.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0) ??
      `${window.getSelection() ?? ''}`;
    const link = path.find((node) => node instanceof HTMLAnchorElement);
    const picture = path.find((node) => node instanceof HTMLImageElement);
    const isEditable = Boolean(field && !field.readOnly) || target.isContentEditable;
    const has = selection !== '';
    send({
      kind: 'context-menu',
      params: {
        x: event.clientX,
        y: event.clientY,
        linkURL: link?.href ?? '',
        linkText: link?.textContent ?? '',
        srcURL: picture?.currentSrc ?? '',
        mediaType: picture ? 'image' : 'none',
        hasImageContents: Boolean(picture),
        pageURL: location.href,
        frameURL: '',
        selectionText: selection,
        isEditable,
        misspelledWord: '',
        dictionarySuggestions: [],
        editFlags: {
          canUndo: isEditable,
          canRedo: isEditable,
          canCut: isEditable && has,
          canCopy: has,
          canPaste: isEditable,
          canDelete: isEditable && has,
          canSelectAll: true,
          canEditRichly: target.isContentEditable,
        },
      },
    });
  });

  if (setup.reportsPlace) {
    const place = () => ({ x: screenX, y: screenY, width: outerWidth, height: outerHeight });
    const report = () => send({ kind: 'placed', bounds: place() });
    window.addEventListener('resize', report);
    // Browsers have no event for a moved window, so its position is reported when the pointer returns to the page.
    document.addEventListener('mouseenter', report);
  }
  // Hands over a function that sends a message and resolves to the decoded answer. When `webviews`
  // is null, this does nothing.
  webviews?.(async (message) => wire.decode(await post(wire.encode(message))));

  // The zoom is passed as a function so that each check uses the current factor. Without a frame
  // no press is taken.
  const takesPress = setup.frame ? dragZones(setup.frame, () => zoom) : () => false;

  // Browsers leave `mediaDevices` undefined on pages without a secure context, so there may be
  // nothing to wrap.
  const mediaDevices = navigator.mediaDevices;
  const realMedia = mediaDevices?.getUserMedia.bind(mediaDevices);
  if (realMedia) {
    mediaDevices.getUserMedia = async (wanted) => {
      // `{ audio: true, video: false }` asks for `['audio']`. The real devices are requested only
      // after a truthy answer.
      const mediaTypes = [...(wanted?.audio ? ['audio'] : []), ...(wanted?.video ? ['video'] : [])];
      const answer = await post(
        wire.encode({ kind: 'permission', permission: 'media', details: { mediaTypes } }),
      );
      if (!wire.decode(answer)) throw new DOMException('Permission denied', 'NotAllowedError');
      return realMedia(wanted);
    };
  }

  const side: PageSide = {
    deliver(text) {
      const { channel, args } = wire.decode(text) as { channel: string; args: unknown[] };
      ipcRenderer.emit(channel, { sender: ipcRenderer, senderId: 0, ports: [] }, ...args);
    },
    setState,
    takesPress,
    runBridge(bridge) {
      // Gives the script the names it would have as a CommonJS module. What it exports is dropped;
      // it reaches the page through `contextBridge` and the window it gets.
      const module = { exports: {} };
      const processFace = { ...setup.process, type: 'renderer', sandboxed: true, contextIsolated: true };
      bridge(load, module, module.exports, processFace, window);
    },
  };
  Object.defineProperty(globals, Symbol.for('desktop-standin'), { value: side });
}
