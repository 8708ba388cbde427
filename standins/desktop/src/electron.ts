/** Replaces the module `electron` in the application process. */
export { app } from './app';
export { BrowserWindow } from './browser-window';
export { ClipboardItem, clipboard } from './clipboard';
export { dialog } from './dialog';
export { ipcMain } from './ipc-main';
export { Menu, MenuItem } from './menu';
export { nativeImage } from './native-image';
export { Notification } from './notification';
export { powerMonitor, powerSaveBlocker } from './power';
export { safeStorage } from './safe-storage';
export { screen } from './screen';
export { session } from './session';
export { shell } from './shell';
export { autoUpdater, desktopCapturer, globalShortcut, net, ShareMenu, systemPreferences } from './system';
export { nativeTheme } from './theme';
export { Tray } from './tray';
export { WebContents as webContents } from './web-contents';
