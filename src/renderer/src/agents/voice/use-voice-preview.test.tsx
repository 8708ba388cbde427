// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { setApi } from '@/store/state';
import { useVoicePreview } from './use-voice-preview';
import { fetchVoicePreview } from './voice-preview-cache';

/**
 * Collects what was really played, in order.
 */
const played: string[] = [];
vi.mock('@/lib/audio/voice-player', () => ({
  VoicePlayer: class {
    /**
     * Like the real player, it asks `current` before it plays, so an outdated sound isn't
     * recorded.
     */
    play = async (bytes: string, current: () => boolean) => void (current() && played.push(bytes));
    stop() {}
    close() {}
    level = () => 0;
  },
}));
afterEach(() => setApi(undefined));

test('only the last requested voice is played, even if others load later', async () => {
  // Each request stays open until the test answers it by voice, which allows the answers to arrive
  // in reverse order.
  const answers = new Map<string, (bytes: string) => void>();
  const speak = (_: string, voice: string) => new Promise((resolve) => answers.set(voice, resolve));
  setApi({ speak } as unknown as ApiClient);
  const { result } = renderHook(() => useVoicePreview('Hello', 'en'));
  act(() => result.current.preview('alma'));
  act(() => result.current.preview('bela'));
  await act(async () => answers.get('bela')!('bela speaks'));
  // The answer to the earlier request arrives last and must change neither the sound nor the shown
  // voice.
  await act(async () => answers.get('alma')!('alma speaks'));
  expect([played, result.current.previewed]).toEqual([['bela speaks'], 'bela']);
});

test('a failed preview is requested again, and a full cache drops the oldest one', async () => {
  const speak = vi.fn(async () => new ArrayBuffer(0));
  speak.mockRejectedValueOnce(new Error('busy'));
  setApi({ speak } as unknown as ApiClient);
  // Only the key varies, so the key alone decides whether a request is shared.
  const fetch = (key: string) => fetchVoicePreview(key, 'Hello', 'alma', 'en');
  await expect(fetch('0')).rejects.toThrow('busy');
  for (let key = 0; key <= 40; key += 1) await fetch(`${key}`);
  // One failed request plus 41 for the keys 0 to 40 makes 42. The cache holds 40, so adding key 40
  // drops key 0, while key 1 is still there.
  expect(speak).toHaveBeenCalledTimes(42);
  await fetch('1');
  expect(speak).toHaveBeenCalledTimes(42);
  await fetch('0');
  expect(speak).toHaveBeenCalledTimes(43);
});
