/*
 * Takes a single quit from its first `will-quit` to its last by emitting the event by hand with
 * `app.quit` mocked, in a fixed order, because the module's state only moves forward and is never
 * reset.
 */
import { app } from 'electron';
import { expect, test, vi } from 'vitest';
import { runAtQuit } from './run-at-quit';

test('quitting waits for all last messages, even if one is slow and another one fails', async () => {
  const quit = vi.spyOn(app, 'quit').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  const said: string[] = [];
  let finish = () => {};
  const slow = new Promise<void>((done) => {
    finish = done;
  });
  runAtQuit(async () => void said.push('quick'));
  runAtQuit(() => {
    throw new Error('broken');
  });
  runAtQuit(() => undefined);
  runAtQuit(() => slow.then(() => said.push('slow')));

  const event = { preventDefault: vi.fn() };
  app.emit('will-quit', event as never);
  expect(event.preventDefault).toHaveBeenCalledOnce();
  await new Promise((done) => setTimeout(done, 20));
  expect([said, quit.mock.calls.length]).toEqual([['quick'], 0]);
  app.emit('will-quit', event as never);
  expect(event.preventDefault).toHaveBeenCalledTimes(2);
  finish();
  await vi.waitFor(() => expect(quit).toHaveBeenCalledOnce());
  expect(said).toEqual(['quick', 'slow']);

  // The state is now 'all', so this event, which a real `app.quit()` would cause, is no longer
  // prevented and the count stays at 2.
  app.emit('will-quit', event as never);
  expect(event.preventDefault).toHaveBeenCalledTimes(2);
});
