import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { systemCipher } from '../../settings/cipher';
import { type SettingsFile, settingsFile } from '../../settings/settings-file';
import { cleanStored } from './draft';
import { SecretMap } from './secret-map';

const keys = {
  linkId: z.string().catch(''),
  enabled: z.boolean().catch(true),
  keepAwake: z.boolean().catch(true),
  /** The servers of all people who use this computer. */
  servers: z.unknown().transform(cleanStored),
  secretEnc: z.record(z.string(), z.unknown()).catch({}),
  // Earlier versions stored environment variables here. They are deleted.
  envEnc: z.unknown(),
};

let opened: SettingsFile<typeof keys> | undefined;

export function mcpFile(): SettingsFile<typeof keys> {
  if (!opened) {
    opened = settingsFile('mcp-local', keys, 0o600);
    const fresh = `mcp-${randomUUID()}`;
    opened.set('linkId', (id) => id || fresh);
    opened.set('envEnc', undefined);
  }
  return opened;
}

export const secrets = new SecretMap(
  {
    get: (id) => String(mcpFile().get('secretEnc')[id] ?? ''),
    set: (id, text) => mcpFile().set('secretEnc', (all) => ({ ...all, [id]: text })),
    delete: (id) => mcpFile().set('secretEnc', ({ [id]: _gone, ...rest }) => rest),
  },
  systemCipher,
);
