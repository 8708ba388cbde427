import { expect, test, vi } from 'vitest';
import { repeatAnimations } from './repeat-animations';

test('finished animations are repeated after a pause, until the returned function is called', () => {
  vi.useFakeTimers();
  const done = { playState: 'finished', play: vi.fn() };
  const running = { playState: 'running', play: vi.fn() };
  const end = repeatAnimations({ getAnimations: () => [done, running] } as unknown as Element);
  vi.advanceTimersByTime(20_000);
  // Bouts come every 8 seconds, so 20 seconds contain two, at 8 and 16.
  expect(done.play).toHaveBeenCalledTimes(2);
  expect(running.play).not.toHaveBeenCalled();
  end();
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
