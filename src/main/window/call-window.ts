import { CALL_FRAME, CALL_MIN, callSize, isCallPage, parseCallFeatures } from '@shared/voice/call-window';
import type { BrowserWindow, BrowserWindowConstructorOptions, WebPreferences } from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { isPageOf } from '../ipc/page-address';
import { adoptWindow, windowOf } from '../ipc/windows';
import { guardWebviews } from './embedded-views';
import { openInBrowser, restrictNavigation } from './restrict-navigation';
import { macButtons } from './sizes';

/** The maximum height of a call's window: taller than any screen, because 0 wouldn't mean "no limit" here. */
const ANY_HEIGHT = 30_000;

let opener: BrowserWindow | null = null;

export const voiceCallWindow = (): BrowserWindow | null => windowOf('call');

/** Returns the window whose page runs the current call, or null. */
export const voiceCallOpener = (): BrowserWindow | null =>
  voiceCallWindow() && opener && !opener.isDestroyed() ? opener : null;

/** Lets the main page open the window of a call itself, but no other windows. */
export function allowCallWindow(main: BrowserWindow, preferences: () => WebPreferences): void {
  const page = main.webContents;
  page.setWindowOpenHandler(({ url, frameName, features }) => {
    if (frameName === CALL_FRAME && isCallPage(url, page.getURL())) {
      return { action: 'allow', overrideBrowserWindowOptions: callWindowOptions(features, preferences()) };
    }
    openInBrowser(url);
    return { action: 'deny' };
  });
  page.on('did-create-window', (child, { frameName }) => {
    if (frameName === CALL_FRAME) adoptCallWindow(child, main);
  });
}

function callWindowOptions(
  features: string,
  webPreferences: WebPreferences,
): BrowserWindowConstructorOptions {
  const { width, height, background } = parseCallFeatures(features);
  return {
    title: APP_DISPLAY_NAME,
    width,
    height,
    minWidth: CALL_MIN.width,
    minHeight: CALL_MIN.height,
    maxWidth: width,
    fullscreenable: false,
    acceptFirstMouse: true,
    ...(background && { backgroundColor: background }),
    ...(process.platform === 'darwin'
      ? {
          titleBarStyle: 'hiddenInset',
          trafficLightPosition: macButtons(process.getSystemVersion()).inCall,
        }
      : { autoHideMenuBar: true }),
    webPreferences,
  };
}

function adoptCallWindow(window: BrowserWindow, from: BrowserWindow): void {
  adoptWindow('call', window);
  const closeCall = () => window.destroy();
  opener = from;
  // Without a parent, the window gets its own entry in the task bar.
  window.setParentWindow(null);
  restrictNavigation(window.webContents, (address) => isPageOf('call', address));
  guardWebviews(window);
  // The main page runs the call, so its window closes if that page crashes.
  from.webContents.once('render-process-gone', closeCall);
  // The main page records and plays the sound of the call, even while it isn't visible.
  from.webContents.setBackgroundThrottling(false);
  window.once('closed', () => {
    if (!from.isDestroyed()) from.webContents.off('render-process-gone', closeCall);
    if (!voiceCallWindow() && !from.isDestroyed()) from.webContents.setBackgroundThrottling(true);
  });
}

/** Resizes the call's window for one agent or for several. Returns false if there is no call. */
export function sizeVoiceCallWindow(wide: boolean): boolean {
  const window = voiceCallWindow();
  if (!window) return false;
  const wanted = callSize(wide);
  const { width, height } = window.getBounds();
  window.setMaximumSize(wanted.width, ANY_HEIGHT);
  if (width !== wanted.width) window.setSize(wanted.width, Math.max(height, wanted.height), true);
  return true;
}

export function focusVoiceCallWindow(which: 'call' | 'main'): boolean {
  const window = which === 'call' ? voiceCallWindow() : voiceCallOpener();
  if (!window) return false;
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
  return true;
}
