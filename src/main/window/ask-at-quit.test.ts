/*
 * Emits `before-quit` by hand and reads from `preventDefault` whether quitting was held back. The
 * module's state carries over, so the first test needs a window that nothing has yet allowed to
 * close.
 */
import { app, powerMonitor } from 'electron';
import { expect, test, vi } from 'vitest';
import { askAboutEditsAtQuit } from './ask-at-quit';

// Each call returns the same object, because permission to close is tied to the window's identity.
vi.mock('./current', () => {
  const window = { webContents: { isLoadingMainFrame: () => true } };
  return { getBolmWindow: () => window };
});
askAboutEditsAtQuit();

function isHeldBack(): boolean {
  const event = { preventDefault: vi.fn() };
  app.emit('before-quit', event as never);
  return event.preventDefault.mock.calls.length > 0;
}

test('if the page can’t be asked, the application quits right after the prevented event', async () => {
  const quit = vi.spyOn(app, 'quit').mockReturnValue();
  expect([isHeldBack(), quit.mock.calls.length]).toEqual([true, 0]);
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce());
  expect(isHeldBack()).toBe(false);
});

test('a shutdown quits without asking, but after it was cancelled, quitting asks again', () => {
  vi.useFakeTimers();
  powerMonitor.emit('shutdown');
  expect(isHeldBack()).toBe(false);
  // The permission lasts for less than 60,000 ms, so at exactly that age it has expired.
  vi.advanceTimersByTime(60_000);
  expect(isHeldBack()).toBe(true);
  vi.useRealTimers();
});
