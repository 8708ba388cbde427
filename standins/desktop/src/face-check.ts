/**
 * Compares the stand-in's types with Electron's: members that both have must be compatible. If one isn't, a type error
 * in `Checked` names it.
 */
import type { EventEmitter } from 'node:events';
import type * as Standin from './electron';
import type { Electron } from './face';
import type { NativeImage } from './native-image';
import type { StandInSession } from './session';

/**
 * The names that both types have, without the methods of EventEmitter and the names in `Own`. A
 * member that only one side has is not compared, so this check doesn't reveal missing members.
 */
type Shared<Ours, Real, Own> = Exclude<keyof Ours & keyof Real, keyof EventEmitter | Own>;
/** Lists incompatible members. `Own` excludes members that return the stand-in's own classes, which are incomplete. */
type Drift<Ours, Real, Own = never> = {
  /**
   * Maps a compatible member to never and any other to its own name. Looking up all names then
   * gives a union in which only the incompatible ones remain, because never disappears from
   * unions.
   */
  [Name in Shared<Ours, Real, Own>]: Ours[Name] extends Real[Name] ? never : Name;
}[Shared<Ours, Real, Own>];
/**
 * Accepts only never. If `getBounds` were incompatible, Drift would give 'getBounds', which breaks
 * this constraint and so appears in the error.
 */
type None<Names extends never> = Names;

/**
 * Objects are compared through typeof, while classes are mostly compared by their instances.
 * Something new in the module is checked only after it gets an entry here.
 */
export type Checked = [
  None<Drift<typeof Standin.app, Electron.App, 'dock'>>,
  None<Drift<Standin.BrowserWindow, Electron.BrowserWindow>>,
  None<Drift<Standin.webContents, Electron.WebContents, 'session'>>,
  None<Drift<typeof Standin.ipcMain, Electron.IpcMain>>,
  None<Drift<typeof Standin.clipboard, Electron.Clipboard, 'read' | 'write' | 'selection'>>,
  None<Drift<typeof Standin.dialog, Electron.Dialog>>,
  None<Drift<Standin.Menu, Electron.Menu, 'items' | 'append' | 'insert' | 'getMenuItemById'>>,
  None<Drift<Standin.MenuItem, Electron.MenuItem, 'menu' | 'submenu' | 'click' | 'role'>>,
  None<Drift<Standin.Tray, Electron.Tray>>,
  None<Drift<Standin.Notification, Electron.Notification>>,
  None<Drift<typeof Standin.nativeImage, typeof Electron.nativeImage>>,
  None<Drift<NativeImage, Electron.NativeImage>>,
  None<Drift<typeof Standin.nativeTheme, Electron.NativeTheme>>,
  None<Drift<typeof Standin.screen, Electron.Screen>>,
  None<Drift<typeof Standin.shell, Electron.Shell>>,
  None<Drift<typeof Standin.safeStorage, Electron.SafeStorage>>,
  None<Drift<StandInSession, Electron.Session, 'cookies' | 'webRequest'>>,
  None<Drift<typeof Standin.powerMonitor, Electron.PowerMonitor>>,
  None<Drift<typeof Standin.powerSaveBlocker, Electron.PowerSaveBlocker>>,
  None<Drift<typeof Standin.globalShortcut, Electron.GlobalShortcut>>,
  None<Drift<typeof Standin.systemPreferences, Electron.SystemPreferences>>,
  None<Drift<typeof Standin.net, Electron.Net>>,
  None<Drift<typeof Standin.desktopCapturer, Electron.DesktopCapturer>>,
  None<Drift<Standin.ShareMenu, Electron.ShareMenu>>,
];
