// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest';
import { emitPageEvent } from '@/lib/page-events';
import { openWorkspace } from '@/store/testing/workspace';
import { compactContext } from './compactions';

// The steps build on each other, because running requests are kept in a module variable between
// calls.
test('a repeated click asks for no second summary while the agents are still busy', async () => {
  const compactConversation = vi.fn(async () => ({}));
  openWorkspace({ compactConversation });
  const asked = () => compactConversation.mock.calls.length;
  await compactContext('general', null);
  await compactContext('general', null);
  // After a disconnect, this event arrives without a conversation. The agents may still be summarising.
  emitPageEvent('bolm-context');
  // The first request named no agent, so it also covers `a-1`.
  await compactContext('general', null, 'a-1');
  expect(asked()).toBe(1);
  await compactContext('general', 'thread');
  expect(asked()).toBe(2);

  // This ends the channel's request but not the thread's. The next call fails and frees `a-1` at
  // once, so all three calls go through: 2 + 3 = 5.
  emitPageEvent('bolm-context', { channelId: 'general' });
  compactConversation.mockRejectedValueOnce(new Error('busy'));
  await compactContext('general', null, 'a-1');
  await compactContext('general', null, 'a-2');
  await compactContext('general', null, 'a-1');
  expect(asked()).toBe(5);
});
