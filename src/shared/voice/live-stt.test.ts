/*
 * Drives LiveStt through a fake socket that records what is sent and lets a test speak as the
 * service. The tests follow an utterance from open() through queued sound to the final text, then
 * the ways in which it can fail, with `lost` collecting the codes that reach onError. The parser
 * of service messages and the conversion of sound to WAV are checked at the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { liveSttUrl, parseServerMessage } from './live-messages';
import { LiveStt } from './live-stt';
import { floatToPcm16, pcmToWav } from './pcm';

/** Stands in for the WebSocket to the service. */
class Line {
  /**
   * LiveStt makes its socket itself, during open(), so tests reach the newest one here.
   */
  static last: Line;
  sent: unknown[] = [];
  onopen = () => {};
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onclose: (() => void) | null = null;
  constructor(readonly url: string) {
    Line.last = this;
  }
  send(data: unknown) {
    // Keeps only the type of a text message and the length of a sound chunk, so that order is easy
    // to compare.
    this.sent.push(typeof data === 'string' ? JSON.parse(data).type : (data as Uint8Array).byteLength);
  }
  close() {
    this.sent.push('closed');
  }
  say = (message: object) => this.onmessage?.({ data: JSON.stringify(message) });
}

const lost: string[] = [];
const newStream = () =>
  new LiveStt({
    Socket: Line as unknown as new (url: string) => WebSocket,
    url: 'ws://service/stream',
    token: 'secret',
    lang: 'de',
    onError: (code) => lost.push(code),
  });
const chunk = (bytes: number) => new Uint8Array(bytes);

beforeEach(() => {
  vi.useFakeTimers();
  lost.length = 0;
});
afterEach(() => vi.useRealTimers());

test('sound recorded before the service is ready is sent first, and the end of the phrase after it', async () => {
  const stream = newStream();
  const opened = stream.open();
  const line = Line.last;
  stream.push(chunk(1));
  // With one byte already queued, this chunk would exceed the queue's limit and is dropped. The
  // smaller one after it still fits.
  stream.push(chunk(320_000));
  stream.push(chunk(2));
  const final = stream.end();
  // Sound pushed after end() is ignored, even though the queue hasn't been sent yet.
  stream.push(chunk(3));
  line.onopen();
  expect(line.sent).toEqual(['start']);
  line.say({ type: 'ready' });
  await opened;
  expect(line.sent).toEqual(['start', 1, 2, 'end']);
  line.say({ type: 'final', text: 'Ja.' });
  expect(await final).toBe('Ja.');
  expect(line.url).not.toContain('secret');
  await expect(stream.end()).rejects.toThrow('closed');
  expect([stream.text, lost]).toEqual(['Ja.', []]);
});

test.each([
  ['an error before it is ready', { type: 'error', code: 'busy' }, 'busy'],
  ['an error without a code', { type: 'error' }, 'failed'],
  ['silence', null, 'timeout'],
])('a stream fails to open after %s', async (_, message, code) => {
  const stream = newStream();
  // The expectation is attached before the failure happens, so the rejection never goes unhandled.
  const opened = expect(stream.open()).rejects.toThrow(code);
  if (message) Line.last.say(message);
  else await vi.advanceTimersByTimeAsync(4000);
  await opened;
  expect([Line.last.sent, lost]).toEqual([['closed'], []]);
});

test('a broken stream is reported once: by end() if that is pending, else by onError', async () => {
  const open = async () => {
    const stream = newStream();
    const opened = stream.open();
    Line.last.say({ type: 'ready' });
    await opened;
    return stream;
  };
  await open();
  // Taken out first, because the stream removes its handlers from the socket when it closes. The
  // second call then finds the stream closed and reports nothing.
  const { onclose } = Line.last;
  onclose?.();
  onclose?.();
  expect(lost).toEqual(['closed']);

  const late = expect((await open()).end(500)).rejects.toThrow('timeout');
  await vi.advanceTimersByTimeAsync(500);
  await late;
  const waiting = await open();
  const cancelled = expect(waiting.end()).rejects.toThrow('cancelled');
  waiting.cancel();
  await cancelled;
  expect(Line.last.sent).toEqual(['end', 'cancel', 'closed']);
  expect(lost).toEqual(['closed']);
});

test('unreadable messages of the service are ignored, and invalid fields replaced', () => {
  // Valid JSON that isn't an object has no `type` either, and binary data is never parsed.
  expect(['{', 'null', '7', '{"type":"new"}', new ArrayBuffer(2)].map(parseServerMessage)).toEqual(
    Array(5).fill(null),
  );
  expect(parseServerMessage('{"type":"partial","text":7}')).toEqual({
    type: 'partial',
    text: '',
    stable: '',
  });
  expect(liveSttUrl('https://api.example/')).toBe('wss://api.example/bolm/transcribe/stream');
});

test('recorded chunks become a WAV file', () => {
  expect([...floatToPcm16(new Float32Array([1, -1, 1.5, 0]))]).toEqual([32_767, -32_768, 32_767, 0]);
  const file = Buffer.from(pcmToWav([new Uint8Array([1, 2]), new Uint8Array([3, 4])]));
  expect(file.toString('latin1', 0, 4) + file.toString('latin1', 8, 16)).toBe('RIFFWAVEfmt ');
  // The size at byte 4 leaves out the first 8 bytes: 44 of header and 4 of sound, less 8, make 40.
  expect([file.readUInt32LE(4), file.readUInt32LE(24), file.readUInt32LE(40)]).toEqual([40, 16_000, 4]);
  expect([...file.subarray(44)]).toEqual([1, 2, 3, 4]);
});
