import { EventEmitter } from 'node:events';
import { BrowserWindow, openWindows, pagesEnded, windowEvents } from './browser-window';
import { closeChromium } from './chromium';
import { type Electron, hostEvent } from './face';
import { nativeImage } from './native-image';
import { appName, appPath, manifest, paths } from './paths';
import { program } from './program';
import { machine } from './settings';
import { SingleInstance } from './single-instance';

type PathName = Parameters<Electron.App['getPath']>[0];

/** The application's settings in the system: protocols, login item, badge and so on. Tests read them. */
export const toldSystem = {
  protocols: new Set<string>(),
  /** `enabled` is the person's own switch in the Task Manager of Windows. */
  loginItem: { openAtLogin: false, args: [] as string[], enabled: true },
  userModelId: '',
  badge: 0,
  aboutPanelShown: 0,
  relaunch: undefined as Electron.RelaunchOptions | undefined,
  dock: {
    visible: true,
    badge: '',
    bounces: 0,
    icon: undefined as unknown,
    menu: null as Electron.Menu | null,
  },
};

class App extends EventEmitter {
  #ready = false;
  #whenReady: Promise<void>;
  /**
   * Moves from 'no' through 'closing' to 'done', and back to 'no' if a window refuses to close or
   * a listener prevents 'will-quit'.
   */
  #quitting: 'no' | 'closing' | 'done' = 'no';
  #about: Electron.AboutPanelOptionsOptions = {};
  #instance = new SingleInstance((argv, folder, data) =>
    this.emit('second-instance', hostEvent({}), argv, folder, data),
  );
  /**
   * Switches are read from the command line of the process alone, so one added with `appendSwitch`
   * isn't found by `hasSwitch`.
   */
  readonly commandLine = {
    appendSwitch: (_name: string, _value?: string) => {},
    appendArgument: (_value: string) => {},
    // Matches the whole name, with or without a value: 'lang' finds --lang and --lang=de, but not
    // --language.
    hasSwitch: (name: string) =>
      process.argv.some((arg) => arg === `--${name}` || arg.startsWith(`--${name}=`)),
    // The 3 stands for the two dashes and the equals sign: for 'lang', --lang=de is cut after 7
    // characters and gives 'de'.
    getSwitchValue: (name: string) =>
      process.argv.find((arg) => arg.startsWith(`--${name}=`))?.slice(name.length + 3) ?? '',
    removeSwitch: (_name: string) => {},
  };
  accessibilitySupportEnabled = false;
  applicationMenu: Electron.Menu | null = null;
  userAgentFallback = '';

  constructor() {
    super();
    // Become ready a moment later, so that the application's main script can add its listeners first.
    this.#whenReady = new Promise((done) =>
      setImmediate(() => {
        // Set before the events, so that a listener for 'ready' already sees `isReady` return
        // true. The promise resolves after the listeners have run.
        this.#ready = true;
        this.emit('will-finish-launching');
        this.emit('ready', hostEvent({}), {});
        done();
      }),
    );
    windowEvents.on('created', (window) => {
      this.emit('browser-window-created', hostEvent({}), window);
      this.emit('web-contents-created', hostEvent({}), window.webContents);
    });
    windowEvents.on('focus', (window) => this.emit('browser-window-focus', hostEvent({}), window));
    windowEvents.on('blur', (window) => this.emit('browser-window-blur', hostEvent({}), window));
    // One refusal calls off the whole quit, so a later `quit` starts afresh with 'before-quit'.
    windowEvents.on('close-refused', () => {
      if (this.#quitting === 'closing') this.#quitting = 'no';
    });
    windowEvents.on('closed', () => {
      if (openWindows().length > 0) return;
      // The last window has closed. During a quit this is the step that carries on to 'will-quit'.
      // Otherwise `emit` returns false if nobody listens for 'window-all-closed', and the
      // application quits by default; a listener keeps it running.
      if (this.#quitting === 'closing') this.#leave(0);
      else if (this.#quitting === 'no' && !this.emit('window-all-closed')) this.quit();
    });
  }

  whenReady = () => this.#whenReady;
  isReady = () => this.#ready;

  /**
   * Returns before the quit is complete if windows close later; the 'closed' listener then
   * finishes it. Calls during a running quit do nothing.
   */
  quit(): void {
    if (this.#quitting !== 'no') return;
    const event = hostEvent({});
    this.emit('before-quit', event);
    // The state is still 'no' here, so a prevented quit leaves nothing to undo.
    if (event.defaultPrevented) return;
    this.#quitting = 'closing';
    const windows = openWindows();
    // Without windows no 'closed' event will come, so the next step has to be taken here.
    if (windows.length === 0) this.#leave(0);
    for (const window of windows) {
      // If a window refuses to close, the application doesn't quit, and the remaining windows stay open.
      if ((this.#quitting as string) !== 'closing') return;
      window.close();
    }
  }

  /**
   * Destroys the windows without asking them and doesn't emit 'before-quit'.
   */
  exit(code = 0): void {
    this.#quitting = 'closing';
    for (const window of openWindows()) window.destroy();
    // If destroying the last window has already led to `#finish` through the 'closed' listener, a
    // second run would emit 'quit' twice.
    if ((this.#quitting as string) !== 'done') this.#finish(code);
  }

  /**
   * The last point at which a listener can stop the quit. The windows are already closed then, and
   * the application runs on without them.
   */
  #leave(code: number): void {
    const event = hostEvent({});
    this.emit('will-quit', event);
    if (event.defaultPrevented) this.#quitting = 'no';
    else this.#finish(code);
  }

  #finish(code: number): void {
    this.#quitting = 'done';
    this.emit('quit', hostEvent({}), code);
    // The lock is released before the wait for the browser, which can take up to 15 seconds.
    this.#instance.release();
    // A browser that hangs must not keep the process running.
    const late = new Promise((done) => setTimeout(done, 15_000).unref());
    // Chromium is closed only after the pages have ended. The process exits with the code once
    // that is done or the time is up, whichever comes first.
    void Promise.race([pagesEnded().then(closeChromium), late]).then(() => program.exit(code));
  }

  /**
   * Only records the options for tests to read; nothing is started again here.
   */
  relaunch(options: Electron.RelaunchOptions = {}): void {
    toldSystem.relaunch = options;
  }

  requestSingleInstanceLock = (data?: Record<string, unknown>) => this.#instance.request(data);
  hasSingleInstanceLock = () => this.#instance.held;
  releaseSingleInstanceLock = () => this.#instance.release();

  getAppPath = () => appPath;
  getPath = (name: PathName) => paths.get(name);
  setPath = (name: string, path: string) => paths.set(name, path);
  /**
   * Without a path the present folder for logs stays as it is.
   */
  setAppLogsPath = (path?: string) => path && paths.set('logs', path);
  getName = () => appName.value;
  setName = (name: string) => {
    appName.value = name;
  };
  get name() {
    return appName.value;
  }
  set name(name: string) {
    appName.value = name;
  }
  getVersion = () => manifest.version ?? '0.0.0';
  get isPackaged() {
    return program.isPackaged;
  }
  getLocale = () => machine.locale;
  getSystemLocale = () => machine.locale;
  /**
   * The part after the first hyphen: 'de-DE' gives 'DE', and a plain 'de' gives an empty string.
   */
  getLocaleCountryCode = () => machine.locale.split('-')[1] ?? '';
  getPreferredSystemLanguages = () => [machine.locale];

  setAsDefaultProtocolClient = (protocol: string, _path?: string, _args?: string[]) => {
    toldSystem.protocols.add(protocol);
    return true;
  };
  removeAsDefaultProtocolClient = (protocol: string) => toldSystem.protocols.delete(protocol);
  isDefaultProtocolClient = (protocol: string) => toldSystem.protocols.has(protocol);
  /**
   * Takes a whole URL and looks up the part before the first colon, so 'mailto:x' is looked up as
   * 'mailto'.
   */
  getApplicationNameForProtocol = (url: string) =>
    toldSystem.protocols.has(url.split(':')[0] ?? '') ? appName.value : '';

  /**
   * Replaces the whole record: a field that is left out returns to its default and doesn't keep
   * its earlier value.
   */
  setLoginItemSettings = ({ openAtLogin = false, args = [], enabled = true }: Electron.Settings) => {
    toldSystem.loginItem = { openAtLogin, args, enabled };
  };
  /**
   * Arguments are compared as text joined by commas, so their order matters. `status` ignores the
   * person's own switch; only `executableWillLaunchAtLogin` takes it into account.
   */
  getLoginItemSettings = ({ args = [] }: Electron.LoginItemSettingsOptions = {}) => ({
    // Windows only finds the login item if it is requested with the arguments that it was set with.
    openAtLogin:
      toldSystem.loginItem.openAtLogin &&
      (process.platform !== 'win32' || `${args}` === `${toldSystem.loginItem.args}`),
    wasOpenedAtLogin: process.env.BOLM_STANDIN_OPENED_AT_LOGIN === '1',
    wasOpenedAsHidden: false,
    restoreState: false,
    status: toldSystem.loginItem.openAtLogin ? ('enabled' as const) : ('not-registered' as const),
    executableWillLaunchAtLogin: toldSystem.loginItem.openAtLogin && toldSystem.loginItem.enabled,
    launchItems: [],
  });

  setAppUserModelId = (id: string) => {
    toldSystem.userModelId = id;
  };
  setBadgeCount = (count = 0) => {
    toldSystem.badge = count;
    return true;
  };
  getBadgeCount = () => toldSystem.badge;
  get badgeCount() {
    return toldSystem.badge;
  }
  set badgeCount(count: number) {
    toldSystem.badge = count;
  }

  setAboutPanelOptions = (options: Electron.AboutPanelOptionsOptions) => {
    this.#about = options;
  };
  /**
   * The panel is a line on the console. Name and version fall back to the application's own if the
   * options lack them.
   */
  showAboutPanel = () => {
    toldSystem.aboutPanelShown += 1;
    console.info(
      `About: ${this.#about.applicationName ?? appName.value} ${this.#about.applicationVersion ?? this.getVersion()}`,
    );
  };

  focus = (_options?: Electron.FocusOptions) => openWindows().at(-1)?.focus();
  hide = () => openWindows().forEach((window) => void window.hide());
  /**
   * Shows the windows without giving them the focus, unlike `focus`, which picks the last open
   * window.
   */
  show = () => openWindows().forEach((window) => void window.showInactive());
  /**
   * Also true when no window is open.
   */
  isHidden = () => openWindows().every((window) => !window.isVisible());
  isActive = () => BrowserWindow.getFocusedWindow() !== null;
  setActivationPolicy = (_policy: string) => {};
  disableHardwareAcceleration = () => {};
  enableSandbox = () => {};
  isEmojiPanelSupported = () => false;
  showEmojiPanel = () => {};
  addRecentDocument = (_path: string) => {};
  clearRecentDocuments = () => {};
  setUserTasks = (_tasks: Electron.Task[]) => true;
  setJumpList = (_categories: Electron.JumpListCategory[] | null) => 'ok' as const;
  isInApplicationsFolder = () => true;
  runningUnderARM64Translation = false;
  getAppMetrics = () => [];
  getGPUFeatureStatus = () => ({}) as Electron.GPUFeatureStatus;
  getFileIcon = async () => nativeImage.createEmpty();

  /** As in Electron, this only exists on macOS. */
  get dock() {
    if (process.platform !== 'darwin') return undefined;
    // Each read of `dock` builds a new object, but the state lives in `toldSystem`, so all of them
    // agree.
    const dock = toldSystem.dock;
    return {
      // Returns the new count, so the first bounce gives 1.
      bounce: () => ++dock.bounces,
      cancelBounce: () => {},
      setBadge: (text: string) => {
        dock.badge = text;
      },
      getBadge: () => dock.badge,
      hide: () => {
        dock.visible = false;
      },
      show: async () => {
        dock.visible = true;
      },
      isVisible: () => dock.visible,
      setIcon: (icon: unknown) => {
        dock.icon = icon;
      },
      setMenu: (menu: Electron.Menu) => {
        dock.menu = menu;
      },
      getMenu: () => dock.menu,
    };
  }
}

/**
 * Created on import, which connects the window events and schedules 'ready' for a later turn of
 * the event loop.
 */
export const app = new App();
