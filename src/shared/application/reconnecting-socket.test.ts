/*
 * Drives the reconnecting socket with fake sockets and a fake clock, so that minutes of retries
 * pass at once. The getter of net.WebSocket is replaced, which makes each attempt to connect
 * create a fake that records itself in a list. The tests then play the other side by opening,
 * ending or silencing the newest fake, and count the list to see whether another attempt was made.
 */
import { net } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { ReconnectingSocket } from './reconnecting-socket';

class Socket {
  static all: Socket[] = [];
  readyState = 0;
  onopen = () => {};
  onerror = () => {};
  onclose = (_event: { code: number }) => {};
  onmessage = (_event: { data: string }) => {};
  constructor() {
    Socket.all.push(this);
  }
  send() {}
  /**
   * Reports the end at once, so awaiting the line's close needs no step of the fake clock.
   */
  close = (code = 1006) => this.end(code);
  begin() {
    this.readyState = 1;
    this.onopen();
  }
  end(code: number) {
    this.readyState = 3;
    this.onclose({ code });
  }
}
const ends = {
  address: () => 'ws://localhost',
  opened: vi.fn(),
  closed: vi.fn(),
  failed: vi.fn(),
  impossible: vi.fn(),
  heard: vi.fn(),
};
const start = () => {
  Socket.all = [];
  vi.useFakeTimers();
  vi.spyOn(net, 'WebSocket', 'get').mockReturnValue(Socket as never);
  const line = new ReconnectingSocket(ends, 30_000);
  line.connect();
  return line;
};
afterEach(() => {
  vi.useRealTimers();
});

test('a lost connection is retried after growing delays, which start over once a connection has opened', () => {
  start();
  // Each round ends the newest socket, then looks one millisecond before the delay is over and
  // again when it is. No socket opens in between, so the delay doubles until 32 seconds is capped
  // at 30.
  const waits = [2, 4, 8, 16, 30, 30].map((seconds) => {
    const tries = Socket.all.length;
    Socket.all.at(-1)!.end(1006);
    vi.advanceTimersByTime(seconds * 1000 - 1);
    const early = Socket.all.length - tries;
    vi.advanceTimersByTime(1);
    return [early, Socket.all.length - tries];
  });
  expect(waits).toEqual(Array(6).fill([0, 1]));
  Socket.all.at(-1)!.begin();
  Socket.all.at(-1)!.end(1001);
  vi.advanceTimersByTime(2000);
  // Seven sockets exist after the six retries. The eighth comes after only two seconds because the
  // seventh had opened.
  expect(Socket.all).toHaveLength(8);
});

test('an attempt to connect that gets no response is abandoned and repeated', () => {
  start();
  vi.advanceTimersByTime(14_000);
  expect(Socket.all).toHaveLength(1);
  // The attempt is given up at 15 seconds and repeated 2 seconds later, at 17, so the clock now
  // stands at 18.
  vi.advanceTimersByTime(4_000);
  expect(Socket.all).toHaveLength(2);
  Socket.all[1]!.begin();
  // This goes past the second attempt's own limit of 15 seconds, which opening must have
  // cancelled, but stays short of the first ping at 25.
  vi.advanceTimersByTime(20_000);
  expect(Socket.all).toHaveLength(2);
});

test('a refused token ends the retries, and late messages of a closed socket are ignored', async () => {
  const line = start();
  Socket.all[0]!.begin();
  Socket.all[0]!.onmessage({ data: 'no JSON' });
  Socket.all[0]!.onmessage({ data: '{"type":"a"}' });
  expect(ends.heard.mock.calls).toEqual([[{ type: 'a' }]]);
  Socket.all[0]!.end(4001);
  vi.advanceTimersByTime(60_000);
  expect(Socket.all).toHaveLength(1);

  // A refused token stops only the automatic retries; an explicit call connects again.
  line.connect();
  const second = Socket.all[1]!;
  second.begin();
  await line.close();
  ends.heard.mockClear();
  second.onmessage({ data: '{"type":"late"}' });
  vi.advanceTimersByTime(60_000);
  expect(ends.heard).not.toHaveBeenCalled();
  expect([line.open, Socket.all.length]).toEqual([false, 2]);
});

test.each([
  ['falls silent after it has answered pings is replaced', true, 2],
  ['has never answered pings is kept', false, 1],
])('a connection that %s', async (_, answers, made) => {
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
      // Opening has to wait for a timer, because the handlers are assigned after the constructor
      // returns.
      setTimeout(() => this.onopen());
    }
    send() {
      if (answers && reachable) setTimeout(() => this.onmessage({ data: '{"type":"pong"}' }));
    }
    // The close event never comes, because the other side no longer responds.
    close() {}
  }
  vi.spyOn(net, 'WebSocket', 'get').mockReturnValue(Socket as never);
  const nothing = () => {};
  const ends = { opened: nothing, closed: nothing, failed: nothing, impossible: nothing, heard: nothing };
  const line = new ReconnectingSocket({ address: () => 'ws://service', ...ends }, 60_000);
  line.connect();
  await vi.advanceTimersByTimeAsync(600_000);
  expect(sockets).toHaveLength(1);
  reachable = false;
  // The first unanswered ping is noticed by the next one, 25 seconds later, and the retry follows
  // after 2 more. That takes at most 52 seconds, so 55 are enough for one replacement.
  await vi.advanceTimersByTimeAsync(55_000);
  expect(sockets).toHaveLength(made);
  // Not awaited: without a close event, the promise resolves only when the fake clock moves on.
  void line.close();
  await vi.advanceTimersByTimeAsync(600_000);
  expect([sockets.length, vi.getTimerCount()]).toEqual([made, 0]);
});
