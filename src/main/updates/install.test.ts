/*
 * Checks that requesting an installation doesn't yet cause new windows to be destroyed, and that
 * this starts with Electron's before-quit-for-update event. A mocked service reports a finished
 * download at once, so the real updater reaches the ready state without a network.
 */
import { app, autoUpdater } from 'electron';
import { expect, test, vi } from 'vitest';
import '../window/main-window';
import type { UpdateEvent } from './update-service';
import { checkForUpdates, getUpdateState, installUpdate } from './updater';

// Hoisted above the imports, because the updater reads this variable once, while its module loads.
vi.hoisted(() => {
  process.env.ZAVI_BOLM_UPDATE_DEV = '1';
});
const quitAndInstall = vi.hoisted(() => vi.fn());
vi.mock('./electron-updater-service', () => ({
  electronUpdaterService: async (report: (event: UpdateEvent) => void) => ({
    check: async () => report({ type: 'downloaded', version: '2.1' }),
    quitAndInstall,
  }),
}));

test('new windows are closed only once an update is really being installed', async () => {
  checkForUpdates();
  await vi.waitFor(() => expect(getUpdateState().status).toBe('ready'));
  installUpdate();
  await vi.waitFor(() => expect(quitAndInstall).toHaveBeenCalledOnce());

  const window = { destroy: vi.fn() };
  const open = () => app.emit('browser-window-created', {} as never, window as never);
  open();
  // Gives a deferred destroy the chance to run, so that the check below can't pass merely by being
  // early.
  await new Promise(setImmediate);
  expect(window.destroy).not.toHaveBeenCalled();
  autoUpdater.emit('before-quit-for-update');
  open();
  await vi.waitFor(() => expect(window.destroy).toHaveBeenCalledOnce());
});
