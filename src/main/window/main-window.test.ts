/*
 * Emits application events and checks with spies what the main window's module does once a quit
 * has begun. That module keeps its quitting flag between tests, so the first test only works
 * before any other emits `before-quit`.
 */
import { app } from 'electron';
import { expect, test, vi } from 'vitest';
import { revealBolmWindow } from './main-window';

const current = vi.hoisted(() => ({ window: null as object | null }));
vi.mock('./current', () => ({ getBolmWindow: () => current.window }));

test('a window that opens while the application quits is closed, so that it doesn’t keep it running', async () => {
  const window = { destroy: vi.fn() };
  const open = () => app.emit('browser-window-created', {} as never, window as never);
  open();
  // The window would be destroyed in a `setImmediate` callback, so the check has to wait for one
  // turn.
  await new Promise(setImmediate);
  expect(window.destroy).not.toHaveBeenCalled();
  app.emit('before-quit', {} as never);
  open();
  await vi.waitFor(() => expect(window.destroy).toHaveBeenCalledOnce());
});

test('the application starts again if the person opens it while it is still quitting', () => {
  const relaunch = vi.spyOn(app, 'relaunch').mockReturnValue();
  // While the page loads, `revealBolmWindow` only registers a listener, so this object needs no
  // methods for showing.
  const webContents = { isLoading: () => true };
  current.window = { isMinimized: () => false, once: () => {}, webContents };
  app.emit('before-quit', {} as never);
  revealBolmWindow();
  expect(relaunch).toHaveBeenCalledOnce();
});
