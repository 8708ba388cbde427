import {
  app,
  autoUpdater,
  type BrowserWindow,
  type BrowserWindowConstructorOptions,
  nativeTheme,
} from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { sendTo } from '../ipc/windows';
import { isLeaving } from '../quit/goodbyes';
import { startAgain } from '../quit/start-again';
import { getAuthToken } from '../session/session';
import { mainSettings } from '../settings/main-settings';
import { startAnewAfterCrash } from './after-crash';
import { appIcon } from './app-icon';
import { reportAttentive } from './attentive';
import { bringWithinReach, holdCompactSize, startCompact, storedBounds, storeWindowSize } from './auth-size';
import { allowCallWindow } from './call-window';
import { awaitFirstLoad, getBolmWindow } from './current';
import { guardWebviews } from './embedded-views';
import { finishAtQuit, forgetWorkOf } from './finish-at-quit';
import { maximize, show as showWindow } from './maximized';
import { openWindow, pagePreferences } from './open-window';
import { macButtons, NORMAL_MINIMUM } from './sizes';
import { attachTextContextMenu } from './text-context-menu';
import { titleBarOverlay } from './title-bar';

const buttons = process.platform === 'darwin' ? macButtons(process.getSystemVersion()) : null;
export const MAC_RAIL_WIDTH = buttons?.railWidth;

let quitting = false;
/** An update would be called off by a window that stays for a moment. */
let isForUpdate = false;
/** From now on a closed window is really gone. */
function letWindowGo(): void {
  quitting = true;
}
app.on('before-quit', ({ defaultPrevented }) => {
  if (!defaultPrevented) letWindowGo();
});
// On macOS an update closes the windows before it quits. One that can't be installed never says so.
autoUpdater.on('before-quit-for-update', () => {
  isForUpdate = true;
  letWindowGo();
});
// The host ends once no window is left, and closes only those that were there: one more would keep it for good.
app.on('browser-window-created', (_event, window) => {
  if (quitting) setImmediate(() => window.destroy());
});

let onHidden = () => {};
/** Windows only: told once, when the window is hidden for the first time instead of closed. */
export function onFirstHidden(listener: () => void): void {
  onHidden = listener;
}

// Only embedded views carry a preview's sign-in cookie; a frame inside another site's page doesn't.
const PREFERENCES = { webviewTag: true };

const painted = new WeakSet<BrowserWindow>();

export function createBolmWindow({ show = true } = {}): BrowserWindow {
  const existing = getBolmWindow();
  if (existing) return existing;

  // The quit that closed the last window hasn't ended the application.
  if (!isLeaving()) quitting = isForUpdate = false;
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
    // The colour of the rail, so nothing flashes before the page paints.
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
  startAnewAfterCrash(window);
  forgetWorkOf(window.webContents);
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
  // A quitting application closes every window, so it has to start again. After an update it does so by itself.
  if (quitting && !isForUpdate && (existing || isLeaving())) startAgain(null);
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

/** Hidden in full screen, a window leaves its black space behind on macOS. */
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
      // Prevented from within, the quitting would be called off.
      setImmediate(() => app.quit());
      return;
    }
    // The application lives on in the Dock or the notification area, and its page with it: it tells what is new.
    event.preventDefault();
    hide(window);
    if (process.platform !== 'win32') return;
    if (mainSettings.get('trayHintShown')) return;
    mainSettings.set('trayHintShown', true);
    onHidden();
  });
  if (process.platform !== 'win32') return;
  window.on('focus', () => window.flashFrame(false));
  // Not when the system only asks: the person may still stay.
  window.on('session-end', letWindowGo);
}
