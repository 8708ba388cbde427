import { app } from 'electron';
import { z } from 'zod';
import { settingsFile } from './settings/settings-file';

const HIDDEN = '--hidden';
const settings = settingsFile('settings', { autoStart: z.boolean().catch(false) });

export const autoStartSupported = (): boolean => !process.windowsStore;
export const getAutoStart = (): boolean => settings.get('autoStart');
export const setAutoStart = (value: boolean): void => settings.set('autoStart', value);

export function applyAutoStart(enabled: boolean): void {
  if (!autoStartSupported()) return;
  if (!app.isPackaged) {
    // The login item would start the bare runtime.
    console.info(`[Bolm] Start at login would be set to ${enabled}.`);
    return;
  }
  app.setLoginItemSettings({ openAtLogin: enabled, args: [HIDDEN] });
}

export function launchedAtLogin(): boolean {
  if (process.argv.includes(HIDDEN)) return true;
  try {
    return app.getLoginItemSettings().wasOpenedAtLogin === true;
  } catch {
    return false;
  }
}
