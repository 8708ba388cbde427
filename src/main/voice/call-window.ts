/*
 * Remembers the window of a voice call and the window that opened it, so that either can be
 * brought to the front. Both references stay set after closing, so they are read through alive,
 * which turns a destroyed window into null.
 */
import type { BrowserWindow, BrowserWindowConstructorOptions, WebPreferences } from 'electron';

let call: BrowserWindow | null = null;
let opener: BrowserWindow | null = null;

const alive = (window: BrowserWindow | null) => (window && !window.isDestroyed() ? window : null);

export const voiceCallWindow = (): BrowserWindow | null => alive(call);

export function callWindowOptions(
  _features: string,
  webPreferences: WebPreferences,
): BrowserWindowConstructorOptions {
  return { title: 'Zavi Bolm', width: 420, height: 680, webPreferences };
}

export function adoptCallWindow(window: BrowserWindow, from: BrowserWindow): void {
  call = window;
  opener = from;
  // Detaches the call from its opener, so that it is an independent window.
  window.setParentWindow(null);
  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }));
  window.webContents.on('will-navigate', (event) => event.preventDefault());
}

export function focusVoiceCallWindow(which: 'call' | 'main'): boolean {
  // Even the main window is focused only while a call window exists.
  const window = voiceCallWindow() && (which === 'call' ? voiceCallWindow() : alive(opener));
  if (!window) return false;
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
  return true;
}
