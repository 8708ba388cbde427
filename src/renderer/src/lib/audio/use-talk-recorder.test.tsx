// @vitest-environment happy-dom

import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { startPcmCapture } from './pcm-capture';
import { useTalkRecorder } from './use-talk-recorder';

vi.mock('./microphone', () => ({ openMicrophone: async () => ({}), closeMicrophone: () => {} }));
vi.mock('./pcm-capture', () => ({ startPcmCapture: vi.fn() }));

test('a recording that was called off before it could begin takes nothing from the next one', async () => {
  const capture = { level: () => 0, stop: vi.fn() };
  let arrive = () => {};
  const late = new Promise<typeof capture>((resolve) => {
    arrive = () => resolve(capture);
  });
  vi.mocked(startPcmCapture).mockReturnValueOnce(late).mockResolvedValueOnce(capture);
  let record: (order: { on: boolean }) => void = () => {};
  const audio = vi.fn();
  const bridge = {
    onRecord: (hear: typeof record) => {
      record = hear;
      return () => {};
    },
    audio,
  } as unknown as TalkAudioBridge;
  renderHook(() => useTalkRecorder(bridge));
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  record({ on: true });
  await settled();
  record({ on: false });
  record({ on: true });
  await settled();
  arrive();
  await settled();
  record({ on: false });
  await settled();
  expect(audio.mock.calls.map(([sound]) => sound?.type ?? null)).toEqual([null, 'audio/pcm']);
});
