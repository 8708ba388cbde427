import type { DeviceSettingsView, MacPermissions } from '@shared/bolm-bridge';
import { auditEntries } from './audit-log';
import { getDeviceState } from './device-link';
import { surroundings } from './setup';

const NO_PERMISSIONS: MacPermissions = { accessibility: 'unknown', screen: 'unknown' };

/** Only what can be answered truthfully so far; the channels that would change something stay unanswered. */
export function registerDeviceIPC(): void {
  const { door } = surroundings();
  door.handle(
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
  door.handle('bolm:device-mac-permissions', () => NO_PERMISSIONS);
  door.handle('bolm:device-audit', (count) => auditEntries(count));
}
