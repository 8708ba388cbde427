// @vitest-environment happy-dom

import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { startPcmCapture } from './pcm-capture';
import { useTalkRecorder } from './use-talk-recorder';

/**
 * Holds the one track of each opened stream. It isn't emptied between tests, so the count is
 * compared with an earlier length.
 */
const tracks: EventTarget[] = [];
// Vitest moves this call above the imports. The factory can still refer to `tracks`, which is only
// read once a microphone is opened.
vi.mock('./microphone', () => ({
  openMicrophone: async () => {
    const track = new EventTarget();
    tracks.push(track);
    return { getTracks: () => [track] };
  },
  closeMicrophone: () => {},
}));
vi.mock('./pcm-capture', () => ({ startPcmCapture: vi.fn() }));

/**
 * The timer fires after the pending promise callbacks, so the hook's chain of awaits has run by
 * then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

function start() {
  let record: (order: { on: boolean }) => void = () => {};
  const audio = vi.fn();
  const bridge = {
    onRecord: (hear: typeof record) => {
      record = hear;
      return () => {};
    },
    audio,
    level: () => {},
  } as unknown as TalkAudioBridge;
  renderHook(() => useTalkRecorder(bridge));
  return { record: (on: boolean) => record({ on }), audio };
}

test('a recording continues with another microphone when the current one is disconnected', async () => {
  const stop = vi.fn();
  vi.mocked(startPcmCapture).mockResolvedValue({ level: () => 0, stop });
  const { record, audio } = start();
  record(true);
  await settled();
  const before = tracks.length;
  // The hook stops the first capture and opens a second microphone without reporting an end, so
  // `audio` is called only once, after the order to stop.
  tracks.at(-1)!.dispatchEvent(new Event('ended'));
  await settled();
  expect([tracks.length, stop.mock.calls.length]).toEqual([before + 1, 1]);
  record(false);
  await settled();
  expect([audio.mock.calls.length, stop.mock.calls.length]).toEqual([1, 2]);
  // The signal of this recording is already aborted, so its track must not open another
  // microphone.
  tracks.at(-1)!.dispatchEvent(new Event('ended'));
  await settled();
  expect(tracks).toHaveLength(before + 1);
});

test('a recording that was cancelled before it began doesn’t disturb the next one', async () => {
  const capture = { level: () => 0, stop: vi.fn() };
  let arrive = () => {};
  const late = new Promise<typeof capture>((resolve) => {
    arrive = () => resolve(capture);
  });
  vi.mocked(startPcmCapture).mockReturnValueOnce(late).mockResolvedValueOnce(capture);
  const { record, audio } = start();
  record(true);
  await settled();
  record(false);
  record(true);
  await settled();
  // The first capture arrives while the second one is recording. Its signal is aborted, so
  // `record` stops it and returns null, and the hook keeps the second capture. Otherwise the last
  // order would report null instead of a sound.
  arrive();
  await settled();
  record(false);
  await settled();
  expect(audio.mock.calls.map(([sound]) => sound?.type ?? null)).toEqual([null, 'audio/pcm']);
});
