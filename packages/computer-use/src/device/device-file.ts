import { randomUUID } from 'node:crypto';
import { hostname } from 'node:os';
import { z } from 'zod';
import { IS_WIN } from '../platform';
import { type SettingsFile, surroundings } from '../setup';

const text = z.string().catch('');
const keys = {
  deviceId: text,
  name: text,
  /** From before each person had a switch of their own. */
  enabled: z.boolean().catch(false),
  /** Whether agents may use this computer, by the id of whose agents they are. */
  enabledFor: z.record(z.string(), z.boolean()).catch({}),
  /** Who was signed in at the update to that; empty until the service has said so. */
  firstUserId: text,
};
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
