// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import { onPageEvent } from '@/lib/page-events';
import { watchWriting } from '@/lib/writing';
import { removeChannel } from '@/store/conversations/channel-settings';
import { openChannel, removeChannels } from '@/store/conversations/channels';
import { TestService } from '@/store/testing/service';
import { getState } from '../state';
import { isAutoFocusPrevented } from './focus';

test('a removed channel is reported and the next one takes no focus, unless the person removed it', async () => {
  onTestFinished(watchWriting());
  const service = new TestService();
  const gone: string[] = [];
  const endNews = onPageEvent('bolm-channels-gone', ({ gone: lost }) =>
    gone.push(...lost.map(({ id }) => id)),
  );
  openChannel('random');
  // The response is held back so that the live removal below arrives while the person's own
  // deletion is still under way.
  const held = service.hold('deleteChannel');
  const deleting = removeChannel('random');
  const answer = await held;
  // The live event may arrive before the response.
  removeChannels(['random']);
  answer.answer();
  await deleting;
  // The person removed `random` on purpose, so nothing is reported and `general` may take the
  // focus.
  expect([getState().activeChannelId, gone, isAutoFocusPrevented()]).toEqual(['general', [], false]);

  // No deletion by the person precedes this removal, so the channel is reported and the focus is
  // held back.
  removeChannels(['general']);
  expect([gone, isAutoFocusPrevented()]).toEqual([['general'], true]);
  endNews();

  // Backspace belongs to writing, but after Escape the person may want to write in the new channel.
  const press = (key: string) => window.dispatchEvent(new KeyboardEvent('keydown', { key }));
  press('Backspace');
  expect(isAutoFocusPrevented()).toBe(true);
  // Escape changes one of the values noted when the channel disappeared. They no longer all match,
  // which ends the prevention.
  press('Escape');
  expect(isAutoFocusPrevented()).toBe(false);
});
