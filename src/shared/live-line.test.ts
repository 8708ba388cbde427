/*
 * Checks that a LiveLine makes a second socket when answered pings suddenly go unanswered, keeps
 * its socket when they were never answered, and leaves neither timers nor new sockets after
 * close(). Fake timers let minutes pass at once, while `sockets` collects every connection that
 * the stubbed WebSocket class makes.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LiveLine } from './live-line';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['has fallen silent is made anew', true, 2],
  ['never answers pings is kept', false, 1],
])('a line that %s', async (_, answers, made) => {
  vi.useFakeTimers();
  const sockets: Socket[] = [];
  let reachable = true;
  class Socket {
    readyState = 1;
    onopen = () => {};
    onclose = () => {};
    onmessage = (_: { data: string }) => {};
    constructor() {
      sockets.push(this);
      // Opens from a timer, because handlers can only be assigned to the socket after the
      // constructor has returned.
      setTimeout(() => this.onopen());
    }
    send() {
      if (answers && reachable) setTimeout(() => this.onmessage({ data: '{"type":"pong"}' }));
    }
    // Waits for the other side, which is gone.
    close() {}
  }
  vi.stubGlobal('WebSocket', Socket);
  const nothing = () => {};
  const ends = { opened: nothing, closed: nothing, failed: nothing, impossible: nothing, heard: nothing };
  const line = new LiveLine({ address: () => 'ws://service', ...ends }, 60_000);
  line.connect();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(sockets).toHaveLength(1);
  reachable = false;
  await vi.advanceTimersByTimeAsync(55_000);
  expect(sockets).toHaveLength(made);
  void line.close();
  await vi.advanceTimersByTimeAsync(600_000);
  expect([sockets.length, vi.getTimerCount()]).toEqual([made, 0]);
});
