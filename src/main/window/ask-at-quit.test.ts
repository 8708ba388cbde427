import { app, powerMonitor } from 'electron';
import { expect, test, vi } from 'vitest';
import { askAtQuit } from './ask-at-quit';

vi.mock('./current', () => {
  const window = { webContents: { isLoadingMainFrame: () => true } };
  return { getBolmWindow: () => window };
});
askAtQuit();

function isHeldBack(): boolean {
  const event = { preventDefault: vi.fn() };
  app.emit('before-quit', event as never);
  return event.preventDefault.mock.calls.length > 0;
}

test('where nobody has to be asked, the application quits once the event that was held back is over', async () => {
  const quit = vi.spyOn(app, 'quit').mockReturnValue();
  expect([isHeldBack(), quit.mock.calls.length]).toEqual([true, 0]);
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce());
  expect(isHeldBack()).toBe(false);
});

test('a shutdown holds nobody back; once another program has called it off, quitting asks again', () => {
  vi.useFakeTimers();
  powerMonitor.emit('shutdown');
  expect(isHeldBack()).toBe(false);
  vi.advanceTimersByTime(60_000);
  expect(isHeldBack()).toBe(true);
  vi.useRealTimers();
});
