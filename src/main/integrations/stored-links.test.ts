import { mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { app } from 'electron';
import { expect, test, vi } from 'vitest';
import { mcpFile } from './mcp/store';
import { secretsFile } from './one-password/store';

test.each([
  ['mcp-local', mcpFile as () => Pick<ReturnType<typeof secretsFile>, 'get' | 'set'>],
  ['onepassword', secretsFile],
] as const)('%s.json loses nothing if another program locks it at the start', async (name, file) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const folder = mkdtempSync(join(tmpdir(), 'links-'));
  vi.spyOn(app, 'getPath').mockReturnValue(folder);
  const path = join(folder, `${name}.json`);
  const stored = {
    linkId: 'known',
    servers: [{ id: 's', url: 'http://nas/mcp', userId: 'u' }],
    secretEnc: { s: 'k' },
  };
  // Like a locked file, a symbolic link to itself exists but can't be read.
  symlinkSync(path, path);
  file();
  rmSync(path, { force: true });
  writeFileSync(path, JSON.stringify(stored));
  expect(file().get('linkId')).toBe('known');
  file().set('enabled', true);
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ ...stored, enabled: true });
});
