import type { DeviceSettingsView, MacPermissions } from '@shared/bolm-bridge';
import { getRecentEntries } from './audit-log';
import { getDeviceState } from './device-link';
import { surroundings } from './setup';

const NO_PERMISSIONS: MacPermissions = { accessibility: 'unknown', screen: 'unknown' };

/** Only what can be answered truthfully so far; the channels that would change something stay unanswered. */
export function registerDeviceIPC(): void {
  const { host } = surroundings();
  host.handle(
    'bolm:device-get',
    (): DeviceSettingsView => ({
      ...getDeviceState(),
      macPermissions: NO_PERMISSIONS,
      level: 'supervised',
      maxActionsPerMinute: 60,
      readAllowedPaths: [],
      workWhenLocked: false,
      screenUi: true,
    }),
  );
  host.handle('bolm:device-mac-permissions', () => NO_PERMISSIONS);
  host.handle('bolm:device-audit', (count) => getRecentEntries(count || undefined));
}
