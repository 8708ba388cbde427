import { randomUUID } from 'node:crypto';
import { hostname } from 'node:os';
import { app, powerMonitor } from 'electron';
import { z } from 'zod';
import { agentInputRecent } from '../agent-input';
import { IS_WIN, PLATFORM } from '../platform';
import { getMacPermissions } from '../policy/mac-permissions';
import { type SettingsFile, surroundings } from '../setup';

const AGENT_INPUT_MS = 120_000;

const text = z.string().catch('');
const keys = { deviceId: text, name: text, enabled: z.boolean().catch(false) };
let opened: SettingsFile<typeof keys> | undefined;

/** What this computer is to the service, kept for good. */
export function deviceFile(): SettingsFile<typeof keys> {
  if (!opened) {
    opened = surroundings().settingsFile('device', keys);
    const fresh = `bolm-${randomUUID()}`;
    opened.set('deviceId', (id) => id || fresh);
    opened.set('name', (name) => name || defaultName());
  }
  return opened;
}

export function defaultName(host = hostname()): string {
  if (IS_WIN) return host.trim() || 'PC';
  return (
    host
      .replace(/\.local$/i, '')
      .replaceAll('-', ' ')
      .trim() || 'Mac'
  );
}

/** The device record that registration and every sign of life carry. */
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

/** An agent's own clicks and keys never make the person look present. */
function lastActiveAt(): string {
  const idleMs = agentInputRecent(AGENT_INPUT_MS) ? AGENT_INPUT_MS : powerMonitor.getSystemIdleTime() * 1000;
  return new Date(Date.now() - idleMs).toISOString();
}
