import type { BrowserWindow, BrowserWindowConstructorOptions, WebPreferences } from 'electron';
import { isPageOf } from '../ipc/page-address';
import { adoptWindow, windowOf } from '../ipc/windows';
import { CALL_FRAME, isCallPage } from './call-page';
import { guardWebviews } from './embedded-views';
import { keepTo, openInBrowser } from './keep-to';

let opener: BrowserWindow | null = null;

export const voiceCallWindow = (): BrowserWindow | null => windowOf('call');

/** The call is the one window that the main page may open itself. */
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
  _features: string,
  webPreferences: WebPreferences,
): BrowserWindowConstructorOptions {
  return { title: 'Zavi Bolm', width: 420, height: 680, webPreferences };
}

function adoptCallWindow(window: BrowserWindow, from: BrowserWindow): void {
  adoptWindow('call', window);
  opener = from;
  window.setParentWindow(null);
  keepTo(window.webContents, (address) => isPageOf('call', address));
  guardWebviews(window);
}

export function focusVoiceCallWindow(which: 'call' | 'main'): boolean {
  const call = voiceCallWindow();
  const window = call && (which === 'call' ? call : opener);
  if (!window || window.isDestroyed()) return false;
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
  return true;
}
