import { EventEmitter } from 'node:events';
import http from 'node:http';
import https from 'node:https';
import { WebSocket } from 'ws';
import { type BrowserWindow, openWindows } from './browser-window';
import type { Electron } from './face';
import { nativeImage } from './native-image';
import { screen } from './screen';
import { machine } from './settings';
import { isShortcut, type KeyInput } from './shortcut-keys';

/** The permissions that the person has given in the system's privacy settings. */
export const permissions = {
  microphone: 'granted',
  camera: 'granted',
  screen: 'granted',
  accessibility: true,
} as { microphone: MediaAccess; camera: MediaAccess; screen: MediaAccess; accessibility: boolean };
type MediaAccess = ReturnType<Electron.SystemPreferences['getMediaAccessStatus']>;

type WorkspaceListener = Parameters<Electron.SystemPreferences['subscribeWorkspaceNotification']>[1];
const workspace = new EventEmitter();
/** Simulates another program coming to the front. */
export const turnToOther = () => workspace.emit('NSWorkspaceDidActivateApplicationNotification');

export const systemPreferences = Object.assign(new EventEmitter(), {
  getMediaAccessStatus: (kind: 'microphone' | 'camera' | 'screen') => permissions[kind],
  askForMediaAccess: async (kind: 'microphone' | 'camera') => {
    if (permissions[kind] === 'not-determined') permissions[kind] = 'granted';
    return permissions[kind] === 'granted';
  },
  isTrustedAccessibilityClient: (_prompt: boolean) => permissions.accessibility,
  getAccentColor: () => '0078d7ff',
  getColor: () => '#ffffff',
  getEffectiveAppearance: () => machine.colorScheme,
  getUserDefault: () => undefined as never,
  getAnimationSettings: () => ({
    shouldRenderRichAnimation: !machine.reducedMotion,
    scrollAnimationsEnabledBySystem: !machine.reducedMotion,
    prefersReducedMotion: machine.reducedMotion,
    prefersAnimatedImagesStartPaused: false,
  }),
  canPromptTouchID: () => false,
  subscribeNotification: () => 0,
  unsubscribeNotification: () => {},
  subscribeWorkspaceNotification(event: string | null, hear: WorkspaceListener) {
    if (event) workspace.on(event, () => hear(event, {}, ''));
    return 0;
  },
});

/** Installs nothing. Tests emit its events. */
export const autoUpdater = new EventEmitter();

const shortcuts = new Map<string, () => void>();
export const globalShortcut = {
  register: (keys: string, act: () => void) => {
    if (shortcuts.has(keys)) return false;
    shortcuts.set(keys, act);
    return true;
  },
  registerAll: (list: string[], act: () => void) =>
    list.forEach((keys) => void globalShortcut.register(keys, act)),
  isRegistered: (keys: string) => shortcuts.has(keys),
  unregister: (keys: string) => void shortcuts.delete(keys),
  unregisterAll: () => shortcuts.clear(),
};
/** Simulates a key press outside the application. Returns whether a global shortcut was registered for it. */
export function pressEverywhere(input: KeyInput): boolean {
  const found = [...shortcuts].find(([keys]) => isShortcut(keys, input));
  found?.[1]();
  return found !== undefined;
}

export const net = {
  /** Supports only options with a separate protocol, host and path, as the update library uses them, and no URL. */
  request: (options: Electron.ClientRequestConstructorOptions) =>
    (options.protocol === 'http:' ? http : https).request(
      options as http.RequestOptions,
    ) as unknown as Electron.ClientRequest,
  fetch: (input: string | Request, init?: RequestInit) => fetch(input, init),
  get WebSocket() {
    return WebSocket as unknown as Electron.Net['WebSocket'];
  },
  isOnline: () => true,
  get online() {
    return true;
  },
};

/** The items that the application has offered to share, oldest first. */
export const shared: Electron.SharingItem[] = [];
export class ShareMenu extends EventEmitter {
  #item: Electron.SharingItem;
  constructor(item: Electron.SharingItem) {
    super();
    this.#item = item;
  }
  popup = (_options?: Electron.PopupOptions) => void shared.push(this.#item);
  closePopup = () => {};
}

/** Whether screenshots include the window. Since version 15, macOS ignores content protection. */
const isPictured = (window: BrowserWindow) =>
  window.isVisible() &&
  window.getOpacity() > 0 &&
  (process.platform === 'darwin' || !window.isContentProtected());

/** Returns a screenshot of the last opened visible window for every display. */
export const desktopCapturer = {
  getSources: async ({ types, thumbnailSize = { width: 150, height: 150 } }: Electron.SourcesOptions) => {
    const windows = openWindows().filter(isPictured);
    const top = windows.at(-1);
    const picture = top ? await top.capturePage() : nativeImage.createEmpty();
    const thumbnail =
      thumbnailSize.width && !picture.isEmpty() ? picture.resize({ width: thumbnailSize.width }) : picture;
    const screens = screen.getAllDisplays().map((display) => ({
      id: `screen:${display.id}:0`,
      name: display.label,
      display_id: `${display.id}`,
      thumbnail,
      appIcon: nativeImage.createEmpty(),
    }));
    return types.includes('screen') ? screens : [];
  },
};
