// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { setApi } from '@/store/state';
import { startCallListening } from './call-listening';

vi.mock('../dictation-block', () => ({ mayUseMicrophone: async () => true }));
vi.mock('@/lib/audio/pcm-capture', async (actual) => ({
  ...(await actual<object>()),
  startPcmCapture: vi.fn(),
}));

class Line {
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: (() => void) | null = null;
  constructor() {
    lines.push(this);
  }
  say = (message: object) => this.onmessage?.({ data: JSON.stringify(message) });
  /** Chunks that aren't silent. */
  heard = 0;
  send = (data: string | Uint8Array) => {
    if (typeof data !== 'string' && data.some(Boolean)) this.heard += 1;
  };
  close() {}
}

let lines: Line[];
let open: number;
let hear: (chunk: Uint8Array) => void;
/** How many bytes of sound each upload held. */
let uploads: number[];
let over: AbortController;
const onLost = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  lines = [];
  uploads = [];
  open = 0;
  over = new AbortController();
  onLost.mockReset();
  vi.stubGlobal('WebSocket', Line);
  vi.stubGlobal('navigator', {
    mediaDevices: {
      getUserMedia: async () => {
        open += 1;
        const track = Object.assign(new EventTarget(), {
          readyState: 'live',
          stop() {
            if (track.readyState === 'live') open -= 1;
            track.readyState = 'ended';
          },
        });
        return { getTracks: () => [track] };
      },
    },
  });
  vi.mocked(startPcmCapture).mockImplementation(async (_stream, onChunk) => {
    hear = onChunk;
    return { level: () => 0, stop: async () => {} };
  });
  setApi({
    transcribeStream: async () => ({ url: 'ws://service', token: '' }),
    transcribe: async (wav: Blob) => {
      uploads.push(wav.size - 44);
      return 'Please do not';
    },
  } as unknown as ApiClient);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setApi(undefined);
});

const start = (gated = () => false) =>
  startCallListening({
    lang: 'en',
    signal: over.signal,
    gated,
    playLevel: () => 0,
    deaf: () => false,
    onSound: () => {},
    onText: () => {},
    onBack: () => {},
    onLost,
  });
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

test('who hangs up or mutes while the line is being made is heard no more at once', async () => {
  const started = start().catch(({ code }) => code);
  await pass();
  expect(open).toBe(1);
  over.abort();
  expect(open).toBe(0);
  await pass(4000);
  expect([await started, open]).toEqual(['connect', 0]);
});

test('a transcript that the service ends by itself is followed by another one', async () => {
  const starting = start();
  await pass();
  lines[0]!.say({ type: 'ready' });
  const listening = await starting;
  lines[0]!.say({ type: 'final', text: 'Please do not' });
  expect(onLost.mock.calls).toEqual([['transcript']]);
  expect([await listening.renew(), uploads]).toEqual(['Please do not', []]);
  // With nothing in it, the next one might end as soon.
  lines[1]!.say({ type: 'ready' });
  await pass();
  lines[1]!.say({ type: 'final', text: '' });
  expect(onLost.mock.calls[1]).toEqual(['line']);
  void listening.stop();
});

const voice = new Uint8Array(new Int16Array(2048).fill(3000).buffer);

test('clear speech without words counts as a lost line, and the next one hears it all', async () => {
  const starting = start();
  await pass();
  lines[0]!.say({ type: 'ready' });
  const listening = await starting;
  const speak = (chunks: number) => {
    for (let i = 0; i < chunks; i += 1) hear(voice);
  };
  // Somebody who works beside the microphone.
  for (let i = 0; i < 100; i += 1) {
    speak(1);
    for (let quiet = 0; quiet < 4; quiet += 1) hear(new Uint8Array(4096));
  }
  expect(onLost).not.toHaveBeenCalled();
  speak(32);
  expect(onLost.mock.calls).toEqual([['hearing']]);
  void listening.renew();
  lines[1]!.say({ type: 'ready' });
  expect(lines[1]!.heard).toBeGreaterThanOrEqual(32);
  await pass();
  lines[1]!.say({ type: 'partial', text: 'Please' });
  speak(100);
  expect(onLost).toHaveBeenCalledOnce();
  void listening.stop();
});

test('the last sound is heard although hanging up makes one too', async () => {
  let sounds = false;
  const starting = start(() => sounds);
  await pass();
  lines[0]!.say({ type: 'ready' });
  const last = (await starting).stop();
  sounds = true;
  hear(voice);
  await pass();
  expect(lines[0]!.heard).toBe(1);
  lines[0]!.say({ type: 'final', text: 'Yes' });
  expect(await last).toBe('Yes');
});

test('what a line had not understood when it broke is uploaded, without the silence before it', async () => {
  const starting = start();
  await pass();
  lines[0]!.say({ type: 'ready' });
  const listening = await starting;
  for (let i = 0; i < 1000; i += 1) hear(new Uint8Array(4096));
  lines[0]!.say({ type: 'partial', text: 'Please do' });
  hear(new Uint8Array(4096));
  lines[0]!.onclose!();
  expect(onLost).toHaveBeenCalledWith('line');
  expect(await listening.renew()).toBe('Please do not');
  expect(uploads).toEqual([expect.any(Number)]);
  expect(uploads[0]).toBeLessThan(200 * 4096);
  // A line that answers needs no second opinion.
  lines[1]!.say({ type: 'ready' });
  const last = listening.stop(true);
  await pass();
  lines[1]!.say({ type: 'final', text: 'send it' });
  expect([await last, uploads.length, open]).toEqual(['send it', 1, 0]);
});

test.each([
  ['the end of a sentence', true, 'Please do not'],
  ['no more than a noise', false, ''],
])('what is said while the line stays away is %s to who hangs up', async (_, wanted, whole) => {
  const starting = start();
  await pass();
  lines[0]!.say({ type: 'ready' });
  const listening = await starting;
  lines[0]!.onclose!();
  void listening.renew();
  lines[1]!.onclose!();
  for (let i = 0; i < 3; i += 1) hear(voice);
  expect([await listening.stop(wanted), uploads.length]).toEqual([whole, wanted ? 1 : 0]);
});
