// @vitest-environment happy-dom
import { cleanup, renderHook, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { openChannel } from '@/store/conversations/channels';
import { discardPending, sendMessage } from '@/store/sending/sending';
import { keepUnsent } from '@/store/sending/unsent';
import { getState, setState } from '@/store/state';
import { at, channel, TestService } from '@/store/testing/service';
import { useFailedSends } from './failed-sends';

// Nothing that one test leaves in the local storage may reach the next.
beforeEach(() => localStorage.clear());
afterEach(cleanup);

test('a message that fails in another conversation causes a notice once the person is at the window', async () => {
  setLanguage('en');
  const service = new TestService();
  openChannel('general');
  renderHook(useFailedSends, { wrapper: ({ children }) => [children, <ToastHost key="toasts" />] });
  // Sends a message and waits until its request is under way. The returned function then lets the
  // request fail with 403, so that a test can change the state in between.
  const send = async (channelId: string, text: string) => {
    const held = service.hold('postMessage');
    const sending = sendMessage(channelId, text);
    const post = await held;
    return async () => {
      post.fail(403);
      await sending;
    };
  };
  const inSight = await send('general', 'in sight');
  await inSight();
  // This one fails out of sight, but it is removed before the delayed report runs.
  const withdrawn = await send('random', 'withdrawn');
  await withdrawn();
  discardPending(getState().pending.at(-1)!.tempId);
  const left = await send('random', 'left behind');
  setState({ focused: false });
  await left();
  // Gives the hook's timer time to run, so that the missing notice is due to the lost focus and
  // not to the delay.
  await new Promise((done) => setTimeout(done, 20));
  expect(screen.queryByRole('alert')).toBeNull();

  setState({ focused: true });
  // `findByRole` fails if there are several alerts, so this also proves that the first two
  // messages caused none. The title and the quote have no space between them in `textContent`.
  expect((await screen.findByRole('alert')).textContent).toBe('Message not sentleft behind');
  screen.getByText('Show').click();
  expect(getState().activeChannelId).toBe('random');
});

test('a message left unsent by the last session causes a notice, unless the service has it after all', async () => {
  setLanguage('en');
  const service = new TestService();
  setState({ channels: [channel('general'), channel('random', { last_message_at: at(0) })] });
  openChannel('general');
  // Both requests are held and get no answer, so the session ends with two unsent messages.
  const lost = service.hold('postMessage');
  void service.hold('postMessage');
  let end = keepUnsent();
  setState({ profile: { user: { id: 'u-me' } } as never });
  void sendMessage('random', 'arrived');
  void sendMessage('random', 'waited');
  await lost;
  end();
  // Imitates a new start: the messages are gone from the state and can come back only from what
  // was kept.
  setState({ pending: [], profile: null });

  renderHook(useFailedSends, { wrapper: ({ children }) => [children, <ToastHost key="toasts" />] });
  end = keepUnsent();
  setState({ profile: { user: { id: 'u-me' } } as never });
  // Only `waited` is reported, and `arrived` is gone from the pending messages too.
  expect((await screen.findByRole('alert')).textContent).toBe('Message not sentwaited');
  expect(getState().pending).toMatchObject([{ content: 'waited' }]);
  end();
});
