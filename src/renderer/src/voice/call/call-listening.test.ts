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

/**
 * Counts the microphones that are open now: `getUserMedia` adds one and stopping a track takes it
 * away, so 0 means that nothing was left open.
 */
let open: number;
let hear: (chunk: Uint8Array) => void;
let over: AbortController;
const onSound = vi.fn();
const transcribeStream = vi.fn();

beforeEach(() => {
  open = 0;
  over = new AbortController();
  onSound.mockReset();
  transcribeStream.mockReset().mockResolvedValue({ url: 'ws://service', token: '' });
  vi.stubGlobal('navigator', {
    mediaDevices: {
      getUserMedia: async () => {
        open += 1;
        const track = Object.assign(new EventTarget(), {
          readyState: 'live',
          stop() {
            // A track can be stopped twice, by the abort and again when the capture fails. Only
            // the first stop counts, or `open` would fall below 0.
            if (track.readyState === 'live') open -= 1;
            track.readyState = 'ended';
          },
        });
        return { getTracks: () => [track] };
      },
    },
  });
  vi.mocked(startPcmCapture).mockImplementation(async (_stream, onChunk) => {
    // Lets a test play the microphone: what it passes to `hear` takes the same way as a recorded
    // chunk.
    hear = onChunk;
    return { level: () => 0, stop: async () => {} };
  });
  setApi({ transcribeStream } as unknown as ApiClient);
});
afterEach(() => {
  vi.unstubAllGlobals();
  setApi(undefined);
});

const start = (gated = () => false) =>
  startCallListening({
    signal: over.signal,
    gated,
    playLevel: () => 0,
    deaf: () => false,
    onSound,
    onLost: () => {},
  });

test('hanging up or muting while the microphone is being opened closes it immediately', async () => {
  let fail = () => {};
  // Leaves the capture pending, with the microphone already open, until the test calls `fail`.
  vi.mocked(startPcmCapture).mockReturnValue(new Promise((_, reject) => (fail = reject)));
  const started = start().catch(({ code }) => code);
  await vi.waitFor(() => expect(open).toBe(1));
  over.abort();
  // Checked before `fail`, so the abort itself must have closed the microphone, not the handling
  // of the failed capture.
  expect(open).toBe(0);
  fail();
  expect(await started).toBe('audio-capture');
});

test('a call needs a service that supports streams, but unmuting does not check this again', async () => {
  transcribeStream.mockResolvedValueOnce(null);
  expect(await start().catch(({ code }) => code)).toBe('unavailable');
  expect(open).toBe(0);
  await (await start()).stop();
  // This check never finishes. The second start gets past it only because the first one has put
  // the client on record as supporting streams.
  transcribeStream.mockReturnValue(new Promise(() => {}));
  await (await start()).stop();
  expect(open).toBe(0);
});

test('the last words are heard although hanging up plays a sound', async () => {
  let sounds = false;
  const listening = await start(() => sounds);
  // Not awaited, because `stop` has to read `gated` while it is still false. The sound begins on
  // the next line, before the last chunk arrives.
  void listening.stop();
  sounds = true;
  const voice = new Uint8Array(new Int16Array(2048).fill(3000).buffer);
  hear(voice);
  // The chunk must come through with its samples of 3000. If the gate saw the new value of
  // `sounds`, it would deliver silence instead.
  expect(onSound.mock.calls).toEqual([[voice]]);
});
