/*
 * Answers the device page's requests for facts about the installation and for a diagnostics text.
 * Both rest on `devicePageInfo`, which gathers helpers, versions and storage anew at each call,
 * and the text adds the device state and runtime details. A part that can't be determined is
 * reported as null or as not usable where its failure is caught, so that the rest still reaches
 * the page.
 */
import { constants } from 'node:fs';
import { access } from 'node:fs/promises';
import { release, type } from 'node:os';
import type { DevicePageInfo, DeviceState } from '@shared/bolm-bridge';
import { getDeviceState } from 'computer-use/device-link';
import { helperPath } from 'computer-use/helper-path';
import { app, clipboard, session, shell } from 'electron';
import { autoStartSupported, getAutoStart } from '../autostart/autostart';
import { handle } from '../ipc/door';
import { diagnosticsLines, systemName } from './diagnostics';
import { folderSize } from './folder-size';

/**
 * A platform without an entry, such as Linux, reports an empty list of helpers.
 */
export const HELPERS: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ['os-input', 'scan-elements', 'screen-info', 'key-watch', 'native-access'],
  win32: ['os-helper'],
};

export function registerDevicePageIPC(): void {
  handle('bolm:device-page-info', devicePageInfo);
  handle('bolm:device-page-diagnostics', diagnosticsText);
  handle('bolm:device-page-copy-diagnostics', async () => clipboard.writeText(await diagnosticsText()));
  handle('bolm:device-page-reveal-data', async () => {
    await shell.openPath(app.getPath('userData'));
  });
  handle('bolm:device-page-clear-cache', async () => {
    await session.defaultSession.clearCache();
    // Measures again after clearing, so that the page gets the new cache size with the answer.
    return devicePageInfo();
  });
}

async function devicePageInfo(): Promise<DevicePageInfo> {
  // The three parts run at the same time. Each size catches its own failure, because one rejection
  // would otherwise reject the whole result.
  const [helpers, data, cache] = await Promise.all([
    Promise.all((HELPERS[process.platform] ?? []).map(async (name) => ({ name, ok: await usable(name) }))),
    folderSize(app.getPath('userData')).catch(() => null),
    session.defaultSession.getCacheSize().catch(() => null),
  ]);
  return {
    version: app.getVersion(),
    runtimeVersion: process.versions.electron ?? '',
    os: systemName(process.platform, process.getSystemVersion(), type(), release()),
    arch: process.arch,
    packaged: app.isPackaged,
    helpers,
    storage: { data, cache },
  };
}

export async function diagnosticsText(): Promise<string> {
  return diagnosticsLines({
    info: await devicePageInfo(),
    engine: process.versions.chrome ?? '',
    locale: app.getLocale(),
    device: deviceState(),
    autoStart: autoStartSupported() ? getAutoStart() : null,
    uptimeSeconds: process.uptime(),
  });
}

/**
 * Turns an error into null, so that the diagnostics can still be written without a device state.
 */
function deviceState(): DeviceState | null {
  try {
    return getDeviceState();
  } catch {
    return null;
  }
}

/** Returns whether a native program can be used. On Windows, which has no execute permission, it must be readable. */
async function usable(name: string): Promise<boolean> {
  try {
    await access(helperPath(name), process.platform === 'win32' ? constants.R_OK : constants.X_OK);
    return true;
  } catch {
    // A missing program and one without the needed permission give the same result.
    return false;
  }
}
