import { join } from 'node:path';
import { app } from 'electron';
import { z } from 'zod';
import { settingsFile } from '../settings/settings-file';
import { isSwitchedOff, writeDesktopEntry } from './desktop-entry';

const HIDDEN = '--hidden';
const settings = settingsFile('settings', { autoStart: z.boolean().catch(false) });

const entryFile = (): string => join(app.getPath('appData'), 'autostart/zavi-bolm.desktop');

export const autoStartSupported = (): boolean => !process.windowsStore;
export const getAutoStart = (): boolean => settings.get('autoStart');
export const setAutoStart = (value: boolean): void => settings.set('autoStart', value);

/** Switches start at login on or off. Throws if the system refuses, so that the page doesn't show a false state. */
export function applyAutoStart(enabled: boolean): void {
  if (!autoStartSupported()) return;
  // In a run from the sources, the login item would start Electron without the application.
  if (!app.isPackaged) return;
  if (process.platform === 'linux') {
    // An AppImage runs from a temporary mount. The variable holds the path of the AppImage file itself.
    const program = process.env.APPIMAGE || process.execPath;
    writeDesktopEntry(entryFile(), enabled, program, HIDDEN);
    return;
  }
  app.setLoginItemSettings({ openAtLogin: enabled, args: [HIDDEN] });
}

/** Makes the system's login entry match the setting. Runs at every start, because the entry may have been lost. */
export function restoreAutoStart(): void {
  const wanted = getAutoStart();
  if (!wanted || !isKeptBySystem()) applyAutoStart(wanted);
}

/**
 * Returns whether the system's entry must stay as it is. If the person disabled it in the system's settings, writing it
 * again would enable it.
 */
function isKeptBySystem(): boolean {
  if (process.platform === 'linux') return isSwitchedOff(entryFile());
  return process.platform === 'win32' && app.getLoginItemSettings({ args: [HIDDEN] }).openAtLogin;
}

export function launchedAtLogin(): boolean {
  if (process.argv.includes(HIDDEN)) return true;
  try {
    return app.getLoginItemSettings().wasOpenedAtLogin === true;
  } catch {
    return false;
  }
}
