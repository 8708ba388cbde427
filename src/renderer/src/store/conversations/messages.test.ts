// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { AGENT, TestService } from '@/store/testing/service';
import { openMainView } from '../panels';
import { counters, getState, setState } from '../state';
import { openChannel } from './channels';
import { jumpToMessage } from './jump-to-message';
import {
  loadLatestMessages,
  loadNewerMessages,
  loadOlderMessages,
  reloadChannelMessages,
} from './message-loading';
import { applyMessageUpdate, insertMessage, removeMessage } from './messages';
import { loadOlderReplies, openThread, openThreadById } from './threads';

let service: TestService;
// The ids count up from 1 in the order of writing, so a new service lets each test refer to
// messages by number.
beforeEach(() => {
  service = new TestService();
});

/**
 * Reads the store anew on each call. Changes replace the list object, so a result kept in `before`
 * still shows the earlier state.
 */
const list = (id = 'general') => getState().lists[id]!;
const ids = (messages: Message[] | undefined) => messages?.map((message) => message.id);
const topLevel = () => ids(service.messages.filter((message) => !message.thread_root_id));
const settled = () => vi.waitFor(() => expect(list().loading).toBe(false));
const writeMany = (count: number) => Array.from({ length: count }, () => service.write());
async function open(id = 'general') {
  openChannel(id);
  await vi.waitFor(() => expect(list(id).loading).toBe(false));
}

// The 120 messages come in pages of 50, 50 and 20, and the short last page clears `hasMore`. The
// fourth request is for `random`; returning to `general` sends none.
test('a channel loads its newest page only once, and older pages back to its beginning', async () => {
  writeMany(120);
  await open();
  expect([list().items.length, list().hasMore]).toEqual([50, true]);
  await loadOlderMessages('general');
  await loadOlderMessages('general');
  expect(ids(list().items)).toEqual(topLevel());
  expect(list().hasMore).toBe(false);
  await open('random');
  await open();
  expect(service.count('listMessages')).toBe(4);
});

// The newest 50 of the 101 messages are replies, so `loadPage` goes on to the next 50, which are
// the root and 49 replies. That page is full too, so `hasMore` stays set and `first` can still be
// loaded.
test('a page that contains only thread replies doesn’t end the list', async () => {
  const [first, root] = writeMany(2);
  for (let i = 0; i < 99; i++) service.write({ thread_root_id: root!.id });
  await open();
  expect(ids(list().items)).toEqual([root!.id]);
  await loadOlderMessages('general');
  expect(ids(list().items)).toEqual([first!.id, root!.id]);
});

test('messages that arrive or change during a load win over its older response', async () => {
  // A message without a readable time must not hide newer ones.
  service.write({ created_at: '' });
  const [first] = writeMany(3);
  await open();
  const held = service.hold('listMessages');
  const loading = reloadChannelMessages('general');
  const answer = await held;
  // `extend` compares times with the newest one in the response. The unreadable time counts as 0
  // there; as NaN it would make the comparison false and drop this message.
  const live = service.write();
  insertMessage(live);
  applyMessageUpdate(service.change(first!.id, { content: 'edited' }));
  answer.answer();
  await loading;
  expect(list().items).toEqual(service.messages);
});

// Merging the response into the shown list would keep the first message, so this fails if
// `replace` is ignored.
test('a full reload removes messages that the service no longer has', async () => {
  writeMany(3);
  await open();
  service.messages.splice(0, 1);
  await reloadChannelMessages('general');
  expect(ids(list().items)).toEqual([service.id(2), service.id(3)]);
});

test('a response is ignored if a newer load or another workspace has begun', async () => {
  writeMany(2);
  const held = service.hold('listMessages');
  openChannel('general');
  const slow = await held;
  // Written after the first request was sent, so the third item shows that the reload's result is
  // the one that stays.
  service.write();
  await reloadChannelMessages('general');
  slow.answer();
  await settled();
  expect(list().items).toHaveLength(3);

  const old = service.hold('listMessages');
  const loading = reloadChannelMessages('general');
  const late = await old;
  // Stands for a change of workspace. `endLoad` would create the list again even though it was
  // removed, so the check before it has to stop the late response.
  counters.loadGeneration++;
  setState({ lists: {} });
  late.answer();
  await loading;
  expect(getState().lists).toEqual({});
});

// The jump leaves message 60 with 25 messages on either side, 51 in all. The reload would replace
// them, but until a response is there `beginLoad` keeps the items and both flags.
test('if a reload fails, a list that doesn’t reach the newest message stays as it was', async () => {
  writeMany(200);
  await open();
  await jumpToMessage({ channelId: 'general', messageId: service.id(60) });
  const before = list();
  expect([before.hasMore, before.hasNewer, before.items.length]).toEqual([true, true, 51]);
  const held = service.hold('listMessages');
  const loading = reloadChannelMessages('general');
  (await held).fail(500);
  await loading;
  expect(list()).toMatchObject({
    items: before.items,
    hasMore: true,
    hasNewer: true,
    error: 'failed with 500',
    errorAt: { status: 500, path: '/listMessages' },
  });
});

test('live messages aren’t added to an older part of the list, which grows forward without a gap', async () => {
  writeMany(200);
  await open();
  await jumpToMessage({ channelId: 'general', messageId: service.id(100) });
  insertMessage(service.write());
  // The jump loaded messages 75 to 125. The new message 201 isn't appended, because 126 to 200
  // would be missing between them without a sign.
  expect(list().items.at(-1)?.id).toBe(service.id(125));
  while (list().hasNewer) {
    const held = service.hold('listMessages');
    const loading = loadNewerMessages('general');
    const answer = await held;
    // Arrives while `hasNewer` is still set, so `insertMessage` doesn't add it. In the last round,
    // `extend` has to.
    insertMessage(service.write());
    answer.answer();
    await loading;
  }
  // Index 74 is message 75, where the jump's page began. Comparing with the whole rest finds gaps,
  // duplicates and a wrong order.
  expect(ids(list().items)).toEqual(topLevel()!.slice(74));
  // The list now reaches the newest message, so live messages are appended directly again.
  insertMessage(service.write());
  expect(ids(list().items)).toEqual(topLevel()!.slice(74));
});

test('a jump to a loaded message sends no request', async () => {
  writeMany(20);
  await open();
  const before = list();
  expect(await jumpToMessage({ channelId: 'general', messageId: service.id(5) })).toBe('ok');
  expect(await jumpToMessage({ channelId: 'general', messageId: service.id(5) })).toBe('ok');
  // The same object, not just an equal one: the jumps didn't write to the list at all.
  expect(list()).toBe(before);
  // `seq` rises with each jump, so a second jump to the same message still changes the state.
  expect(getState().focusMessage).toEqual({ channelId: 'general', messageId: service.id(5), seq: 2 });
  expect(service.count('listMessages')).toBe(1);
});

// Opening loads messages 11 to 60, so message 1 needs a request. The list must then hold 11 to 61,
// with the message that arrived while the jump was waiting.
test.each([
  [404, 'missing'],
  [500, 'error'],
])('a jump that fails with %i returns "%s" and keeps messages that have arrived', async (status, result) => {
  writeMany(60);
  await open();
  const held = service.hold('listMessages');
  const jump = jumpToMessage({ channelId: 'general', messageId: service.id(1) });
  const answer = await held;
  insertMessage(service.write());
  answer.fail(status);
  expect(await jump).toBe(result);
  expect(list()).toMatchObject({ loading: false, hasMore: true });
  expect(ids(list().items)).toEqual(topLevel()!.slice(10));
  expect(getState().focusMessage).toBeNull();
});

// The jump makes the first load's response void. Without a new load after the failed jump, the
// channel would stay without its messages.
test('a failed jump repeats the load that it cancelled', async () => {
  writeMany(3);
  const first = service.hold('listMessages');
  openChannel('general');
  const overtaken = await first;
  expect(await jumpToMessage({ channelId: 'general', messageId: 'gone' })).toBe('missing');
  overtaken.answer();
  await settled();
  expect(ids(list().items)).toEqual(topLevel());
});

// Neither target is among the newest 50 of 300, so both jumps send a request. The slower one also
// returns "ok", but must change neither the focus nor the list.
test('only the latest of two jumps counts', async () => {
  writeMany(300);
  await open();
  const held = service.hold('listMessages');
  const slow = jumpToMessage({ channelId: 'general', messageId: service.id(50) });
  const late = await held;
  expect(await jumpToMessage({ channelId: 'general', messageId: service.id(150) })).toBe('ok');
  late.answer();
  expect(await slow).toBe('ok');
  expect(getState().focusMessage?.messageId).toBe(service.id(150));
  expect(ids(list().items)).toContain(service.id(150));
});

// The root is older than the channel's newest 50 messages, so it has to be loaded first. The
// thread then opens with its newest 100 replies, messages 52 to 151, and message 5 takes a further
// page.
test('a jump to a reply opens its thread and loads older replies until it is found', async () => {
  const root = service.write();
  for (let i = 0; i < 150; i++) service.write({ thread_root_id: root.id });
  writeMany(60);
  await open();
  const place = { channelId: 'general', threadRootId: root.id, messageId: service.id(5) };
  expect(await jumpToMessage(place)).toBe('ok');
  expect(getState()).toMatchObject({
    openThreadId: root.id,
    focusMessage: { messageId: root.id },
    focusReply: { ...place, seq: 1 },
  });
  expect(ids(getState().threads[root.id]?.items)).toContain(service.id(5));
});

// The 60 later messages push the root off the first page. The jump therefore has to wait for a
// request, which leaves time to open the other view.
test('a jump to a reply opens no thread if the person has opened another view in the meantime', async () => {
  const root = service.write();
  const reply = service.write({ thread_root_id: root.id });
  writeMany(60);
  await open();
  const held = service.hold('listMessages');
  const jump = jumpToMessage({ channelId: 'general', threadRootId: root.id, messageId: reply.id });
  const answer = await held;
  openMainView('board');
  answer.answer();
  expect(await jump).toBe('ok');
  expect(getState().openThreadId).toBeNull();
});

test('a long thread loads its older replies, and keeps them when it is opened again', async () => {
  const root = service.write();
  for (let i = 0; i < 150; i++) service.write({ thread_root_id: root.id });
  await open();
  await openThread(root);
  const thread = () => getState().threads[root.id]!;
  // The root and the newest 100 of 150 replies.
  expect([thread().items.length, thread().hasMore]).toEqual([101, true]);
  // The second round opens the thread again, which must neither drop the older replies nor set
  // `hasMore` again.
  for (const load of [loadOlderReplies, () => openThread(root)]) {
    await load(root.id);
    expect(ids(thread().items)).toEqual(ids(service.messages));
    expect(thread().hasMore).toBe(false);
  }
});

test('a thread keeps replies that arrive while it loads, even if loading fails', async () => {
  const root = service.write();
  service.write({ thread_root_id: root.id });
  await open();
  // The second round starts with the thread already loaded, so its failure must keep the earlier
  // replies as well as the new one.
  for (const fail of [false, true]) {
    const held = service.hold('listMessages');
    const loading = openThread(root);
    const answer = await held;
    insertMessage(service.write({ thread_root_id: root.id }));
    if (fail) answer.fail(500);
    else answer.answer();
    await loading;
    const thread = getState().threads[root.id]!;
    expect(ids(thread.items)).toEqual(ids(service.messages));
    expect([thread.loading, thread.error]).toEqual([false, fail ? 'failed with 500' : null]);
  }
});

// No channel has been opened here, so the root isn't in the store. The last case has an existing
// id in the wrong channel, which must not be found.
test('a thread that isn’t loaded can be opened by its id', async () => {
  const root = service.write();
  expect(await openThreadById('general', root.id)).toBe('ok');
  expect(getState().openThreadId).toBe(root.id);
  expect(await openThreadById('general', 'gone')).toBe('missing');
  expect(await openThreadById('gone', root.id)).toBe('missing');
});

test('a reply is counted once, whether its thread is loaded or not', async () => {
  const root = service.write();
  await open();
  const author = { type: 'agent' as const, id: AGENT };
  const reply = service.write({ thread_root_id: root.id, author });
  insertMessage(reply);
  // A sent reply arrives as a response and as a live event. The thread isn't loaded yet, so
  // `countedReplies` is what prevents a second count.
  insertMessage(reply);
  expect(list().items[0]).toMatchObject({ reply_count: 1, reply_agents: [AGENT] });
  await openThread(root);
  insertMessage(reply);
  insertMessage(service.write({ thread_root_id: root.id, author }));
  // The second reply is by the same agent, so the count rises but the agent is listed once.
  expect(list().items).toMatchObject([{ reply_count: 2, reply_agents: [AGENT] }]);
  expect(getState().threads[root.id]?.items).toHaveLength(3);
});

test('a message that arrives a second time changes nothing', async () => {
  const message = service.write();
  await open();
  const before = list();
  // A copy has another identity but the same content, so this passes only if `addMessage` compares
  // contents before it changes the list.
  insertMessage({ ...message });
  expect(list()).toBe(before);
});

test('a deleted message is marked as deleted in channel and thread, and its files disappear', async () => {
  const message = service.write({ meta: { kind: 'x', secret: 1, deleted_attachments: [{ id: 'f' }] } });
  await open();
  await openThread(message);
  // Puts the count of 4 into the held copies but not into `message`. The mark must be built from
  // the held version, or the count would be lost.
  applyMessageUpdate({ ...message, reply_count: 4 });
  await removeMessage(message);
  const mark = { id: message.id, content: '', reply_count: 4, deleted: true };
  for (const items of [list().items, getState().threads[message.id]!.items]) {
    expect(items).toMatchObject([mark]);
    // `toEqual` rather than `toMatchObject`, so that a leftover `secret` fails the test.
    expect(items[0]?.meta).toEqual({ kind: 'x', deleted: true });
  }
  expect(getState().goneFiles).toEqual({ messages: { [message.id]: true }, attachments: { f: true } });
});

test('a list that may have missed messages is reloaded when its channel opens', async () => {
  writeMany(60);
  await open();
  await open('random');
  setState({ lists: { ...getState().lists, general: { ...list(), stale: true } } });
  // Never passed to `insertMessage`, so it is the message that the list has missed. The next one
  // does arrive.
  service.write();
  insertMessage(service.write());
  const held = service.hold('listMessages');
  openChannel('general');
  const answer = await held;
  // The old messages stay visible while the reload is under way.
  expect(list().items.length).toBeGreaterThan(0);
  answer.answer();
  await settled();
  // Merging would give 52 messages, 11 to 62. Exactly 50 shows that the outdated list was
  // replaced.
  expect(ids(list().items)).toEqual(topLevel()!.slice(-50));
  expect(list().stale).toBeFalsy();
});

// The failed load marks the empty list as `stale`, and that is why opening it again sends a
// request.
test('reopening a channel that failed to load loads it again', async () => {
  service.write();
  const held = service.hold('listMessages');
  openChannel('general');
  (await held).fail(500);
  await settled();
  expect(list()).toMatchObject({ items: [], error: 'failed with 500' });
  await open('random');
  await open();
  // `[{}]` matches exactly one message with any content.
  expect(list()).toMatchObject({ items: [{}], error: null });
});

test('a list that is marked as outdated while it loads stays marked', async () => {
  const held = service.hold('listMessages');
  openChannel('general');
  const answer = await held;
  // Set after `beginLoad` has cleared the mark. The response may be older than whatever made the
  // list outdated, so `endLoad` must not clear it.
  setState({ lists: { general: { ...list(), stale: true } } });
  answer.answer();
  await settled();
  expect(list().stale).toBe(true);
});

// First there is no list, then an empty one. Neither has a message whose time could serve as the
// place to load from, so the single call is the one by `loadLatestMessages`.
test('no older or newer messages are requested for a list that isn’t loaded or is empty', async () => {
  await loadOlderMessages('general');
  await loadNewerMessages('general');
  expect(service.calls).toEqual([]);
  await loadLatestMessages('general');
  await loadOlderMessages('general');
  expect(service.calls).toHaveLength(1);
});
