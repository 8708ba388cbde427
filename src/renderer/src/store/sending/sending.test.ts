// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { openChannel } from '@/store/conversations/channels';
import { reloadChannelMessages } from '@/store/conversations/message-loading';
import { applyMessageUpdate, insertMessage } from '@/store/conversations/messages';
import { openThread } from '@/store/conversations/threads';
import { TestService } from '@/store/testing/service';
import { getState, setState } from '../state';
import { discardPending, removeIfStored, sendMessage } from './sending';

let service: TestService;
beforeEach(async () => {
  service = new TestService();
  service.write();
  openChannel('general');
  // The channel loads in the background. Without this wait, a test could send before the first
  // page is there, and the late page would mix with its own steps.
  await vi.waitFor(() => expect(shown()).toEqual(['text 1']));
});

/** Returns the texts that the person sees: first the messages, then the unsent ones. */
const shown = () => [
  ...(getState().lists.general?.items ?? []).map((message) => message.content),
  ...getState().pending.map((entry) => `(${entry.content}${entry.failed ? ', failed' : ''})`),
];

// The live event and the response both bring the same message. Whichever comes first has to
// replace the waiting entry, and the other must add nothing.
test.each(['before', 'after'])(
  'a sent message is shown once if its live event arrives %s the response',
  async (order) => {
    const held = service.hold('postMessage');
    const sending = sendMessage('general', 'hi');
    const post = await held;
    expect(shown()).toEqual(['text 1', '(hi)']);
    // The service stores the message before it responds, so its newest message is the one that the
    // live event would bring.
    const echo = service.messages.at(-1)!;
    if (order === 'before') insertMessage(echo);
    if (order === 'before') expect(shown()).toEqual(['text 1', 'hi']);
    post.answer();
    expect(await sending).toEqual(echo);
    // In the `before` case this is the second live event for the same message, which must not add
    // it again.
    insertMessage(echo);
    expect(shown()).toEqual(['text 1', 'hi']);
  },
);

test('the response to sending a message doesn’t undo a later edit', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  const post = await held;
  const echo = service.messages.at(-1)!;
  insertMessage(echo);
  // The edit arrives while the request is still open. The response then carries the old text `hi`,
  // which must not replace `edited`.
  applyMessageUpdate({ ...echo, content: 'edited' });
  post.answer();
  await sending;
  expect(shown()).toEqual(['text 1', 'edited']);
});

test('two equal messages are both kept, and the second is sent as soon as the first has arrived', async () => {
  // The holds are used in order: the first for the first message, the second for the message that
  // waits behind it.
  const [first, second] = [service.hold('postMessage'), service.hold('postMessage')];
  const sends = [sendMessage('general', 'ok'), sendMessage('general', 'ok')];
  const one = await first;
  const echo = service.messages.at(-1)!;
  // Both entries have the text `ok`, so this message could match either. It may remove only one of
  // them.
  insertMessage(echo);
  expect(shown()).toEqual(['text 1', 'ok', '(ok)']);
  // This resolves although the first request has no response yet. The live event alone has to be
  // enough to let the second message go.
  const two = await second;
  // The reloaded page contains both messages while both requests are still open. Each must be
  // matched to its own entry.
  await reloadChannelMessages('general');
  // The responses come in reverse order, which must not change the order of the messages or add a
  // third one.
  two.answer();
  await sends[1];
  one.answer();
  await sends[0];
  insertMessage(echo);
  expect(shown()).toEqual(['text 1', 'ok', 'ok']);
});

test('messages wait for earlier ones in their conversation, and are sent even if one of those fails', async () => {
  // Picks the bodies of the post requests from all recorded calls, in the order in which they were
  // made.
  const posted = () => service.calls.flatMap(([name, , body]) => (name === 'postMessage' ? [body] : []));
  const held = service.hold('postMessage');
  const file = { id: 'f1', name: 'a.txt', url: '/a' };
  const sends = [
    sendMessage('general', 'one'),
    sendMessage('general', 'two', null, null, [file]),
    sendMessage('general', 'three'),
  ];
  const post = await held;
  // Other conversations don't wait.
  await sendMessage('random', 'elsewhere');
  // `two` and `three` are already shown as pending, but haven't been posted, because `one` is
  // still under way.
  expect(posted()).toMatchObject([{ content: 'one' }, { content: 'elsewhere' }]);
  expect(shown()).toEqual(['text 1', '(one)', '(two)', '(three)']);
  // Index 2 is `three`. It is discarded while it waits, so its turn must pass without a request.
  discardPending(getState().pending[2]!.tempId);
  sends.push(sendMessage('general', 'four'));
  // The service holds `text 1`, `one` and `elsewhere` here. Removing index 1 makes the refusal of
  // `one` real, since a refused message wouldn't be stored.
  service.messages.splice(1, 1);
  post.fail(400);
  await Promise.all(sends);
  // The first two posts were `one` and `elsewhere`. After them come `two` with its file, then
  // `four`, and no `three`.
  expect(posted().slice(2)).toMatchObject([{ content: 'two', attachment_ids: ['f1'] }, { content: 'four' }]);
  expect(shown()).toEqual(['text 1', 'two', 'four', '(one, failed)']);
});

test('messages wait only a while for one without a response, and are sent to their own organisation', async () => {
  // With fake timers, the test can pass the waiting time at once instead of really waiting a
  // minute.
  vi.useFakeTimers();
  try {
    // This request is never answered, so only the passing of time can release the second message.
    const held = service.hold('postMessage');
    const sends = [sendMessage('general', 'one'), sendMessage('general', 'two')];
    await held;
    // The person switches to another organisation.
    setState({ contextOrgId: 'elsewhere', lists: {}, channels: [] });
    // The asynchronous variant also lets promises continue between timers, which `two` needs to be
    // sent after the wait for `one` ends.
    await vi.advanceTimersByTimeAsync(60_000);
    await Promise.all(sends);
    expect(getState().pending).toMatchObject([{ content: 'one', failed: true }]);
    const posts = service.calls.filter(([name]) => name === 'postMessage');
    // Both carry `org: null`, the context in which they were written, although `two` is posted
    // after the switch to `elsewhere`.
    expect(posts.map(([, , body, terms]) => [body, terms])).toMatchObject([
      [{ content: 'one' }, { org: null }],
      [{ content: 'two' }, { org: null }],
    ]);
  } finally {
    // Done in `finally`, because fake timers left over from a failed expectation would stall the
    // tests that follow.
    vi.useRealTimers();
  }
});

test('a retry sends the message with its files and metadata, and only once', async () => {
  const held = service.hold('postMessage');
  const attachments = [{ id: 'f1', name: 'a.txt', url: '/a' }];
  const sending = sendMessage('general', 'hi', null, null, attachments, { via: 'voice' });
  (await held).fail(400);
  expect(await sending).toBeNull();
  // The test service stored the message although the request failed. It is removed so that the
  // retry has nothing to find and must really post.
  service.messages.pop();
  const { tempId } = getState().pending[0]!;
  // Two retries of the same entry start together, as with a double click. Only one may post, so
  // with the first attempt there are 2 posts.
  await Promise.all([sendMessage('general', 'hi', null, tempId), sendMessage('general', 'hi', null, tempId)]);
  const posts = service.calls.filter(([name]) => name === 'postMessage');
  expect(posts).toHaveLength(2);
  // Name, channel and body have to be equal. The retry is called without files or metadata, so
  // they must come from the failed entry.
  expect(posts[1]?.slice(0, 3)).toEqual(posts[0]?.slice(0, 3));
  expect(posts[1]?.[2]).toMatchObject({ attachment_ids: ['f1'], meta: { via: 'voice' } });
  expect(shown()).toEqual(['text 1', 'hi']);
});

test('a stored message whose response was lost is recognised and no longer shown as failed', async () => {
  // Status 0 means that no response came, so the message may be stored. The two rounds cover both
  // ways to learn of it: a live event and a reloaded page.
  for (const text of ['heard live', 'found on reload']) {
    const held = service.hold('postMessage');
    const sending = sendMessage('general', text);
    (await held).fail(0);
    await sending;
    expect(shown()).toContain(`(${text}, failed)`);
    if (text === 'heard live') insertMessage(service.messages.at(-1)!);
    else await reloadChannelMessages('general');
  }
  expect(shown()).toEqual(['text 1', 'heard live', 'found on reload']);
});

test('the first message of an empty conversation is found on the service after its response was lost', async () => {
  openChannel('random');
  // The empty list has to be loaded first, so that the test really starts from a conversation
  // known to have no messages.
  await vi.waitFor(() => expect(getState().lists.random?.loading).toBe(false));
  const held = service.hold('postMessage');
  const sending = sendMessage('random', 'hi');
  // A 504 says nothing about whether the message was stored, so the entry has to be checked
  // against the service.
  (await held).fail(504);
  await sending;
  await removeIfStored(getState().pending[0]!);
  expect(getState().pending).toEqual([]);
});

test('a failed message isn’t confused with an older one with the same text', async () => {
  await sendMessage('general', 'ok');
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'ok');
  (await held).fail(0);
  await sending;
  // The second `ok` is removed from the service, so the reload finds only the first. That one is
  // older than the failed entry and must not be taken for it.
  service.messages.pop();
  await reloadChannelMessages('general');
  expect(shown()).toEqual(['text 1', 'ok', '(ok, failed)']);
});

// The message that arrives during the request has the same text, so it can be mistaken for the one
// being sent. The refusal then proves that it was another message, and the entry has to be shown
// again as failed.
test('a refused message is kept, with the service’s error text only if it is too large', async () => {
  for (const status of [413, 403]) {
    const held = service.hold('postMessage');
    const sending = sendMessage('general', `n${status}`);
    const post = await held;
    // At this moment, the person sends the same text from another device.
    insertMessage(service.messages.at(-1)!);
    post.fail(status);
    expect(await sending).toBeNull();
  }
  // Only the 413 entry has an error text. The one refused with 403 is kept without it.
  expect(getState().pending).toMatchObject([
    { failed: true, error: 'failed with 413' },
    { failed: true, error: undefined },
  ]);
});

test('discarding a failed message deletes its uploads', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', '', null, null, [{ id: 'f1', name: 'a', url: '/a' }]);
  (await held).fail(400);
  await sending;
  discardPending(getState().pending[0]!.tempId);
  expect(getState().pending).toEqual([]);
  // The upload belongs to no stored message, so its deletion has to be the last call to the
  // service.
  expect(service.calls.at(-1)).toEqual(['deleteAttachment', 'f1']);
});

test('a sent reply is counted once if the list is reloaded before the response arrives', async () => {
  const root = service.messages[0]!;
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi', root.id);
  const post = await held;
  // The reloaded list already counts the reply, since the service has stored it. The response must
  // not add 1 again.
  await reloadChannelMessages('general');
  post.answer();
  await sending;
  // After the response, the surroundings of the root are requested once more. The count is checked
  // only after that request, because an earlier check could miss a wrong change.
  await vi.waitFor(() => expect(service.calls.at(-1)?.[2]).toMatchObject({ around: root.id }));
  expect(getState().lists.general?.items).toMatchObject([{ reply_count: 1 }]);
});

test('a sent reply is shown in its thread and counted once', async () => {
  const root = service.messages[0]!;
  await openThread(root);
  const reply = await sendMessage('general', 'hi', root.id);
  // This is the live event for a reply that the response has already added. Neither the thread nor
  // the count may change.
  insertMessage(reply!);
  // The thread's list begins with its root, so `text 1` comes before the reply.
  expect(getState().threads[root.id]?.items.map((message) => message.content)).toEqual(['text 1', 'hi']);
  expect(getState().lists.general?.items).toMatchObject([{ reply_count: 1 }]);
});

test('if the response was lost, a retry first checks whether the service has stored the message', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  (await held).fail(0);
  await sending;
  // The retry finds the stored message and returns it as if it had just been sent. The post count
  // stays at 1.
  const found = await sendMessage('general', 'hi', null, getState().pending[0]!.tempId);
  expect(found).toEqual(service.messages.at(-1));
  expect(service.count('postMessage')).toBe(1);
  expect(shown()).toEqual(['text 1', 'hi']);
});

test('a retry looks again when the first lookup for the stored message failed', async () => {
  const post = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  (await post).fail(0);
  await sending;
  // The entry is read from the store at each call, so the second retry works only if the first
  // left it there.
  const retry = () => sendMessage('general', 'hi', null, getState().pending[0]!.tempId);
  const look = service.hold('listMessages');
  const refused = retry();
  // The lookup itself is refused, so it remains unknown whether the message is stored. Posting now
  // could send it twice.
  (await look).fail(429);
  await refused;
  await retry();
  // The only post is the original one. The second retry found the message, so neither retry
  // posted.
  expect(service.count('postMessage')).toBe(1);
  expect(shown()).toEqual(['text 1', 'hi']);
});
