import { registerCursorsIPC } from 'computer-use/cursors';
import * as deviceLink from 'computer-use/device-link';
import { registerDeviceIPC } from 'computer-use/device-settings';
import { registerIslandIPC } from 'computer-use/island';
import { registerOverlayIPC } from 'computer-use/overlay';
import { registerScreenUiIPC } from 'computer-use/screen-ui';
import { configureBolmOs } from 'computer-use/setup';
import { app } from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { launchedAtLogin, restoreAutoStart } from '../autostart/autostart';
import { registerDevicePageIPC } from '../device-page/device-page';
import { registerClipboardFiles } from '../files/clipboard-files';
import { autoSaveAllowed, safeUploadPath, savedDeviceKind } from '../files/download-rules';
import { registerDownloads, saveToDownloads } from '../files/downloads';
import { registerAttachmentPreview } from '../files/preview';
import { registerAccountDeleted } from '../handlers/account-deleted';
import { registerBolmIPC } from '../handlers/core';
import { registerTourIPC } from '../handlers/tour';
import { mcpLocalAuthChanged, registerMcpLocalIPC } from '../integrations/mcp-local';
import { onePasswordAuthChanged, registerOnePasswordIPC } from '../integrations/one-password';
import { handle, listen } from '../ipc/door';
import { sendTo, sendToWindow } from '../ipc/windows';
import { handleDeepLink, takePendingLink } from '../links/links';
import { registerRendererLog } from '../log/renderer-log';
import { installAppMenu } from '../menus/app-menu';
import { registerTitleBar } from '../menus/title-bar';
import { runAtQuit } from '../quit/run-at-quit';
import { API_URL, WS_URL } from '../session/addresses';
import { followServiceClock } from '../session/service-clock';
import {
  getAuthToken,
  getPerson,
  migrateSessionTokens,
  onAuthChanged,
  onPersonKnown,
  requestPersonId,
  whenPersonKnown,
} from '../session/session';
import { onReadLate, settingsFile } from '../settings/settings-file';
import { isEnglish } from '../texts/t';
import { initSeasonalIcon } from '../tray/seasonal-icon';
import { createTray } from '../tray/tray';
import { initUpdater } from '../updates/updater';
import { catDodge, initTalk } from '../voice/talk';
import { registerVoiceIPC } from '../voice/voice';
import { askAboutEditsAtQuit } from '../window/ask-at-quit';
import { askInMain, registerLongApprovals } from '../window/ask-in-main';
import { firstPageLoad, getBolmWindow } from '../window/current';
import { trackOpenWork } from '../window/finish-at-quit';
import { createBolmWindow, revealBolmWindow } from '../window/main-window';
import { openInMain } from '../window/open-in-main';
import { openWindow } from '../window/open-window';
import { clearSignsOfPerson } from './clear-signs';
import { runDemos } from './demos';
import { flushPageStorage } from './page-storage';

/**
 * Starts all parts in one synchronous pass once Electron is ready. Each step may rely on those before it: tokens are
 * encrypted before anything reads them, and all IPC handlers exist before the window whose page uses them.
 */
export function startEverything(): void {
  const apiBase = API_URL;
  if (process.platform === 'darwin') app.setAboutPanelOptions({ applicationName: APP_DISPLAY_NAME });
  migrateSessionTokens();
  requestPersonId();
  registerBolmIPC();
  followServiceClock();
  configureBolmOs({
    host: {
      apiUrl: API_URL,
      wsUrl: WS_URL,
      getToken: getAuthToken,
      getPerson,
      whenPersonKnown,
      getBolmWindow,
      revealBolm: revealBolmWindow,
      openInMain,
      askInMain,
      openWindow,
      sendTo,
      sendToWindow,
      handle,
      listen,
      runAtQuit,
    },
    settingsFile,
    isEnglish,
    saveToDownloads,
    autoSaveAllowed,
    savedDeviceKind,
    safeUploadPath,
    catDodge,
  });
  registerLongApprovals();
  registerDeviceIPC();
  registerOverlayIPC();
  registerIslandIPC();
  registerScreenUiIPC();
  registerCursorsIPC();
  registerVoiceIPC();
  registerRendererLog();
  registerAttachmentPreview({ apiBase, getWindow: getBolmWindow });
  registerClipboardFiles();
  registerTourIPC();
  registerAccountDeleted();
  registerDownloads({ apiBase });
  initUpdater();
  installAppMenu();
  registerTitleBar();
  registerDevicePageIPC();
  try {
    restoreAutoStart();
  } catch (error) {
    console.warn('[Bolm] Start at login:', error);
  }
  flushPageStorage();
  trackOpenWork();
  askAboutEditsAtQuit();
  createBolmWindow({ show: !launchedAtLogin() });
  createTray();
  initSeasonalIcon(getBolmWindow);
  if (!app.isPackaged) runDemos(process.env);
  initTalk();
  deviceLink.initDevice();
  // The listeners are notified of a new sign-in in this order.
  onAuthChanged(deviceLink.onAuthChanged);
  onPersonKnown(deviceLink.onPersonKnown);
  onReadLate(deviceLink.onPersonKnown);
  registerOnePasswordIPC();
  onAuthChanged(onePasswordAuthChanged);
  registerMcpLocalIPC();
  onAuthChanged(mcpLocalAuthChanged);
  onAuthChanged(clearSignsOfPerson);

  const link = takePendingLink();
  if (link) void firstPageLoad().then(() => handleDeepLink(link));
}
