import { app } from 'electron';
import { expect, test, vi } from 'vitest';
import './main-window';

test('a small window that opens while the application quits does not keep it', async () => {
  const window = { destroy: vi.fn() };
  const open = () => app.emit('browser-window-created', {} as never, window as never);
  open();
  await new Promise(setImmediate);
  expect(window.destroy).not.toHaveBeenCalled();
  app.emit('before-quit', {} as never);
  open();
  await vi.waitFor(() => expect(window.destroy).toHaveBeenCalledOnce());
});
