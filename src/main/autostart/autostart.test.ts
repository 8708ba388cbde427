/*
 * Checks that restoring start at login respects a choice made in the system's settings, while
 * `applyAutoStart` overrides it.
 */
import { appendFileSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { applyAutoStart, restoreAutoStart, setAutoStart } from './autostart';

afterEach(() => {
  // The setting outlives a test, so it's switched off for the next one.
  setAutoStart(false);
  vi.unstubAllGlobals();
});

test('start at login stays off after the person disabled it in the Task Manager, until they enable it here', () => {
  // Overrides just the platform and inherits everything else from the real `process`.
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'win32' } }));
  // Without this, `applyAutoStart` would return before writing an entry.
  vi.spyOn(app, 'isPackaged', 'get').mockReturnValue(true);
  const starts = () => app.getLoginItemSettings().executableWillLaunchAtLogin;
  // Changes only the stored setting. The entry is written by `restoreAutoStart`.
  setAutoStart(true);
  restoreAutoStart();
  expect(starts()).toBe(true);
  // Imitates the Task Manager: the entry still exists but is disabled.
  app.setLoginItemSettings({ openAtLogin: true, args: ['--hidden'], enabled: false });
  restoreAutoStart();
  expect(starts()).toBe(false);
  applyAutoStart(true);
  expect(starts()).toBe(true);
  // A missing entry is written again.
  app.setLoginItemSettings({ openAtLogin: false });
  restoreAutoStart();
  expect(starts()).toBe(true);
});

test('start at login stays off after the person disabled it in the settings of a Linux desktop', () => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'linux' } }));
  vi.spyOn(app, 'isPackaged', 'get').mockReturnValue(true);
  const file = join(app.getPath('appData'), 'autostart/zavi-bolm.desktop');
  const off = 'X-GNOME-Autostart-enabled=false';
  setAutoStart(true);
  restoreAutoStart();
  // Imitates a desktop that marks the entry as disabled in its own file.
  appendFileSync(file, `${off}\n`);
  restoreAutoStart();
  expect(readFileSync(file, 'utf8')).toContain(off);
  applyAutoStart(true);
  expect(readFileSync(file, 'utf8')).not.toContain(off);
});
