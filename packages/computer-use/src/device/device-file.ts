import { randomUUID } from 'node:crypto';
import { hostname } from 'node:os';
import { z } from 'zod';
import { IS_WIN } from '../platform';
import { dependencies, type SettingsFile } from '../setup';

const text = z.string().catch('');
const keys = {
  deviceId: text,
  name: text,
  /** The setting of older versions, which applied to all people on this computer. */
  enabled: z.boolean().catch(false),
  /** Whether each person's agents may use this computer, by the key from `currentOwner`: their id or `FIRST`. */
  enabledFor: z.record(z.string(), z.boolean()).catch({}),
  /** Id of the person who was signed in when `enabledFor` replaced `enabled`, or `NOBODY`; empty until it is known. */
  firstUserId: text,
};
let opened: SettingsFile<typeof keys> | undefined;

/** Opens the device's settings file. On first use, it creates the id and name that the service knows this device by. */
export function deviceFile(): SettingsFile<typeof keys> {
  if (!opened) {
    opened = dependencies().settingsFile('device', keys);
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
