// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { setState } from '@/store/state';
import { onStartTour } from '@/ui/window-events';
import { resumeTourAfterReply, startTourAfterReply } from './after-reply';

/**
 * Stands in for the tour itself and counts how often its start is requested.
 */
const started = vi.fn();
let end = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  started.mockReset();
  end = onStartTour(started);
  // Removes answers left by an earlier test, which would otherwise end the wait at once.
  setState({ lists: {} });
});
afterEach(() => {
  end();
  sessionStorage.clear();
  vi.useRealTimers();
});

/**
 * Replaces the channel's messages with a single one that has nothing but an author, the part that
 * the check reads.
 */
const answer = (author: Partial<Message['author']>) =>
  setState({ lists: { dm: { items: [{ author }] } as never } });

test('the tour starts once this agent has answered, even after a reload', () => {
  startTourAfterReply('dm', 'nora');
  // Has the agent's id but the wrong type, so it must not count as the answer.
  answer({ type: 'user', id: 'nora' });
  vi.advanceTimersByTime(20_000);
  expect(started).not.toHaveBeenCalled();

  // Simulates a reload, after which only the session storage is left.
  vi.clearAllTimers();
  expect(resumeTourAfterReply()).toBe(true);
  answer({ type: 'agent', id: 'nora' });
  // The check on resuming finds no answer yet. The next one comes after 1000 ms, and the tour
  // follows 1200 ms later, which makes exactly 2200.
  vi.advanceTimersByTime(2200);
  expect(started).toHaveBeenCalledTimes(1);
  // The start of the tour has cleared the stored wait.
  expect(resumeTourAfterReply()).toBe(false);
});

test('the tour starts after three minutes if the agent doesn’t answer', () => {
  startTourAfterReply('dm', 'nora');
  // One second short of the limit of 180 seconds.
  vi.advanceTimersByTime(179_000);
  expect(started).not.toHaveBeenCalled();
  vi.advanceTimersByTime(2000);
  expect(started).toHaveBeenCalledTimes(1);
});
