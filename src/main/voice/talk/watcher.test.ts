import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { globalShortcut } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'watcher-'));
vi.stubEnv('ZAVI_BOLM_OS_PLATFORM', 'darwin');
vi.stubEnv('ZAVI_BOLM_HELPERS', folder);
vi.mock('../../session/session', () => ({ getAuthToken: () => 'token' }));
vi.mock('./island-feed', () => ({ pushIsland() {}, pushIslandSettings() {} }));
const { endWatcher, startWatcher } = await import('./watcher');
const { talk } = await import('./state');

afterEach(() => {
  endWatcher();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

test('without permission to watch keys, the shortcut is suggested only if no other program uses it', async () => {
  const line = '{"type":"error","code":"permission"}';
  writeFileSync(join(folder, 'key-watch'), `#!/bin/sh\necho '${line}'\nexit 2\n`, { mode: 0o755 });
  const modeAndHint = async () => {
    talk.view = { state: 'idle' };
    startWatcher();
    await vi.waitFor(() => expect(talk.view.error).toBeDefined());
    return [talk.mode, talk.view.error?.text.includes('Space')];
  };
  expect(await modeAndHint()).toEqual(['toggle', true]);
  vi.spyOn(globalShortcut, 'register').mockReturnValue(false);
  expect(await modeAndHint()).toEqual(['off', false]);
});
