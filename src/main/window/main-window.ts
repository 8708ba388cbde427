import {
  app,
  autoUpdater,
  type BrowserWindow,
  type BrowserWindowConstructorOptions,
  nativeTheme,
} from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { sendTo } from '../ipc/windows';
import { areQuitTasksRunning } from '../quit/run-at-quit';
import { startAgain } from '../quit/start-again';
import { getAuthToken } from '../session/session';
import { mainSettings } from '../settings/main-settings';
import { reloadAfterCrash } from './after-crash';
import { appIcon } from './app-icon';
import { reportAttentive } from './attentive';
import { bringWithinReach, holdCompactSize, startCompact, storedBounds, storeWindowSize } from './auth-size';
import { allowCallWindow } from './call-window';
import { awaitFirstLoad, getBolmWindow } from './current';
import { guardWebviews } from './embedded-views';
import { finishAtQuit, resetOpenWorkOnReload } from './finish-at-quit';
import { maximize, show as showWindow } from './maximized';
import { openWindow, pagePreferences } from './open-window';
import { macButtons, NORMAL_MINIMUM } from './sizes';
import { attachTextContextMenu } from './text-context-menu';
import { titleBarOverlay } from './title-bar';

const buttons = process.platform === 'darwin' ? macButtons(process.getSystemVersion()) : null;
export const MAC_RAIL_WIDTH = buttons?.railWidth;

let quitting = false;
/** Whether the application quits for an update. A window that delays its closing would cancel the update. */
let isForUpdate = false;
/** Makes closing the window really close it from now on, instead of hiding it. */
function letWindowGo(): void {
  quitting = true;
}
app.on('before-quit', ({ defaultPrevented }) => {
  if (!defaultPrevented) letWindowGo();
});
// On macOS, an update closes the windows before `before-quit`. If there is no update to install,
// `before-quit-for-update` isn't emitted.
autoUpdater.on('before-quit-for-update', () => {
  isForUpdate = true;
  letWindowGo();
});
// When quitting, Electron closes only the windows that are already open. A new one would keep the application running.
app.on('browser-window-created', (_event, window) => {
  if (quitting) setImmediate(() => window.destroy());
});

let onHidden = () => {};
/** Windows only: calls the listener when the window is hidden instead of closed for the first time. */
export function onFirstHidden(listener: () => void): void {
  onHidden = listener;
}

// Previews are shown in `<webview>` elements, because a frame inside the page wouldn't send their sign-in cookie.
const PREFERENCES = { webviewTag: true };

const painted = new WeakSet<BrowserWindow>();

export function createBolmWindow({ show = true } = {}): BrowserWindow {
  const existing = getBolmWindow();
  if (existing) return existing;

  // If the application still runs after its last window was closed, the quit was cancelled.
  if (!areQuitTasksRunning()) quitting = isForUpdate = false;
  const compact = getAuthToken() ? null : startCompact();
  const window = openWindow('main', {
    ...(compact
      ? { ...compact.bounds, resizable: false, maximizable: false, fullscreenable: false }
      : {
          ...storedBounds(),
          minWidth: NORMAL_MINIMUM.width,
          minHeight: NORMAL_MINIMUM.height,
        }),
    title: APP_DISPLAY_NAME,
    show: false,
    // The colour of the sidebar, so that nothing flashes before the page is rendered.
    backgroundColor: nativeTheme.shouldUseDarkColors ? '#24262b' : '#e3e6ec',
    icon: appIcon(),
    webPreferences: PREFERENCES,
    ...frame(),
  });
  if (compact) compact.hold(window);
  else if (mainSettings.get('bolmMaximized')) maximize(window);
  awaitFirstLoad(window);

  attachTextContextMenu(window);
  guardWebviews(window);
  allowCallWindow(window, () => pagePreferences('call', PREFERENCES));
  sendBackAndForward(window);
  holdCompactSize(window);
  reportAttentive(window);
  reloadAfterCrash(window);
  resetOpenWorkOnReload(window.webContents);
  handleClosing(window);
  window.once('ready-to-show', () => {
    painted.add(window);
    if (show) showWindow(window);
  });
  return window;
}

/** Brings the main window to the front, creating it when there is none. */
export function revealBolmWindow(): BrowserWindow {
  const existing = getBolmWindow();
  // A quitting application closes all windows, so it has to start again. After an update, it does so by itself.
  if (quitting && !isForUpdate && (existing || areQuitTasksRunning())) startAgain(null);
  const window = existing ?? createBolmWindow();
  if (window.isMinimized()) window.restore();
  const show = () => {
    if (window.isDestroyed()) return;
    bringWithinReach(window);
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

function sendBackAndForward(window: BrowserWindow): void {
  if (process.platform === 'darwin') {
    window.on('swipe', (_event, direction) => {
      if (direction === 'left') sendTo('main', 'bolm:navigate', -1, 'gesture');
      if (direction === 'right') sendTo('main', 'bolm:navigate', 1, 'gesture');
    });
    return;
  }
  window.on('app-command', (_event, command) => {
    if (command === 'browser-backward') sendTo('main', 'bolm:navigate', -1, 'command');
    if (command === 'browser-forward') sendTo('main', 'bolm:navigate', 1, 'command');
  });
}

/** Hides a window. On macOS, hiding a full-screen window directly would leave an empty black space behind. */
function hide(window: BrowserWindow): void {
  if (process.platform === 'darwin' && window.isFullScreen()) {
    window.once('leave-full-screen', () => window.hide());
    window.setFullScreen(false);
  } else window.hide();
}

function handleClosing(window: BrowserWindow): void {
  window.on('close', (event) => {
    storeWindowSize(window);
    if (quitting) {
      if (!isForUpdate && finishAtQuit()) event.preventDefault();
      return;
    }
    if (process.platform === 'linux') {
      event.preventDefault();
      // Not synchronously: the prevented close event would cancel the quit.
      setImmediate(() => app.quit());
      return;
    }
    // The application stays in the Dock or the notification area. Its page keeps running to show notifications.
    event.preventDefault();
    hide(window);
    if (process.platform !== 'win32') return;
    if (mainSettings.get('trayHintShown')) return;
    mainSettings.set('trayHintShown', true);
    onHidden();
  });
  if (process.platform !== 'win32') return;
  window.on('focus', () => window.flashFrame(false));
  // Not already on `query-session-end`, because the shutdown may still be cancelled.
  window.on('session-end', letWindowGo);
}
