import { APP_ID } from '@shared/app-id';
import { app } from 'electron';
import { handleDeepLink, keepLink, linkFromArgv, registerScheme } from '../links/links';
import { areQuitTasksRunning } from '../quit/run-at-quit';
import { startAgain } from '../quit/start-again';
import { getBolmWindow } from '../window/current';
import { revealBolmWindow } from '../window/main-window';
import { startEverything } from './ready';

export function start(): void {
  // Windows groups notifications and taskbar buttons by this id. In a store package, it assigns the id itself.
  if (process.platform === 'win32' && !process.windowsStore)
    app.setAppUserModelId(app.isPackaged ? APP_ID : `${APP_ID}.dev`);

  if (!app.requestSingleInstanceLock()) {
    // The running instance receives the command line of this one, including a link.
    console.info('Zavi Bolm is already running.');
    app.quit();
    return;
  }

  if (process.platform !== 'darwin') keepLink(linkFromArgv(process.argv));

  app.on('second-instance', (_event, argv) => {
    const link = linkFromArgv(argv);
    if (!link) revealBolmWindow();
    else if (areQuitTasksRunning()) startAgain(link);
    else handleDeepLink(link);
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
    if (!getBolmWindow()?.isVisible()) revealBolmWindow();
  });
  void app.whenReady().then(startEverything);
  registerScheme();
}
