// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { TestService } from '@/store/testing/service';
import { openChannel } from './channels';
import { discardPending, sendMessage } from './sending';
import { getState, INITIAL_APP_STATE, setState } from './state';
import { keepUnsent } from './unsent';

let service: TestService;
let end = () => {};
/**
 * Plays a restart: the previous keeper ends before the state is emptied, and the new one is
 * already running when the profile arrives.
 */
const signIn = (id: string) => {
  end();
  setState({ ...INITIAL_APP_STATE, phase: 'ready' });
  end = keepUnsent();
  setState({ profile: { user: { id } } as never });
};
const unsent = () => getState().pending.map(({ content, failed }) => [content, failed]);

beforeEach(async () => {
  localStorage.clear();
  service = new TestService();
  service.write();
  signIn('u-me');
  openChannel('general');
  await expect.poll(() => getState().lists.general?.loading).toBe(false);
});

// The first message is refused with 403, the second is still under way when another person signs
// in. Its failure then arrives in the wrong session and must not show up there, yet both must be
// back, marked as failed, for their own author.
test('what wasn’t sent waits for its own person, through restarts, until it is sent or discarded', async () => {
  const refused = service.hold('postMessage');
  const picture = { id: 'f1', name: 'a.png', url: '/a', preview_url: 'blob:gone' };
  const first = sendMessage('general', 'refused', null, null, [picture]);
  (await refused).fail(403);
  await first;
  const held = service.hold('postMessage');
  const second = sendMessage('general', 'on its way');
  const post = await held;

  signIn('u-other');
  post.fail(0);
  await second;
  expect(unsent()).toEqual([]);

  signIn('u-me');
  expect(unsent()).toEqual([
    ['refused', true],
    ['on its way', true],
  ]);
  // The preview's blob address is dropped, since such addresses die with the page that made them.
  expect(getState().pending[0]?.attachments).toEqual([{ id: 'f1', name: 'a.png', url: '/a' }]);
  // The service has the second one: it only wasn't heard.
  const posts = service.count('postMessage');
  // Sending again under the same tempId must not post a second time.
  await sendMessage('general', '', null, getState().pending[1]!.tempId);
  expect(service.count('postMessage')).toBe(posts);
  discardPending(getState().pending[0]!.tempId);
  signIn('u-me');
  expect(unsent()).toEqual([]);
});
