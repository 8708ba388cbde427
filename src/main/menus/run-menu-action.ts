/*
 * Carries out the actions of the menus and the tray. Keys that the main page handles are replayed
 * there as input, some other actions are sent to it as messages, and the rest act directly on
 * windows, the clipboard or the browser. Actions that depend on a window look at the focused one,
 * and each case decides for itself whether the main window stands in when there is none.
 */
import { BOLM_SITE } from '@shared/agent-picture';
import { app, type BaseWindow, BrowserWindow, clipboard, shell } from 'electron';
import { diagnosticsText } from '../device-page/device-page';
import { sendTo } from '../ipc/windows';
import { isEnglish } from '../texts/t';
import { checkForUpdates, installUpdate } from '../updates/updater';
import { askAboutEdits } from '../window/ask-at-quit';
import { focusVoiceCallWindow, voiceCallWindow } from '../window/call-window';
import { firstPageLoad, getBolmWindow } from '../window/current';
import { revealBolmWindow } from '../window/main-window';
import { pressEvent } from './accelerators';
import type { MenuAction, MenuItem } from './menu-model';
import { pageKey } from './press';

/** Runs the action of a menu entry. The tray passes neither an entry nor a focused window. */
export function runMenuAction(
  action: MenuAction,
  node?: MenuItem,
  focused?: BaseWindow | null,
  platform: string = process.platform,
): void {
  const mac = platform === 'darwin';
  switch (action) {
    case 'settings':
    case 'new-agent':
    case 'org-switch':
    case 'search':
    case 'jump':
    case 'dictate':
      // Without an entry, the key comes from `pageKey`. The `!` relies on it knowing all six
      // actions above, so another action added here needs a key there.
      void pressInPage(node?.accel ?? pageKey(action, mac)!, mac);
      break;
    case 'updates':
      void checkForUpdates();
      break;
    case 'install-update':
      // Passed on instead of called, so the installation doesn't start before `askAboutEdits` runs
      // it.
      askAboutEdits(installUpdate);
      break;
    case 'back':
    case 'forward':
      // With no focused window, as from the tray, the main page navigates. With a different window
      // in front, nothing happens, so the shortcut can't move a page in the background.
      if (!focused || focused === getBolmWindow()) {
        sendTo('main', 'bolm:navigate', action === 'back' ? -1 : 1, 'menu');
      }
      break;
    case 'font-up':
    case 'font-up-alt':
      stepFont(1);
      break;
    case 'font-down':
      stepFont(-1);
      break;
    case 'font-reset':
      stepFont(0);
      break;
    case 'reload':
      // The main page renders the content of the call's window. Reloading that window would end the call.
      if (!(focused instanceof BrowserWindow) || focused === voiceCallWindow()) break;
      if (focused === getBolmWindow()) askAboutEdits(() => focused.reload());
      else focused.reload();
      break;
    case 'dev-tools': {
      // Unlike Reload, this falls back to the main window if none is focused.
      const window = focused instanceof BrowserWindow ? focused : getBolmWindow();
      window?.webContents.toggleDevTools();
      break;
    }
    case 'tour':
      sendTo('main', 'bolm:tour-start');
      break;
    case 'close':
      // On macOS, the menu entry uses the role instead, so this serves the entry of the other
      // systems.
      (focused ?? getBolmWindow())?.close();
      break;
    case 'open':
    case 'main-window':
      revealBolmWindow();
      break;
    case 'call-window':
      focusVoiceCallWindow('call');
      break;
    case 'help':
      openSitePage('/docs');
      break;
    case 'privacy':
      openSitePage('/legal/privacy');
      break;
    case 'diagnostics':
      void copyDiagnostics();
      break;
    case 'quit':
      app.quit();
  }
}

/** Sends a key press to the main page, which handles these keys itself. */
async function pressInPage(accel: string, mac: boolean): Promise<void> {
  const window = revealBolmWindow();
  // A page that is still loading may not listen for keys yet, and the press would be lost.
  await firstPageLoad();
  // The window can be closed during the wait, and using its contents afterwards would throw.
  if (window.isDestroyed()) return;
  const page = window.webContents;
  // The key press is meant for the page, so the page takes the focus before the input is sent.
  page.focus();
  const key = pressEvent(accel, mac);
  // Press and release are sent as a pair, as from a keyboard. On a Mac, `CmdOrCtrl+,` arrives as
  // ',' with 'meta'.
  page.sendInputEvent({ type: 'keyDown', ...key });
  page.sendInputEvent({ type: 'keyUp', ...key });
}

/**
 * 1 and -1 enlarge and reduce the font, 0 resets it.
 */
function stepFont(step: -1 | 0 | 1): void {
  // Clears any other zoom. The page then sets its own, to match the new font size.
  getBolmWindow()?.webContents.setZoomLevel(0);
  sendTo('main', 'bolm:font-step', step);
}

/**
 * English pages have no prefix, any other language leads to the German ones: '/docs' becomes
 * '/de/docs'. If the browser can't be opened, nothing is reported.
 */
const openSitePage = (path: string) =>
  void shell.openExternal(`${BOLM_SITE}${isEnglish() ? '' : '/de'}${path}`).catch(() => {});

async function copyDiagnostics(): Promise<void> {
  // Covers both gathering and copying the text. The caller doesn't wait for the result, so an
  // error that escaped would become an unhandled rejection.
  try {
    await clipboard.writeText(await diagnosticsText());
  } catch (failure) {
    console.warn('[Bolm] Diagnose:', failure);
  }
}
