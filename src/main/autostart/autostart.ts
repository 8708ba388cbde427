import { join } from 'node:path';
import { app } from 'electron';
import { z } from 'zod';
import { settingsFile } from '../settings/settings-file';
import { writeDesktopEntry } from './desktop-entry';

const HIDDEN = '--hidden';
const settings = settingsFile('settings', { autoStart: z.boolean().catch(false) });

export const autoStartSupported = (): boolean => !process.windowsStore;
export const getAutoStart = (): boolean => settings.get('autoStart');
export const setAutoStart = (value: boolean): void => settings.set('autoStart', value);

/** Fails where the system does not take it, so that nobody is told otherwise. */
export function applyAutoStart(enabled: boolean): void {
  if (!autoStartSupported()) return;
  if (!app.isPackaged) {
    // The login item would start the bare runtime.
    console.info(`[Bolm] Start at login would be set to ${enabled}.`);
    return;
  }
  if (process.platform === 'linux') {
    // An AppImage runs from a place that is gone after the run; the variable names the file itself.
    const program = process.env.APPIMAGE || process.execPath;
    writeDesktopEntry(join(app.getPath('appData'), 'autostart/zavi-bolm.desktop'), enabled, program, HIDDEN);
    return;
  }
  app.setLoginItemSettings({ openAtLogin: enabled, args: [HIDDEN] });
}

/** At every start: the system's list may have lost the entry meanwhile. */
export function followAutoStart(): void {
  const wanted = getAutoStart();
  // Whoever has switched it off in the Task Manager finds it there: written anew, it would be on again.
  if (wanted && process.platform === 'win32' && app.getLoginItemSettings({ args: [HIDDEN] }).openAtLogin)
    return;
  applyAutoStart(wanted);
}

export function launchedAtLogin(): boolean {
  if (process.argv.includes(HIDDEN)) return true;
  try {
    return app.getLoginItemSettings().wasOpenedAtLogin === true;
  } catch {
    return false;
  }
}
