/*
 * Runs the call sounds against a stub audio context and records when it is resumed and suspended.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { playSound, startThinkingLoop, stopThinkingLoop } from './call-sounds';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the audio output stays on between the sounds of a call and is suspended after the last one', () => {
  vi.useFakeTimers();
  const changes: string[] = [];
  const node: unknown = new Proxy(() => {}, { get: () => node, apply: () => node });
  class Output {
    currentTime = 0;
    createAnalyser = () => node;
    createOscillator = () => node;
    createGain = () => node;
    resume = () => void changes.push('on');
    suspend = () => void changes.push('off');
  }
  vi.stubGlobal('AudioContext', Output);
  startThinkingLoop('first');
  vi.advanceTimersByTime(10_000);
  stopThinkingLoop();
  playSound('end');
  vi.advanceTimersByTime(60_000);
  // The loop plays at 2400, 4800, 7200 and 9600 ms, and `end` is the fifth sound. Each sound
  // restarts the 5000 ms rest, so `off` comes once.
  expect(changes).toEqual(['on', 'on', 'on', 'on', 'on', 'off']);
});
