// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { expect, test, vi } from 'vitest';
import { saveDraft } from '@/composer/drafts';
import { setLanguage } from '@/lib/texts/translate';
import { removeChannel } from '@/store/conversations/channel-settings';
import { openChannel, reloadChannels } from '@/store/conversations/channels';
import { sendMessage } from '@/store/sending/sending';
import { setState } from '@/store/state';
import { channel, ME, TestService } from '@/store/testing/service';
import { showPlaceNotices } from './place-notices';

test('unsent texts of channels that others have deleted can be copied, although another channel is open', async () => {
  setLanguage('en');
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  const service = new TestService();
  const [general] = service.channels;
  // The app still knows six channels. Four of them will vanish through others and one through the
  // person.
  setState({
    channels: [general!, ...['garden', 'kitchen', 'own', 'blank', 'empty'].map((id) => channel(id))],
  });
  openChannel('general');
  showPlaceNotices();
  render(<ToastHost />);

  saveDraft(ME, 'general', 'This one stays');
  saveDraft(ME, 'garden', 'Water the roses');
  saveDraft(ME, 'garden:root', 'Every day');
  saveDraft(ME, 'own', 'I no longer need this');
  // 20,000 characters of white space. They are trimmed to nothing, so this channel must not be
  // named.
  saveDraft(ME, 'blank', ' \n'.repeat(10_000));
  // The hold has to be in place before the message is sent. The failure then leaves the text among
  // the pending messages, not in a draft.
  const post = service.hold('postMessage');
  const sending = sendMessage('kitchen', 'Lunch is ready');
  (await post).fail(500);
  await sending;

  // The person deletes this channel themselves, so neither its name nor its draft may appear in
  // the notice.
  await removeChannel('own');
  service.channels = [general!];
  await reloadChannels();
  // "blank" and "empty" are gone too, but they have no text and weren't open, so they go
  // unmentioned.
  expect((await screen.findByRole('status')).textContent).toBe('#garden, #kitchen are no longer here');
  screen.getByText('Copy text').click();
  // Thread draft, channel draft and failed message are joined by blank lines. The draft in
  // "general" stays out.
  expect(writeText).toHaveBeenCalledWith('Every day\n\nWater the roses\n\nLunch is ready');
});
