import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { type SettingsFile, settingsFile } from '../../settings/settings-file';
import { cleanVaults } from './vaults';

const LONGEST_ACCOUNT = 120;
export const cleanAccount = (name: string): string => name.trim().slice(0, LONGEST_ACCOUNT);

const keys = {
  linkId: z.string().catch(''),
  enabled: z.boolean().catch(false),
  /** The account's name. It is kept after disconnecting, because the page suggests it again. */
  account: z.string().catch('').transform(cleanAccount),
  vaults: z.unknown().transform(cleanVaults),
  /** Id of the person who set up the link; empty until the service has confirmed who that is. */
  ownerUserId: z.string().catch(''),
};

let opened: SettingsFile<typeof keys> | undefined;

export function secretsFile(): SettingsFile<typeof keys> {
  if (!opened) {
    opened = settingsFile('onepassword', keys, 0o600);
    const fresh = `op-${randomUUID()}`;
    opened.set('linkId', (id) => id || fresh);
  }
  return opened;
}
