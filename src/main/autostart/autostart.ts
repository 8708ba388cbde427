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

/** Fails where the system does not take it, so that nobody is told otherwise. */
export function applyAutoStart(enabled: boolean): void {
  if (!autoStartSupported()) return;
  // The login item would start the bare runtime.
  if (!app.isPackaged) return;
  if (process.platform === 'linux') {
    // An AppImage runs from a place that is gone after the run; the variable names the file itself.
    const program = process.env.APPIMAGE || process.execPath;
    writeDesktopEntry(entryFile(), enabled, program, HIDDEN);
    return;
  }
  app.setLoginItemSettings({ openAtLogin: enabled, args: [HIDDEN] });
}

/** At every start: the system's list may have lost the entry meanwhile. */
export function followAutoStart(): void {
  const wanted = getAutoStart();
  if (!wanted || !isKeptBySystem()) applyAutoStart(wanted);
}

/** Whoever has switched it off in the system's own list finds it there: written anew, it would be on again. */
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
