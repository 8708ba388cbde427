import { app, BrowserWindow, type BrowserWindowConstructorOptions, nativeTheme } from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { sendToMain } from '../ipc/send';
import { attachTextContextMenu } from '../menus/text-context-menu';
import { titleBarOverlay } from '../menus/title-bar';
import { getAuthToken } from '../session/session';
import { mainSettings } from '../settings/main-settings';
import { appIcon } from '../tray/app-icon';
import { showTrayHint } from '../tray/tray';
import { reportAttentive } from './attentive';
import { holdCompactSize, startCompact, storedBounds, storeWindowSize } from './auth-size';
import { adoptBolmWindow, getBolmWindow } from './current';
import { maximize, show as showWindow } from './maximized';
import { guardNavigation, guardWebviews } from './navigation';
import { mainPageUrl } from './page-address';
import { macButtons, NORMAL_MINIMUM } from './sizes';
import { bolmWebPreferences } from './web-preferences';

const MISSING_FILE = -6;
const LOAD_AGAIN_MS = 500;

const buttons = process.platform === 'darwin' ? macButtons(process.getSystemVersion()) : null;
export const MAC_RAIL_WIDTH = buttons?.railWidth;

let quitting = false;
app.on('before-quit', () => {
  quitting = true;
});

const painted = new WeakSet<BrowserWindow>();

export function createBolmWindow({ show = true } = {}): BrowserWindow {
  const existing = getBolmWindow();
  if (existing) return existing;

  const compact = getAuthToken() ? null : startCompact();
  const window = new BrowserWindow({
    ...(compact
      ? { ...compact.bounds, resizable: false, maximizable: false, fullscreenable: false }
      : {
          ...storedBounds(),
          minWidth: NORMAL_MINIMUM.width,
          minHeight: NORMAL_MINIMUM.height,
        }),
    title: APP_DISPLAY_NAME,
    show: false,
    // The colour of the rail, so nothing flashes before the page paints.
    backgroundColor: nativeTheme.shouldUseDarkColors ? '#060709' : '#e3e6ec',
    icon: appIcon(),
    webPreferences: bolmWebPreferences(),
    ...frame(),
  });
  if (compact) compact.hold(window);
  else if (mainSettings.get('bolmMaximized')) maximize(window);
  adoptBolmWindow(window);

  attachTextContextMenu(window);
  guardWebviews(window);
  guardNavigation(window);
  sendBackAndForward(window);
  holdCompactSize(window);
  reportAttentive(window);
  handleClosing(window);
  window.once('ready-to-show', () => {
    painted.add(window);
    if (show) showWindow(window);
  });
  load(window);
  return window;
}

/** Brings the main window to the front, creating it when there is none. */
export function revealBolmWindow(): BrowserWindow {
  const window = getBolmWindow() ?? createBolmWindow();
  if (window.isMinimized()) window.restore();
  const show = () => {
    if (window.isDestroyed()) return;
    showWindow(window);
    window.focus();
  };
  if (!painted.has(window) && window.webContents.isLoading()) window.once('ready-to-show', show);
  else show();
  return window;
}

function frame(): BrowserWindowConstructorOptions {
  if (buttons) return { titleBarStyle: 'hidden', trafficLightPosition: buttons.position };
  if (process.platform === 'win32') return { titleBarStyle: 'hidden', titleBarOverlay: titleBarOverlay() };
  return { autoHideMenuBar: true };
}

function load(window: BrowserWindow): void {
  const page = window.webContents;
  // Failures are told by the event below.
  const open = () => void window.loadURL(mainPageUrl()).catch(() => {});
  page.on('did-fail-load', (_event, code, _description, _url, isMainFrame) => {
    // From the sources the page may still be being built.
    if (app.isPackaged || code !== MISSING_FILE || !isMainFrame) return;
    setTimeout(() => {
      if (!window.isDestroyed()) open();
    }, LOAD_AGAIN_MS);
  });
  open();
}

function sendBackAndForward(window: BrowserWindow): void {
  if (process.platform === 'darwin') {
    window.on('swipe', (_event, direction) => {
      if (direction === 'left') sendToMain('bolm:navigate', -1, 'gesture');
      if (direction === 'right') sendToMain('bolm:navigate', 1, 'gesture');
    });
    return;
  }
  window.on('app-command', (_event, command) => {
    if (command === 'browser-backward') sendToMain('bolm:navigate', -1, 'command');
    if (command === 'browser-forward') sendToMain('bolm:navigate', 1, 'command');
  });
}

function handleClosing(window: BrowserWindow): void {
  window.on('close', (event) => {
    storeWindowSize(window);
    if (process.platform !== 'win32' || quitting) return;
    // On Windows the application lives on in the notification area.
    event.preventDefault();
    window.hide();
    if (mainSettings.get('trayHintShown')) return;
    mainSettings.set('trayHintShown', true);
    showTrayHint();
  });
  if (process.platform !== 'win32') return;
  window.on('focus', () => window.flashFrame(false));
  window.on('query-session-end', () => {
    quitting = true;
  });
  window.on('session-end', () => {
    quitting = true;
  });
}
