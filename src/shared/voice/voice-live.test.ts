/*
 * Drives the voice client over a fake socket and fake timers. The tests play the service through
 * `open` and `say`. What the client sends lands in `sent` and what its callbacks receive lands in
 * `heard`, so both can be compared in order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { VoiceLiveClient, voiceLiveUrl } from './voice-live';

/** Stands in for the WebSocket to the service. */
class Line {
  /**
   * The client creates its socket itself, so the newest one is kept here for `start` to return.
   */
  static last: Line;
  readyState = 0;
  sent: unknown[] = [];
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onclose: (() => void) | null = null;
  onerror: (() => void) | null = null;
  constructor(readonly url: string) {
    Line.last = this;
  }
  send = (data: unknown) => void this.sent.push(typeof data === 'string' ? JSON.parse(data) : data);
  /**
   * The close code joins the sent frames, which shows that it comes after the last of them.
   */
  close = (code: number) => void this.sent.push(code);
  open() {
    this.readyState = 1;
    this.onopen?.();
  }
  say = (message: unknown) =>
    this.onmessage?.({ data: message instanceof ArrayBuffer ? message : JSON.stringify(message) });
}

let heard: unknown[];
function start() {
  heard = [];
  const client = new VoiceLiveClient({
    Socket: Line as unknown as new (url: string) => WebSocket,
    url: voiceLiveUrl('https://service/'),
    token: 'secret',
    lang: 'de',
    place: { kind: 'dm' },
    agentId: 'ada',
    onAudio: (sound) => heard.push(sound.byteLength),
    onTranscript: (...words) => heard.push(words),
    onHangup: () => heard.push('hangup'),
    onEnd: (reason) => heard.push(reason),
  });
  client.start();
  return { client, line: Line.last };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a conversation passes on sound, transcripts and the hang-up, and reports no reason when it is stopped', () => {
  const { client, line } = start();
  // The socket is still connecting, so this sound is dropped and not sent later.
  client.sendAudio(new Uint8Array(1));
  line.open();
  client.sendAudio(new Uint8Array(2));
  line.say(new ArrayBuffer(4));
  // A transcript is partial only if the field is exactly true, so 'yes' arrives as false.
  line.say({ type: 'transcript', role: 'user', text: 'Hallo', partial: 'yes' });
  // Neither an error marked as not fatal nor a frame that can't be parsed ends the conversation.
  line.say({ type: 'error', code: 'slow', fatal: false });
  line.onmessage?.({ data: 'no JSON' });
  line.say({ type: 'hangup' });
  // One ping is due after 20 seconds. The 60 seconds after `stop` add none, because the interval
  // is cleared.
  vi.advanceTimersByTime(20_000);
  client.stop();
  vi.advanceTimersByTime(60_000);
  expect(line.url).toBe('wss://service/bolm/voice/live');
  expect(line.sent).toEqual([
    { type: 'start', token: 'secret', lang: 'de', place: { kind: 'dm' }, agent_id: 'ada' },
    new Uint8Array(2),
    { type: 'ping' },
    { type: 'end' },
    1000,
  ]);
  expect(heard).toEqual([4, ['user', 'Hallo', false], 'hangup']);
});

test.each<[string, (line: Line) => void]>([
  ['connect', (line) => line.onerror?.()],
  ['closed', (line) => line.onclose?.()],
  ['limit:minutes', (line) => line.say({ type: 'limit', reason: 'minutes' })],
  ['busy', (line) => line.say({ type: 'error', code: 'busy' })],
  ['failed', (line) => line.say({ type: 'error' })],
])('the end of a conversation is reported once, with its reason: %s', (reason, happens) => {
  const { line } = start();
  line.open();
  happens(line);
  // The client has removed its close handler by now, so this adds no second reason.
  line.onclose?.();
  expect([heard, line.sent.at(-1)]).toEqual([[reason], 1000]);
});
