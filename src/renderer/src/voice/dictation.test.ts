// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { type TimeoutOptions, withTimeout } from '@/lib/api/timeout';
import { startPcmCapture } from '@/lib/audio/pcm-capture';
import { setApi } from '@/store/state';
import { Dictation } from './dictation';
import type { DictationNotice } from './dictation-notices';

// Nothing blocks dictation and access is granted, so every start gets as far as opening the
// microphone.
vi.mock('./dictation-block', () => ({
  dictationBlockReason: async () => null,
  mayUseMicrophone: async () => true,
}));
// Replaces only startPcmCapture and keeps the module's other exports real. Vitest hoists this call
// above the imports, so Dictation already receives the mock.
vi.mock('@/lib/audio/pcm-capture', async (real) => ({ ...(await real()), startPcmCapture: vi.fn() }));

/** The number of open microphones. */
let open: number;
/**
 * Delivers sound to the capture that was started last. The mocked startPcmCapture assigns it, so
 * it can't be called before a recording has begun.
 */
let say: (loudness: number, seconds?: number) => void;
/** Awaited before a microphone opens. */
let microphone: () => Promise<void>;
/** The uploads, each with its loudest sample and a function that responds to it. */
let uploads: { peak: number; answer: (text: string | Error) => void }[];
let dictations: Dictation[];

/**
 * Advances the fake clock. Even with 0 ms, promises that are waiting get the chance to settle.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

function composer() {
  const seen = { text: '', done: 0, notice: null as DictationNotice | null };
  const dictation = new Dictation({
    onStart: () => {},
    onText: (text) => (seen.text = text),
    onCancel: () => {},
    onNotice: (notice) => (seen.notice = notice),
    onDone: () => (seen.done += 1),
    onLevel: () => {},
  });
  dictations.push(dictation);
  return { dictation, seen };
}

beforeEach(() => {
  vi.useFakeTimers();
  open = 0;
  uploads = [];
  dictations = [];
  microphone = async () => {};
  vi.stubGlobal('navigator', {
    onLine: true,
    mediaDevices: {
      getUserMedia: async () => {
        await microphone();
        open += 1;
        const track = { stop: () => (open -= 1) };
        return { getTracks: () => [track] };
      },
    },
  });
  vi.mocked(startPcmCapture).mockImplementation(async (_stream, onChunk) => {
    let level = 0;
    // Sends eight chunks of 2048 samples for each second, all at once. The level stays until the
    // next call, so later ticks still measure it.
    say = (loudness, seconds = 1) => {
      level = loudness;
      for (let i = 0; i < seconds * 8; i += 1) {
        onChunk(new Uint8Array(new Int16Array(2048).fill(loudness * 32_767).buffer));
      }
    };
    return { level: () => level, stop: async () => {} };
  });
  setApi({
    // Without a stream address, openSpeech never opens a LiveStt, and all the sound goes through
    // `transcribe` below.
    transcribeStream: async () => null,
    transcribe: async (wav: Blob, _lang: string, limit: TimeoutOptions = {}) => {
      // The samples begin after the 44 bytes of the WAV header.
      const samples = new Int16Array((await wav.arrayBuffer()).slice(44));
      const asked = ({ signal }: { signal: AbortSignal }) =>
        new Promise<string>((settle, fail) => {
          // Without this, an upload that is aborted or times out would stay pending, and so would
          // the dictation that awaits it.
          signal.addEventListener('abort', () => fail(signal.reason));
          const answer = (text: string | Error) => (text instanceof Error ? fail(text) : settle(text));
          uploads.push({ peak: Math.max(...samples), answer });
        });
      return withTimeout(limit, asked);
    },
  } as unknown as ApiClient);
});
afterEach(() => {
  // Dropping must close the microphone synchronously, because the count is checked right
  // afterwards without waiting.
  for (const dictation of dictations) dictation.drop();
  expect(open).toBe(0);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setApi(undefined);
});

async function start({ dictation }: ReturnType<typeof composer>): Promise<void> {
  // Longer than the 500 ms after a change of state during which `toggle` ignores clicks.
  await pass(1000);
  dictation.toggle();
  await pass();
  expect([dictation.view().phase, open]).toEqual(['recording', 1]);
}

/**
 * Sends one second of sound, then lets the clock run, so that the 60 ms ticks report the loudness
 * to the voice gate 16 times.
 */
async function speak(loudness = 0.5): Promise<void> {
  say(loudness);
  await pass(1000);
}

test('late words appear where they were dictated, even if the person now dictates elsewhere', async () => {
  const [first, second] = [composer(), composer()];
  await start(first);
  await speak();
  first.dictation.toggle();
  await pass();
  await start(second);
  await speak();
  uploads[0]!.answer('Eins');
  await pass();
  expect([first.seen.text, first.dictation.view().phase]).toEqual(['Eins', 'idle']);
  // The person switches back to the first composer in the middle of a word.
  await start(first);
  // Starting the first composer made the second one leave, which ended its recording but not its
  // transcription.
  expect(second.dictation.view().phase).toBe('transcribing');
  uploads[1]!.answer('Zwei');
  await pass();
  // `done` stays 0 because the second dictation ended with 'left', and onDone follows only
  // 'stopped' and 'max'.
  expect([second.seen, first.dictation.view().phase]).toEqual([
    { text: 'Zwei', done: 0, notice: null },
    'recording',
  ]);
});

test.each<[string, (dictation: Dictation) => unknown]>([
  ['cancels', (dictation) => dictation.cancel()],
  ['leaves the window', (dictation) => dictation.stop('background')],
])(
  'a recording that could not be transcribed is kept when the person %s before the next one begins',
  async (_, end) => {
    const one = composer();
    const { dictation, seen } = one;
    await start(one);
    await speak();
    dictation.toggle();
    await pass();
    uploads[0]!.answer(new Error('503'));
    await pass();
    // SpeechUploads.finish sends a failed piece once more, so the dictation fails only when this
    // second upload has failed too.
    uploads[1]?.answer(new Error('503'));
    await pass(1000);
    expect(seen.notice).toMatchObject({ kept: true });
    // This microphone never opens, so the next dictation stays in 'starting' and still holds the
    // earlier one in `kept`.
    microphone = () => new Promise(() => {});
    dictation.toggle();
    await pass();
    end(dictation);
    await pass();
    expect([dictation.view().phase, seen.notice]).toMatchObject(['idle', { retry: true, kept: true }]);
    dictation.retry();
    await pass();
    // The newest upload is the kept piece, which `retry` has sent again.
    uploads.at(-1)!.answer('Eins');
    await pass();
    expect(seen.text).toBe('Eins');
  },
);

test('transcribing times out if the service never responds, and the recording is kept for a retry', async () => {
  const one = composer();
  await start(one);
  await speak();
  one.dictation.toggle();
  // Nobody answers, so the upload has to end by its time limit, and `finish` then sends the piece
  // again. Both waits must fit into these 130 seconds.
  await pass(130_000);
  expect([one.dictation.view().phase, one.seen.notice?.kept]).toEqual(['idle', true]);
});

test('speech is transcribed even if the page was too busy to measure its level', async () => {
  const one = composer();
  await start(one);
  // No time passes after this, so no tick calls `hear` and the gate has heard nothing. The piece
  // is uploaded only because #cut also examines the samples with holdsSpeech.
  say(0.5, 2);
  void one.dictation.stop('stopped');
  await pass();
  expect(uploads).toHaveLength(1);
});

test('dictation ignores what the person says to another agent by push-to-talk', async () => {
  const one = composer();
  await start(one);
  await speak(0.25);
  one.dictation.deafen(true);
  await speak(0.75);
  one.dictation.deafen(false);
  await pass(300);
  await speak(0.25);
  one.dictation.toggle();
  await pass();
  // A loudness of 0.25 gives samples of 8191, which round to 0.2 here, while the ignored 0.75
  // would give 0.7. The single entry also shows that the silence pushed in its place didn't split
  // the recording.
  expect(uploads.map(({ peak }) => Math.round(peak / 3276.7) / 10)).toEqual([0.2]);
});
