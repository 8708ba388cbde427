import { app } from 'electron';
import { expect, test, vi } from 'vitest';
import { askAtQuit } from './ask-at-quit';

vi.mock('./current', () => {
  const window = { webContents: { isLoadingMainFrame: () => true } };
  return { getBolmWindow: () => window };
});

test('where nobody has to be asked, the application quits once the event that was held back is over', async () => {
  const quit = vi.spyOn(app, 'quit').mockReturnValue();
  const event = { preventDefault: vi.fn() };
  askAtQuit();
  app.emit('before-quit', event as never);
  expect([event.preventDefault.mock.calls.length, quit.mock.calls.length]).toEqual([1, 0]);
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce());
  app.emit('before-quit', event as never);
  expect(event.preventDefault).toHaveBeenCalledOnce();
});
