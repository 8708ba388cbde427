/*
 * Runs the real electron-updater library against a local feed and follows the states that result
 * when macOS refuses a downloaded update. The process is first made to look like an installed Mac
 * application. Each event of the service then passes through nextUpdateState, so the test covers
 * the library, the service and the state rules together.
 */
import { createHash } from 'node:crypto';
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import Module from 'node:module';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { UpdateState } from '@shared/bolm-bridge';
import * as electron from 'electron';
import { expect, test, vi } from 'vitest';
import { electronUpdaterService } from './electron-updater-service';
import { nextUpdateState } from './next-state';

const home = vi.hoisted(() => {
  process.env.BOLM_STANDIN_PACKAGED = '1';
  return process.env.BOLM_STANDIN_HOME!;
});

/** An installed application on a Mac, as far as the library looks. */
function install(feed: string): void {
  // The library is CommonJS and requires electron through Node's own loader. This hook hands it
  // the same module object that the test imports.
  const loader = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown };
  const load = loader._load;
  loader._load = (name, ...rest) => (name === 'electron' ? electron : load.call(loader, name, ...rest));
  // Must happen before electronUpdaterService imports the library, which chooses its updater by
  // platform.
  Object.defineProperty(process, 'platform', { value: 'darwin' });
  Object.defineProperty(process, 'resourcesPath', { value: home });
  process.env.HOME = home;
  writeFileSync(
    join(home, 'app-update.yml'),
    `provider: generic\nurl: ${feed}\nupdaterCacheDirName: updates\n`,
  );
}

test('an update that macOS refuses once it is loaded is no longer offered', async () => {
  const program = 'newer';
  // The library compares this hash with the downloaded bytes, so it must be computed from exactly
  // what the server sends. Otherwise the download would fail before the update is ready.
  const sha512 = createHash('sha512').update(program).digest('base64');
  const latest = `version: 9.0.0\nfiles:\n  - url: new.zip\n    sha512: ${sha512}\nreleaseDate: 2026-01-01\n`;
  const feed = createServer(({ url }, response) => {
    response.end(url?.includes('.zip') ? program : latest);
  });
  await new Promise<void>((done) => feed.listen(0, '127.0.0.1', done));
  install(`http://127.0.0.1:${(feed.address() as AddressInfo).port}`);
  for (const kind of ['info', 'warn', 'error'] as const) vi.spyOn(console, kind).mockReturnValue();

  // Starts with an idle state, so that the reducer has a previous state for the first event.
  const states: UpdateState[] = [{ status: 'idle' }];
  // With an empty url, the service neither checks nor sets a feed address, and the library reads
  // app-update.yml instead.
  const updates = await electronUpdaterService(
    (event) => states.push(nextUpdateState(states.at(-1)!, event)),
    { url: '', packaged: true },
  );
  await expect(updates.check()).rejects.toThrow('read-only');
  // The update must have been ready first. Otherwise the final error could come from a failed
  // download.
  expect(states.map(({ status }) => status)).toContain('ready');
  expect(states.at(-1)?.status).toBe('error');
  feed.close();
});
