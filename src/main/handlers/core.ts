/*
 * Connects the page to the main process: it hands out the configuration, passes on session
 * changes, and controls theme, badge, windows and automatic start. One call to `registerBolmIPC`
 * sets all of this up, together with the handlers for files and notifications. Callbacks given to
 * `handle` return a result, while those given to `listen` return nothing. The configuration and
 * the badge read the session's token at the moment of each call, so they follow a sign-in or
 * sign-out without being registered again.
 */
import type { Platform } from '@shared/bolm-bridge';
import { clockAhead } from '@shared/service-clock';
import { app, nativeTheme, powerMonitor, shell } from 'electron';
import { applyAutoStart, autoStartSupported, getAutoStart, setAutoStart } from '../autostart/autostart';
import { registerAttachmentReveal } from '../files/reveal';
import { registerSaveAndShare } from '../files/save-share';
import { handle, listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { registerNotifications } from '../notifications/register';
import { API_URL, WS_URL } from '../session/addresses';
import { clearSession, getAuthToken, setSession } from '../session/session';
import { updatesEnabled } from '../updates/updater';
import { attentiveNow } from '../window/attentive';
import { setAuthWindow } from '../window/auth-size';
import { getBolmWindow } from '../window/current';
import { MAC_RAIL_WIDTH } from '../window/main-window';

export function registerBolmIPC(): void {
  // A rail width of 0 is falsy, so the spread adds nothing and the field is absent, not 0.
  handle('bolm:get-config', () => ({
    apiBase: API_URL,
    wsBase: WS_URL,
    token: getAuthToken(),
    platform: process.platform as Platform,
    ...(MAC_RAIL_WIDTH && { macRailWidth: MAC_RAIL_WIDTH }),
    version: app.getVersion(),
    locale: app.getLocale(),
    clockAhead: clockAhead(),
    windowsStore: Boolean(process.windowsStore),
    autoStart: autoStartSupported(),
    updates: updatesEnabled(),
  }));
  listen('bolm:native-theme', (preference) => {
    // On macOS, the title bar is hidden, and the window's frame keeps the theme of the system.
    if (process.platform === 'darwin') return;
    // Any other value, even a missing one, falls back to the theme of the system.
    nativeTheme.themeSource = preference === 'light' || preference === 'dark' ? preference : 'system';
  });
  handle('bolm:open-external', async (url) => {
    // Other schemes, such as `file:`, are ignored without an error, so the page can't tell that
    // nothing opened.
    if (/^(https?:\/\/|mailto:)/i.test(url)) await shell.openExternal(url);
  });
  handle('bolm:is-focused', () => {
    const window = getBolmWindow();
    return window !== null && attentiveNow(window);
  });
  powerMonitor.on('resume', () => sendTo('main', 'bolm:woke-up'));
  registerSaveAndShare({ apiBase: API_URL });
  registerAttachmentReveal({ apiBase: API_URL });
  registerNotifications();
  handle('bolm:set-badge', (count) => {
    // A count that arrives after sign-out must not bring the badge back.
    app.setBadgeCount(getAuthToken() ? count : 0);
    return count;
  });
  handle('bolm:set-session', ({ token, refreshToken }) => setSession(token, refreshToken ?? null));
  handle('bolm:logout', clearSession);
  listen('bolm:auth-window', (on) => {
    const window = getBolmWindow();
    if (window) setAuthWindow(window, on);
  });
  handle('bolm:autostart-get', () => ({ enabled: getAutoStart() }));
  handle('bolm:autostart-set', ({ enabled }) => {
    // Applied first: if this throws, the setting isn't stored.
    applyAutoStart(enabled);
    setAutoStart(enabled);
    return { enabled };
  });
}
