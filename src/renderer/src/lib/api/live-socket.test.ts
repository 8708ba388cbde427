// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getReconnectAt, type LiveEvent, reconnectNow, renewConnection } from './live-socket';
import { onOrgForbidden } from './org-forbidden';
import { Transport } from './transport';

/**
 * Plays the browser's WebSocket, driven entirely by the test: nothing opens, answers or closes
 * until a test or the code under test calls a method here. The handlers start as empty functions
 * that connectLive replaces with its own.
 */
class FakeSocket {
  readyState = 0;
  sent: LiveEvent[] = [];
  onopen = () => {};
  onmessage = (_event: { data: string }) => {};
  onerror = () => {};
  onclose: ((event: { code: number; reason: string }) => void) | null = () => {};
  constructor(readonly url: string) {}
  send(text: string) {
    this.sent.push(JSON.parse(text));
  }
  /**
   * Fires the close handler synchronously, whereas a real socket reports its close later.
   */
  close() {
    this.drop(1000);
  }
  open() {
    this.readyState = 1;
    this.onopen();
  }
  drop(code = 1006) {
    // A socket closes only once. A second close event would run lost again and schedule another
    // attempt.
    if (this.readyState === 3) return;
    this.readyState = 3;
    // The handler can be null, because abandon removes it before it calls close.
    this.onclose?.({ code, reason: '' });
  }
}

let sockets: FakeSocket[];
let states: string[];
let events: LiveEvent[];
let stop: () => void;
let client: Transport;
const last = () => sockets.at(-1)!;

function connect(hooks = {}) {
  stop = client.connect(
    (event) => events.push(event),
    (state) => states.push(state),
    (first) => [{ type: first ? 'hello' : 'again' }],
    hooks,
  );
}

beforeEach(() => {
  // Date.now is faked too, so the waits computed from getReconnectAt are exact to the millisecond.
  vi.useFakeTimers({ now: 1_000_000 });
  [sockets, states, events] = [[], [], []];
  // The ampersand in the token lets the address test prove the encoding: it must arrive as %26.
  client = new Transport('https://x', 'wss://live.test', 't&k', {
    createSocket: (url) => {
      const socket = new FakeSocket(url);
      sockets.push(socket);
      return socket as unknown as WebSocket;
    },
  });
});

afterEach(() => {
  // The countdown and the renewal listeners belong to the module, so a connection left running
  // would react to the next test's renewConnection.
  stop();
  vi.useRealTimers();
});

test('the socket sends a greeting and pings, and passes on the events of the service', () => {
  connect();
  // Must be dropped rather than queued, as its absence from the sent list shows.
  client.send({ type: 'too early' });
  last().open();
  client.send({ type: 'now' });
  // One ping interval. The ping goes out first, then the greeting with `first` false, which adds
  // 'again'.
  vi.advanceTimersByTime(25_000);
  expect(last().sent.map(({ type }) => type)).toEqual(['hello', 'now', 'ping', 'again']);
  // Only the first message may reach the listener: a pong is filtered out, and the others have no
  // type or can't be parsed.
  for (const data of ['{"type":"a","data":1}', '{"type":"pong"}', '{"data":1}', 'null', 'no json'])
    last().onmessage({ data });
  expect(events).toEqual([{ type: 'a', data: 1 }]);
  expect(states).toEqual(['connecting', 'live']);
});

test.each([
  [undefined, ''],
  [null, '&org=personal'],
  ['o 1', '&org=o%201'],
])('for the context %j, the address of the socket ends with %j', (org, suffix) => {
  client.setContext(org);
  connect();
  expect(last().url).toBe(`wss://live.test/ws/bolm?token=t%26k${suffix}`);
});

test.each([
  ['refuses connections', () => {}],
  ['closes connections immediately', () => last().open()],
  [
    'greets connections and soon closes them',
    () => {
      last().open();
      last().onmessage({ data: '{"type":"connected"}' });
      // Stays just below the 10 seconds that count as stable, so the greeting alone doesn't reset
      // the delay.
      vi.advanceTimersByTime(9_000);
    },
  ],
])('the delay between attempts grows while the service %s', (_what, meet) => {
  connect();
  // Each wait doubles until the sixth, where 32 seconds is capped at 30.
  const delays = [1, 2, 4, 8, 16, 30, 30].map((seconds) => {
    meet();
    last().drop();
    const wait = getReconnectAt()! - Date.now();
    // Stopping one millisecond early shows that the attempt starts exactly at the announced time.
    vi.advanceTimersByTime(wait - 1);
    const before = sockets.length;
    vi.advanceTimersByTime(1);
    expect(sockets.length).toBe(before + 1);
    return [seconds * 1000, wait];
  });
  expect(delays.every(([expected, wait]) => expected === wait)).toBe(true);
});

test('the delay starts at one second again after a socket stayed open for a while', () => {
  connect();
  // Three losses raise the next delay to 8 seconds. Reconnecting by hand skips the wait but
  // doesn't reset the count.
  for (let i = 0; i < 3; i++) {
    last().drop();
    reconnectNow();
  }
  last().open();
  vi.advanceTimersByTime(10_000);
  last().drop();
  expect(getReconnectAt()).toBe(Date.now() + 1000);
});

test('a socket that only looks open is replaced after a ping without a response', () => {
  connect();
  const [first] = sockets;
  first!.open();
  vi.advanceTimersByTime(25_000);
  // Never reaches the listener, but marks the socket as heard, so the second ping at 50 seconds
  // still finds it alive.
  first!.onmessage({ data: '{"type":"pong"}' });
  vi.advanceTimersByTime(25_000);
  expect(states).toEqual(['connecting', 'live']);
  // Imitates a dead connection whose close event never comes, so abandon has to report the loss
  // itself.
  first!.close = () => {};
  // At 75 seconds the unanswered second ping is noticed, and one second later the retry opens a
  // new socket.
  vi.advanceTimersByTime(26_000);
  expect(states).toEqual(['connecting', 'live', 'offline', 'connecting']);
  expect(sockets).toHaveLength(2);
});

test('an attempt to connect that takes too long is abandoned and repeated', () => {
  connect();
  vi.advanceTimersByTime(14_000);
  expect(sockets).toHaveLength(1);
  vi.advanceTimersByTime(2_000);
  expect(sockets).toHaveLength(2);
  last().open();
  vi.advanceTimersByTime(15_000);
  expect(states.at(-1)).toBe('live');
});

test.each([
  ['open', () => last().open()],
  ['opening', () => {}],
  ['waiting to try again', () => last().drop()],
])('after a sleep, a connection that is %s is replaced immediately', (_what, meet) => {
  connect();
  meet();
  renewConnection();
  expect(states.at(-1)).toBe('offline');
  // Runs the zero-delay timer in which renewConnection starts the new attempt.
  vi.advanceTimersByTime(0);
  expect(sockets).toHaveLength(2);
  last().open();
  expect([states.at(-1), client.live]).toEqual(['live', last()]);
  // Long enough for a leftover retry timer to open a third socket, but short of the first ping at
  // 25 seconds.
  vi.advanceTimersByTime(24_000);
  expect(sockets).toHaveLength(2);
});

test('the person can reconnect immediately, but a second click starts no further attempt', () => {
  connect();
  last().drop();
  expect([reconnectNow(), reconnectNow()]).toEqual([true, false]);
  expect([sockets.length, getReconnectAt()]).toEqual([2, null]);
  vi.advanceTimersByTime(5_000);
  expect(sockets.length).toBe(2);
});

test('a forbidden organisation is reported once, and the socket doesn’t reconnect', () => {
  const forbidden = vi.fn();
  const end = onOrgForbidden(forbidden);
  connect();
  last().open();
  last().drop(4403);
  // Finds neither a socket to abandon nor a pending attempt, since lost returned before scheduling
  // one.
  renewConnection();
  vi.advanceTimersByTime(60_000);
  expect(forbidden).toHaveBeenCalledTimes(1);
  expect([sockets.length, states.at(-1), getReconnectAt()]).toEqual([1, 'offline', null]);
  end();
});

test('an ended connection doesn’t reconnect', () => {
  connect();
  last().open();
  last().drop();
  stop();
  renewConnection();
  vi.advanceTimersByTime(60_000);
  expect([sockets.length, getReconnectAt(), client.live]).toEqual([1, null, null]);
});

test('the callback for a disconnect may end the connection', () => {
  // Here stop runs in the middle of lost, so the second check of `stopped` is what prevents the
  // retry.
  connect({ closed: () => stop() });
  last().drop();
  vi.advanceTimersByTime(60_000);
  expect(sockets.length).toBe(1);
});

test('after a listener has failed, the next event still arrives', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Connects without the helper because the listener itself must throw, but still sets `stop` for
  // the cleanup.
  stop = client.connect(
    (event) => {
      if (event.type === 'bad') throw new Error('no');
      events.push(event);
    },
    () => {},
    () => [],
  );
  last().open();
  last().onmessage({ data: '{"type":"bad"}' });
  last().onmessage({ data: '{"type":"good"}' });
  expect(events).toEqual([{ type: 'good' }]);
  expect(logged).toHaveBeenCalledTimes(1);
});
