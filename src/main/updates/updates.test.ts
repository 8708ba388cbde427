/*
 * Tests the rules for update states, the refusal of feeds without HTTPS, and the simulated
 * service. The first are pure calls in a table. The simulation runs on fake timers, with its
 * events fed through the same reducer that the updater uses.
 */
import type { UpdateState } from '@shared/bolm-bridge';
import { expect, test, vi } from 'vitest';
import { installerConfig } from '../../../scripts/installer/config';
import { electronUpdaterService } from './electron-updater-service';
import { nextUpdateState } from './next-state';
import { simulatedService } from './simulated-service';
import type { UpdateEvent } from './update-service';

const ready: UpdateState = { status: 'ready', version: '2.1' };
const loading: UpdateState = { status: 'downloading', version: '2.1', percent: 3 };
const progress: UpdateEvent = { type: 'progress', percent: 12.345, transferred: 5, total: 40 };

// Each row holds a name, the state before, the event and the state expected after it. For the
// rounding, 12.345 becomes 123.45, then 123, then 12.3.
test.each<[string, UpdateState, UpdateEvent, UpdateState]>([
  ['a check leaves a running download', loading, { type: 'checking' }, loading],
  ['a check that can’t be made ends', { status: 'checking' }, { type: 'unable' }, { status: 'idle' }],
  ['progress is rounded', loading, progress, { ...loading, percent: 12.3, transferred: 5, total: 40 }],
  ['late progress is ignored', ready, progress, ready],
  ['an update stays ready when a check fails', ready, { type: 'failed', message: 'net::ERR' }, ready],
  [
    'an update with a refused signature is no longer ready',
    ready,
    { type: 'failed', message: 'shipit: failed' },
    { status: 'error', message: 'shipit: failed' },
  ],
  [
    'an update on a read-only volume is no longer ready',
    ready,
    { type: 'failed', message: 'Cannot update while running on a read-only volume' },
    { status: 'error', message: 'Cannot update while running on a read-only volume' },
  ],
])('%s', (_name, before, event, after) => {
  expect(nextUpdateState(before, event)).toEqual(after);
});

// The rule is checked both where the installer's configuration is built and where the running
// application sets up its service.
test('update feeds without HTTPS are refused, because an attacker could replace the update', async () => {
  const packed = (updateUrl: string) => installerConfig({ platform: 'linux', root: '', updateUrl }).publish;
  const refusal = 'https only';
  expect(packed('https://updates.example/bolm')).toMatchObject({ url: 'https://updates.example/bolm' });
  // The second address only begins like the local machine's but names another host, and the third
  // has no protocol at all.
  for (const url of ['http://updates.example', 'http://127.0.0.1.updates.example', 'updates.example']) {
    expect(() => packed(url)).toThrow(refusal);
    await expect(electronUpdaterService(() => {}, { url, packaged: true })).rejects.toThrow(refusal);
  }
});

test('the simulated update fails once if requested, then becomes ready and is installed', async () => {
  // Must come before the first check, because the service's interval has to be created on the fake
  // clock.
  vi.useFakeTimers();
  let state: UpdateState = { status: 'idle' };
  const service = simulatedService(
    (event) => (state = nextUpdateState(state, event)),
    true,
    () => 0.5,
  );
  void service.check();
  // Far more than needed: at 3.5 % per 220 ms, the failure comes after 3.96 seconds. The timer is
  // then cleared, so the remaining time changes nothing.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(state).toEqual({ status: 'error', message: 'net::ERR_CONNECTION_RESET (simuliert)' });
  void service.check();
  // Long enough for 13 steps, or 45.5 %. That is still before the 60 % at which the first attempt
  // failed.
  await vi.advanceTimersByTimeAsync(3_000);
  expect(state).toMatchObject({ status: 'downloading', version: '9.9.0', total: 104_857_600 });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(state).toEqual({ status: 'ready', version: '9.9.0' });
  service.quitAndInstall();
  // Exactly the simulated installation time, so the timer fires at the end of this step.
  await vi.advanceTimersByTimeAsync(2_600);
  expect(state).toEqual({ status: 'none', version: '9.9.0' });
  vi.useRealTimers();
});
