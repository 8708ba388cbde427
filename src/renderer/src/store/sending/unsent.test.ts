// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { openChannel } from '@/store/conversations/channels';
import { reloadChannelMessages } from '@/store/conversations/message-loading';
import { keepLastPerson } from '@/store/place/saved-views';
import { at, channel, TestService } from '@/store/testing/service';
import { getState, INITIAL_APP_STATE, setBridge, setState } from '../state';
import { discardPending, sendMessage } from './sending';
import { keepUnsent } from './unsent';

let service: TestService;
/**
 * Stops the current `keepUnsent`. It does nothing at first, so that the first `signIn` can call it
 * too.
 */
let end = () => {};
/**
 * Stands for both a change of person and a restart: the state is reset, while `localStorage`
 * survives. The old `keepUnsent` has to end before the reset, so that it doesn't take the emptied
 * `pending` for the person's own list.
 */
const signIn = (id: string) => {
  end();
  setState({ ...INITIAL_APP_STATE, phase: 'ready' });
  end = keepUnsent();
  setState({ profile: { user: { id } } as never });
};
const unsent = () => getState().pending.map(({ content, failed }) => [content, failed]);

// The storage is cleared before `signIn`, which would otherwise restore messages from the previous
// test.
beforeEach(async () => {
  localStorage.clear();
  service = new TestService();
  service.write();
  signIn('u-me');
  openChannel('general');
  // Until the list has loaded, `newestKnown` falls back to the channel's `last_message_at`, so the
  // tests would start from a different reference point.
  await expect.poll(() => getState().lists.general?.loading).toBe(false);
});

test('unsent messages are kept for their own person until they are sent or discarded', async () => {
  const refused = service.hold('postMessage');
  const picture = { id: 'f1', name: 'a.png', url: '/a', preview_url: 'blob:gone' };
  const first = sendMessage('general', 'refused', null, null, [picture]);
  // A refusal ends the search for a stored copy, but the message stays in `pending` as failed.
  (await refused).fail(403);
  await first;
  const held = service.hold('postMessage');
  const second = sendMessage('general', 'on its way');
  const post = await held;

  signIn('u-other');
  // Status 0 stands for a lost response. It arrives in the next person's session, where
  // `sendFailed` no longer finds this send among the open ones and leaves `pending` alone.
  post.fail(0);
  await second;
  expect(unsent()).toEqual([]);

  signIn('u-me');
  // The second message was still being sent when its session ended. It comes back as failed, so
  // that it can be repeated.
  expect(unsent()).toEqual([
    ['refused', true],
    ['on its way', true],
  ]);
  // A blob URL is only valid in the page that created it, so the preview isn't restored.
  expect(getState().pending[0]?.attachments).toEqual([{ id: 'f1', name: 'a.png', url: '/a' }]);
  // The service has stored the second message. Only its response was lost.
  const posts = service.count('postMessage');
  // The empty content is ignored, because a repeat takes everything from the failed entry. It
  // first lists the messages newer than `after` and posts only if the message isn't among them.
  await sendMessage('general', '', null, getState().pending[1]!.tempId);
  expect(service.count('postMessage')).toBe(posts);
  discardPending(getState().pending[0]!.tempId);
  signIn('u-me');
  expect(unsent()).toEqual([]);
});

test('unsent messages are stored and restored even before the profile is loaded', async () => {
  // Without a profile, this is the only hint as to whose messages are being stored and restored.
  keepLastPerson('u-me');
  const startNameless = () => {
    end();
    setState({ ...INITIAL_APP_STATE, phase: 'ready' });
    end = keepUnsent();
    setState({ loading: false });
  };
  startNameless();
  const post = service.hold('postMessage');
  const sending = sendMessage('general', 'refused');
  (await post).fail(403);
  await sending;
  startNameless();
  expect(unsent()).toEqual([['refused', true]]);
  // The arriving profile names the same person, so the message must not be restored a second time.
  setState({ profile: { user: { id: 'u-me' } } as never });
  expect(unsent()).toEqual([['refused', true]]);
});

test('a message confirmed after the sign-out isn’t shown to the next person, and its sender sees it once', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'just before I go');
  const post = await held;
  signIn('u-other');
  // `deliver` sees that the send was dropped. It neither inserts the message nor marks it as
  // settled, so the sender's next session can still match it with the loaded list.
  post.answer();
  await sending;
  signIn('u-me');
  openChannel('general');
  await expect.poll(unsent).toEqual([]);
  expect(getState().lists.general?.items.map(({ content }) => content)).toEqual([
    'text 1',
    'just before I go',
  ]);
});

test('after a crash, a message that was just sent is shown once', async () => {
  let onDisk: [key: string, value: string][] = [];
  const flushStorage = () => {
    // Copies what would survive a crash: the storage as it was at the last flush.
    onDisk = Object.entries(localStorage);
  };
  setBridge({ flushStorage, tellOpenWork() {} } as unknown as BolmBridge);
  onTestFinished(() => setBridge(undefined));
  const held = service.hold('postMessage');
  void sendMessage('general', 'just sent');
  // `deliver` flushes right before it posts, so once the request has arrived, the copy contains
  // the message.
  await held;
  localStorage.clear();
  for (const [key, value] of onDisk) localStorage.setItem(key, value);
  signIn('u-me');
  expect(unsent()).toEqual([['just sent', true]]);
  // The service has stored the message although its response never came. Loading the list again
  // therefore settles the restored entry.
  await reloadChannelMessages('general');
  expect(unsent()).toEqual([]);
});

test('unsent messages are discarded if their channel was deleted, but not if only the list lacks it', async () => {
  setState({ loading: false });
  for (const id of ['deleted', 'unlisted']) {
    const post = service.hold('postMessage');
    const sending = sendMessage(id, id);
    const refused = await post;
    // Has to be set up before the refusal, since the question whether the channel still exists may
    // follow at once. A 404 discards the message, and an answer keeps it.
    const asked = service.hold('listMessages');
    refused.fail(403);
    await sending;
    const question = await asked;
    if (id === 'deleted') question.fail(404);
    else question.answer();
  }
  await expect.poll(unsent).toEqual([['unlisted', true]]);
  signIn('u-me');
  expect(unsent()).toEqual([['unlisted', true]]);
});

test('a first message whose response was lost isn’t sent twice, even after a restart', async () => {
  // The first round repeats the message in the same session, the second one only reopens the
  // channel after a restart. Each uses its own channel, so that both start with an empty
  // conversation.
  for (const restart of [false, true]) {
    const id = restart ? 'second' : 'random';
    openChannel(id);
    await expect.poll(() => getState().lists[id]?.loading).toBe(false);
    const held = service.hold('postMessage');
    const sending = sendMessage(id, 'hi');
    (await held).fail(0);
    await sending;
    expect(unsent()).toEqual([['hi', true]]);
    if (restart) {
      signIn('u-me');
      openChannel(id);
    } else await sendMessage(id, 'hi', null, getState().pending[0]!.tempId);
    await expect.poll(() => getState().lists[id]?.items.map(({ content }) => content)).toEqual(['hi']);
    expect(unsent()).toEqual([]);
  }
  // One request per round: neither the repeat nor the restart has posted again.
  expect(service.count('postMessage')).toBe(2);
});

test('a stored message that was written before its conversation had loaded is found after a restart', async () => {
  setState({ channels: [channel('random', { last_message_at: at(0) })] });
  // Left unanswered, so the list is still loading when the message is written. `newestKnown` then
  // uses the channel's `last_message_at`, here `at(0)`, and the search after the restart starts
  // from there.
  void service.hold('listMessages');
  openChannel('random');
  const held = service.hold('postMessage');
  void sendMessage('random', 'quick');
  await held;
  signIn('u-me');
  expect(unsent()).toEqual([['quick', true]]);
  openChannel('random');
  await expect.poll(unsent).toEqual([]);
});

test('if the conversation couldn’t be loaded, an older equal message isn’t taken for the failed one', async () => {
  // This is the older message with the same text, which the service really has.
  await sendMessage('random', 'ok');
  const load = service.hold('listMessages');
  openChannel('random');
  (await load).fail(0);
  await expect.poll(() => getState().lists.random?.error).toBeTruthy();
  const held = service.hold('postMessage');
  const sending = sendMessage('random', 'ok');
  (await held).fail(0);
  await sending;
  // Removes the second 'ok', as if it had never reached the service. The reload then returns only
  // the older one, which must not settle the failed entry.
  service.messages.pop();
  await reloadChannelMessages('random');
  expect(unsent()).toEqual([['ok', true]]);
});

test('if only the first of two equal messages was sent, the second stays unsent after a restart', async () => {
  const held = service.hold('postMessage');
  void sendMessage('general', 'ok');
  // Waits in `deliver` until the first one is over, so only one request reaches the service.
  void sendMessage('general', 'ok');
  await held;
  signIn('u-me');
  await reloadChannelMessages('general');
  // One stored message may settle only one entry, even though both have the same text.
  expect(unsent()).toEqual([['ok', true]]);
});
