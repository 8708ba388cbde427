// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { openChannel } from '@/store/conversations/channels';
import { reloadChannelMessages } from '@/store/conversations/message-loading';
import { applyMessageUpdate, insertMessage } from '@/store/conversations/messages';
import { openThread } from '@/store/conversations/threads';
import { TestService } from '@/store/testing/service';
import { getState, setState } from '../state';
import { discardPending, sendMessage } from './sending';

let service: TestService;
beforeEach(async () => {
  service = new TestService();
  service.write();
  openChannel('general');
  await vi.waitFor(() => expect(shown()).toEqual(['text 1']));
});

/** The rows that a person sees: messages, then what is not sent yet. */
const shown = () => [
  ...(getState().lists.general?.items ?? []).map((message) => message.content),
  ...getState().pending.map((entry) => `(${entry.content}${entry.failed ? ', failed' : ''})`),
];

test.each(['before', 'after'])('an own message is one row, its echo coming %s the answer', async (order) => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  const post = await held;
  expect(shown()).toEqual(['text 1', '(hi)']);
  const echo = service.messages.at(-1)!;
  if (order === 'before') insertMessage(echo);
  if (order === 'before') expect(shown()).toEqual(['text 1', 'hi']);
  post.answer();
  expect(await sending).toEqual(echo);
  insertMessage(echo);
  expect(shown()).toEqual(['text 1', 'hi']);
});

test('the answer to a post doesn’t undo what happened to the message since', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  const post = await held;
  const echo = service.messages.at(-1)!;
  insertMessage(echo);
  applyMessageUpdate({ ...echo, content: 'edited' });
  post.answer();
  await sending;
  expect(shown()).toEqual(['text 1', 'edited']);
});

test('two equal messages stay two; the second goes out once the first has been heard of', async () => {
  const [first, second] = [service.hold('postMessage'), service.hold('postMessage')];
  const sends = [sendMessage('general', 'ok'), sendMessage('general', 'ok')];
  const one = await first;
  const echo = service.messages.at(-1)!;
  insertMessage(echo);
  expect(shown()).toEqual(['text 1', 'ok', '(ok)']);
  const two = await second;
  await reloadChannelMessages('general');
  two.answer();
  await sends[1];
  one.answer();
  await sends[0];
  insertMessage(echo);
  expect(shown()).toEqual(['text 1', 'ok', 'ok']);
});

test('quick messages keep their order behind a slow one, which goes on alone and fails alone', async () => {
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
  expect(posted()).toMatchObject([{ content: 'one' }, { content: 'elsewhere' }]);
  expect(shown()).toEqual(['text 1', '(one)', '(two)', '(three)']);
  discardPending(getState().pending[2]!.tempId);
  sends.push(sendMessage('general', 'four'));
  service.messages.splice(1, 1);
  post.fail(400);
  await Promise.all(sends);
  expect(posted().slice(2)).toMatchObject([{ content: 'two', attachment_ids: ['f1'] }, { content: 'four' }]);
  expect(shown()).toEqual(['text 1', 'two', 'four', '(one, failed)']);
});

test('a message that gets no answer holds the next ones up for a while, and they go where they belong', async () => {
  vi.useFakeTimers();
  try {
    const held = service.hold('postMessage');
    const sends = [sendMessage('general', 'one'), sendMessage('general', 'two')];
    await held;
    // The person has gone to another organisation.
    setState({ contextOrgId: 'elsewhere', lists: {}, channels: [] });
    await vi.advanceTimersByTimeAsync(60_000);
    await Promise.all(sends);
    expect(getState().pending).toMatchObject([{ content: 'one', failed: true }]);
    const posts = service.calls.filter(([name]) => name === 'postMessage');
    expect(posts.map(([, , body, terms]) => [body, terms])).toMatchObject([
      [{ content: 'one' }, { org: null }],
      [{ content: 'two' }, { org: null }],
    ]);
  } finally {
    vi.useRealTimers();
  }
});

test('a retry sends everything again, once', async () => {
  const held = service.hold('postMessage');
  const attachments = [{ id: 'f1', name: 'a.txt', url: '/a' }];
  const sending = sendMessage('general', 'hi', null, null, attachments, { via: 'voice' });
  (await held).fail(400);
  expect(await sending).toBeNull();
  service.messages.pop();
  const { tempId } = getState().pending[0]!;
  await Promise.all([sendMessage('general', 'hi', null, tempId), sendMessage('general', 'hi', null, tempId)]);
  const posts = service.calls.filter(([name]) => name === 'postMessage');
  expect(posts).toHaveLength(2);
  expect(posts[1]?.slice(0, 3)).toEqual(posts[0]?.slice(0, 3));
  expect(posts[1]?.[2]).toMatchObject({ attachment_ids: ['f1'], meta: { via: 'voice' } });
  expect(shown()).toEqual(['text 1', 'hi']);
});

test('a message whose answer got lost is found again and not offered for sending twice', async () => {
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

test('an older message with the same words is not taken for one that failed', async () => {
  await sendMessage('general', 'ok');
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'ok');
  (await held).fail(0);
  await sending;
  service.messages.pop();
  await reloadChannelMessages('general');
  expect(shown()).toEqual(['text 1', 'ok', '(ok, failed)']);
});

test('a refused message stays, with the service’s words only when it is too large', async () => {
  for (const status of [413, 403]) {
    const held = service.hold('postMessage');
    const sending = sendMessage('general', `n${status}`);
    const post = await held;
    // Another device of the same person says the same at that moment.
    insertMessage(service.messages.at(-1)!);
    post.fail(status);
    expect(await sending).toBeNull();
  }
  expect(getState().pending).toMatchObject([
    { failed: true, error: 'failed with 413' },
    { failed: true, error: undefined },
  ]);
});

test('discarding deletes the uploads', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', '', null, null, [{ id: 'f1', name: 'a', url: '/a' }]);
  (await held).fail(400);
  await sending;
  discardPending(getState().pending[0]!.tempId);
  expect(getState().pending).toEqual([]);
  expect(service.calls.at(-1)).toEqual(['deleteAttachment', 'f1']);
});

test('an own reply counts once when the list was loaded anew before its answer came', async () => {
  const root = service.messages[0]!;
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi', root.id);
  const post = await held;
  await reloadChannelMessages('general');
  post.answer();
  await sending;
  await vi.waitFor(() => expect(service.calls.at(-1)?.[2]).toMatchObject({ around: root.id }));
  expect(getState().lists.general?.items).toMatchObject([{ reply_count: 1 }]);
});

test('an own reply shows in its thread and counts once', async () => {
  const root = service.messages[0]!;
  await openThread(root);
  const reply = await sendMessage('general', 'hi', root.id);
  insertMessage(reply!);
  expect(getState().threads[root.id]?.items.map((message) => message.content)).toEqual(['text 1', 'hi']);
  expect(getState().lists.general?.items).toMatchObject([{ reply_count: 1 }]);
});

test('a retry looks for the message first when only its answer got lost', async () => {
  const held = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  (await held).fail(0);
  await sending;
  const found = await sendMessage('general', 'hi', null, getState().pending[0]!.tempId);
  expect(found).toEqual(service.messages.at(-1));
  expect(service.count('postMessage')).toBe(1);
  expect(shown()).toEqual(['text 1', 'hi']);
});

test('a refusal to look for a message whose answer got lost is none of the message', async () => {
  const post = service.hold('postMessage');
  const sending = sendMessage('general', 'hi');
  (await post).fail(0);
  await sending;
  const retry = () => sendMessage('general', 'hi', null, getState().pending[0]!.tempId);
  const look = service.hold('listMessages');
  const refused = retry();
  (await look).fail(429);
  await refused;
  await retry();
  expect(service.count('postMessage')).toBe(1);
  expect(shown()).toEqual(['text 1', 'hi']);
});
