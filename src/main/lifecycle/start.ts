import { app, BrowserWindow } from 'electron';
import { handleDeepLink, keepLink, linkFromArgv, registerScheme } from '../links/links';
import { getBolmWindow } from '../window/current';
import { revealBolmWindow } from '../window/main-window';
import { startEverything } from './ready';

/** The same identifier as the installer's, so that notifications and the taskbar group under the application. */
const APP_USER_MODEL_ID = 'example.zavi.bolm';

export function start(): void {
  // In a store package Windows assigns the identifier.
  if (process.platform === 'win32' && !process.windowsStore) app.setAppUserModelId(APP_USER_MODEL_ID);

  if (!app.requestSingleInstanceLock()) {
    // The running instance receives this one's command line, link included.
    app.quit();
    return;
  }

  if (process.platform !== 'darwin') keepLink(linkFromArgv(process.argv));

  app.on('second-instance', (_event, argv) => {
    const link = linkFromArgv(argv);
    if (link) handleDeepLink(link);
    else revealBolmWindow();
  });
  app.on('open-url', (event, link) => {
    event.preventDefault();
    if (app.isReady()) handleDeepLink(link);
    else keepLink(link);
  });
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit();
  });
  app.on('activate', () => {
    if (BrowserWindow.getAllWindows().length === 0 || !getBolmWindow()?.isVisible()) revealBolmWindow();
  });
  void app.whenReady().then(startEverything);
  registerScheme();
}
