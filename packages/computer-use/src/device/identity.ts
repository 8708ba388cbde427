import { app, powerMonitor } from 'electron';
import { agentInputRecent } from '../agent-input';
import { IS_WIN, PLATFORM } from '../platform';
import { getMacPermissions } from '../policy/mac-permissions';
import { deviceFile } from './device-file';

const AGENT_INPUT_MS = 120_000;

/** Returns the device record, which is sent with the registration and each heartbeat. */
export function deviceInfo() {
  const id = deviceFile().get('deviceId');
  return {
    device_id: id,
    agent_id: id,
    name: deviceFile().get('name'),
    platform: PLATFORM,
    app: 'bolm',
    app_version: app.getVersion(),
    capabilities: ['os_tools', 'screen_ui'],
    last_active_at: lastActiveAt(),
    permissions: IS_WIN ? { accessibility: 'granted', screen: 'granted' } : getMacPermissions(),
  };
}

/** Returns the time at which the person last used this computer. Agents' clicks and keys don't count. */
function lastActiveAt(): string {
  const idleMs = agentInputRecent(AGENT_INPUT_MS) ? AGENT_INPUT_MS : powerMonitor.getSystemIdleTime() * 1000;
  return new Date(Date.now() - idleMs).toISOString();
}
