import type { BrowserWindow } from 'electron';
import { expect, test, vi } from 'vitest';
import { HostWindow } from '../testing/host-window';

// Has to run before the module under test is loaded. Static imports would be hoisted above this
// line, hence the `await import` calls.
vi.stubEnv('ZAVI_BOLM_OS_PLATFORM', 'darwin');
const { FloatingWindow, withoutFloatingWindows } = await import('./floating-window');
const { provideDependencies } = await import('../testing/dependencies');

test('on macOS 15, floating windows are invisible until a screenshot is taken, fails or takes too long', async () => {
  const hosts: HostWindow[] = [];
  const openWindow = () => {
    hosts.push(new HostWindow());
    return hosts.at(-1) as unknown as BrowserWindow;
  };
  provideDependencies({ host: { openWindow } as never });
  vi.spyOn(process, 'getSystemVersion').mockReturnValue('15.5');
  const open = () =>
    new FloatingWindow({ kind: 'capsule', title: '', bounds: { x: 0, y: 0, width: 9, height: 9 } });
  const seen = () => hosts.map(({ opacity }) => opacity);
  open();
  const failed = withoutFloatingWindows(async () => {
    open();
    expect(seen()).toEqual([0, 0]);
    throw new Error('no right');
  });
  await expect(failed).rejects.toThrow('no right');
  expect(seen()).toEqual([1, 1]);

  let done = () => {};
  const longer = withoutFloatingWindows(() => new Promise<void>((over) => (done = over)));
  hosts[0]?.destroy();
  // A short call ends while `longer` is still running. The window must stay at 0 until the last of
  // them is over.
  await withoutFloatingWindows(async () => {});
  expect(seen()[1]).toBe(0);
  done();
  await longer;
  expect(seen()[1]).toBe(1);

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const never = vi.fn(() => new Promise(() => {}));
  const stuck = withoutFloatingWindows(never).catch((error) => String(error));
  await vi.waitFor(() => expect(never).toHaveBeenCalled());
  await vi.advanceTimersByTimeAsync(10_000);
  // If `stuck` were still pending, the plain text would win the race, so the test fails instead of
  // hanging.
  expect(await Promise.race([stuck, 'still hidden'])).toContain('timed out');
  expect(seen()[1]).toBe(1);
  vi.useRealTimers();

  vi.spyOn(process, 'getSystemVersion').mockReturnValue('14.6');
  await withoutFloatingWindows(async () => expect(seen()[1]).toBe(1));
});
