/*
 * Tests the connection, pointer, state, key and geometry code behind the remote screen without a
 * network. A fake socket records what the link opens and sends, and the tests play the server by
 * calling its handlers themselves. Timers are fake, so pauses pass only when a test advances them.
 * The list of created sockets is static and therefore shared, so it is emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { ScreenTicket } from '@/lib/records/screen';
import { toRemote } from './geometry';
import { isPasteShortcut, keyMessage } from './keys';
import { RemotePointer } from './pointer';
import { ScreenLink } from './screen-link';
import { SCREEN_INITIAL_STATE, screenPhase, screenReducer } from './screen-state';

/**
 * `readyState` equals `OPEN` from the start, so code that compares the two sees an open socket at
 * once and the tests need no opening step.
 */
class FakeSocket {
  static readonly OPEN = 1;
  static made: FakeSocket[] = [];
  readyState = 1;
  sent: unknown[] = [];
  closedWith: number | undefined;
  onmessage: (event: { data: unknown }) => void = () => {};
  onclose: (event: { code: number }) => void = () => {};
  constructor(readonly url: string) {
    FakeSocket.made.push(this);
  }
  send = (text: string) => this.sent.push(JSON.parse(text));
  /**
   * Records the code without calling `onclose`, unlike a real socket. A test that needs the close
   * event has to fire it.
   */
  close = (code: number) => {
    this.closedWith = code;
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.stubGlobal('WheelEvent', { DOM_DELTA_LINE: 1, DOM_DELTA_PAGE: 2 });
  FakeSocket.made = [];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const events = () => ({
  onTicket: vi.fn(),
  onMessage: vi.fn(),
  onPicture: vi.fn(),
  onRetry: vi.fn(),
  onGivenUp: vi.fn(),
});
const ticket: ScreenTicket = { url: 'wss://screen.example/s?t=1', can_control: true };
/**
 * Advancing by zero milliseconds still lets pending promise callbacks run, which is enough for a
 * ticket to arrive and the link to open its socket.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

test('a lost connection is retried, with pauses that grow until the screen responds', async () => {
  const heard = events();
  const link = new ScreenLink(
    async () => ticket,
    () => 960,
    heard,
  );
  await settle();
  // The ticket's URL already has a query, so the link's own parameters follow with `&`. The width
  // is the 960 that the callback returns.
  expect(FakeSocket.made[0]!.url).toBe('wss://screen.example/s?t=1&max_width=960&fps=8');
  // 1006 is the code that browsers report when a connection ends without a close frame. `at(-1)`
  // picks the newest socket, so each call drops the current connection.
  const drop = () => FakeSocket.made.at(-1)!.onclose({ code: 1006 });
  drop();
  await vi.advanceTimersByTimeAsync(1000);
  drop();
  await vi.advanceTimersByTimeAsync(1000);
  // After the second loss one second isn't enough: there are still two sockets, and the third
  // appears only after another second.
  expect(FakeSocket.made).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1000);
  expect(FakeSocket.made).toHaveLength(3);
  // Unreadable data must not throw. The valid message after it resets the pause, which is why one
  // second is enough for the fourth socket.
  FakeSocket.made[2]!.onmessage({ data: 'no json' });
  FakeSocket.made[2]!.onmessage({ data: '{"type":"hello"}' });
  drop();
  await vi.advanceTimersByTimeAsync(1000);
  expect(FakeSocket.made).toHaveLength(4);
  link.close();
  expect(FakeSocket.made[3]!.closedWith).toBe(1000);
});

// The last column holds the arguments of `onGivenUp`: the error and whether screens are missing
// altogether. When the ticket request fails there is no socket, so the code 0 in those rows is
// never used.
test.each([
  ['the socket', async () => ticket, 4403, ['not_allowed', false]],
  ['the ticket request', () => Promise.reject(new ApiError(409, 'Schläft')), 0, ['Schläft', false]],
  ['a service without screens', () => Promise.reject(new ApiError(404, '')), 0, ['screen_unreachable', true]],
])('the connection isn’t retried after a refusal by %s', async (_who, getTicket, code, reason) => {
  const heard = events();
  const link = new ScreenLink(getTicket, () => 960, heard);
  await settle();
  FakeSocket.made[0]?.onclose({ code });
  // A minute is far longer than the pauses in the retry test, so a retry after the refused socket
  // would show up as a second one.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(heard.onGivenUp.mock.calls).toEqual([reason]);
  expect(FakeSocket.made.length).toBeLessThan(2);
  link.close();
});

test('a ticket that arrives after the view was closed opens no connection', async () => {
  // Replaced by the promise's own `resolve` when the link asks for a ticket, so the test can
  // deliver the ticket after `close`.
  let resolveTicket = (_: ScreenTicket) => {};
  const link = new ScreenLink(
    () => new Promise((resolve) => (resolveTicket = resolve)),
    () => 960,
    events(),
  );
  link.close();
  resolveTicket(ticket);
  await settle();
  expect(FakeSocket.made).toEqual([]);
});

test('a button is released at the last point inside the picture, and quick moves are combined', () => {
  const sent: object[] = [];
  const pointer = new RemotePointer((message) => sent.push(message));
  pointer.down({ x: 10, y: 10 }, 0);
  // No timer runs between these moves: 11 is sent at once, while 12 and 13 wait. The release
  // outside the picture then uses 13, the last known point, and the waiting move isn't sent
  // separately. `letGo` adds nothing, because no button is held any more.
  for (const x of [11, 12, 13]) pointer.move({ x, y: 10 });
  pointer.up(null);
  pointer.letGo();
  vi.runAllTimers();
  expect(sent).toEqual([
    { type: 'pointer', action: 'down', x: 10, y: 10, button: 'left' },
    { type: 'pointer', action: 'move', x: 11, y: 10 },
    { type: 'pointer', action: 'up', x: 13, y: 10, button: 'left' },
  ]);
});

test('messages from the screen change its state, and keep the fields that they leave out', () => {
  // The width of 0 in the next message must not replace 1200, and `you` must survive although the
  // message omits it.
  const known = { ...SCREEN_INITIAL_STATE, width: 1200, you: 'me' };
  const hello = screenReducer(known, { type: 'hello', running: true, width: 0, can_control: true });
  expect(hello).toMatchObject({ width: 1200, you: 'me', conn: 'open', controller: 'agent' });
  // 'me' and 'you' are user ids here. Control counts as one's own only if `controller_user` equals
  // the state's `you`, so the second id gives 'other'.
  const phases = [
    known,
    hello,
    screenReducer(hello, { type: 'control', controller: 'user', controller_user: 'me' }),
    screenReducer(hello, { type: 'control', controller: 'user', controller_user: 'you' }),
    screenReducer(hello, { type: 'stopped' }),
    screenReducer(hello, { type: 'hello', available: false }),
    { ...hello, conn: 'closed' as const },
  ].map(screenPhase);
  expect(phases).toEqual(['connecting', 'agent', 'me', 'other', 'stopped', 'unavailable', 'reconnecting']);
});

/**
 * Each letter in `held` stands for a modifier: c, m, a and s for Ctrl, Meta, Alt and Shift, g for
 * AltGraph. `code` is the same physical key for every press.
 */
const press = (key: string, held = '') => ({
  key,
  code: 'KeyV',
  ctrlKey: held.includes('c'),
  metaKey: held.includes('m'),
  altKey: held.includes('a'),
  shiftKey: held.includes('s'),
  getModifierState: (name: string) => name === 'AltGraph' && held.includes('g'),
});

// Alt with '@' is text on a Mac, where that key types characters, but Alt+V is a shortcut
// elsewhere. AltGraph also reports Ctrl and Alt, yet must give text. The Cyrillic letter falls
// back to the physical key, and Meta becomes Ctrl.
test.each<[key: string, held: string, message: unknown, mac?: boolean]>([
  ['ä', '', { type: 'text', text: 'ä' }],
  ['@', 'a', { type: 'text', text: '@' }, true],
  ['v', 'ma', { type: 'key', keys: 'ctrl+alt+v' }, true],
  ['v', 'a', { type: 'key', keys: 'alt+v' }],
  ['@', 'cag', { type: 'text', text: '@' }],
  [' ', '', { type: 'key', keys: 'space' }],
  ['Enter', 's', { type: 'key', keys: 'shift+enter' }],
  ['V', 'ms', { type: 'key', keys: 'ctrl+shift+v' }],
  ['м', 'c', { type: 'key', keys: 'ctrl+v' }],
  ['Escape', '', { type: 'key', keys: 'escape' }],
  ['Escape', 's', null],
  ['Shift', 's', null],
  ['Dead', '', null],
])(
  'the key %s with the modifiers "%s" is converted for the remote screen',
  (key, held, message, mac = false) => {
    expect(keyMessage(press(key, held), mac)).toEqual(message);
  },
);

test('pasting has one shortcut on each system', () => {
  const on = (mac: boolean) =>
    ['m', 'c', 'ms', 'mc'].filter((held) => isPasteShortcut(press('v', held), mac));
  expect([on(true), on(false)]).toEqual([['m'], ['c']]);
});

test('a point outside the picture isn’t on the remote screen', () => {
  // The picture is scaled by 500 / 800 = 0.625 to 500 × 500 and centred, which leaves 250 empty
  // pixels on either side. So x = 500 becomes (500 − 250) / 0.625 = 400, and x = 249 is just
  // outside.
  const [stage, remote] = [
    { width: 1000, height: 500 },
    { width: 800, height: 800 },
  ];
  expect(toRemote({ x: 500, y: 250 }, stage, remote)).toEqual({ x: 400, y: 400 });
  expect(toRemote({ x: 249, y: 250 }, stage, remote)).toBeNull();
});
