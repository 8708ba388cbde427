// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { Message, ThreadItem } from '@/lib/records/messages';
import { keptUnread } from '@/store/inbox/kept-unread';
import {
  loadMoreThreads,
  loadThreadList,
  markInboxRead,
  markThreadItemRead,
  scheduleThreadInboxReload,
} from '@/store/inbox/thread-inbox';
import { noteNewMessage } from '@/store/live/new-message';
import { openColumnForm } from '@/store/place/column-form';
import { AGENT, at, channel, ME, OTHER, TestService } from '@/store/testing/service';
import { canMarkUnread } from '../message-facts';
import { openThreadsView } from '../panels';
import { counters, getState, setState, subscribeStore } from '../state';
import { markVisibleChannelRead, openChannel, reloadChannels } from './channels';
import { applyChannelUnread, handleReadChanged, markThreadUnread, noteThreadMessage } from './read-state';
import { openThread } from './threads';

let service: TestService;
beforeEach(() => {
  vi.useFakeTimers();
  keptUnread.clear();
  service = new TestService();
  return () => vi.useRealTimers();
});

const unread = (id = 'general') => getState().channels.find((entry) => entry.id === id)?.unread_count;
const threadOf = (root: Message, unread_count: number): ThreadItem => ({
  root,
  channel: channel('general'),
  last_reply: null,
  last_reply_at: at(50),
  reply_count: 1,
  unread_count,
  last_read_at: null,
});

test('a conversation marked unread while in view stays unread until it is opened again', async () => {
  openChannel('general');
  handleReadChanged({ channel_id: 'general', unread_count: 3 });
  expect([unread(), keptUnread.has('general')]).toEqual([3, true]);
  openChannel('general');
  expect([unread(), keptUnread.has('general'), service.count('markRead')]).toEqual([0, false, 1]);
});

test('marking a conversation that isn’t in view as unread only changes its count', () => {
  openChannel('general');
  handleReadChanged({ channel_id: 'random', unread_count: 2 });
  openThreadsView();
  handleReadChanged({ channel_id: 'general', unread_count: 1 });
  expect([unread('random'), unread('general'), keptUnread.size]).toEqual([2, 1, 0]);
});

test('a message that arrives behind the settings is marked as read when they are closed', () => {
  openChannel('general');
  setState({ settingsOpen: 'account' });
  noteNewMessage(service.write());
  markVisibleChannelRead();
  expect([unread(), service.count('markRead')]).toEqual([1, 0]);
  setState({ settingsOpen: null });
  markVisibleChannelRead();
  expect([unread(), service.count('markRead')]).toEqual([0, 1]);
});

test('a change in another context only reloads the unread counts of the contexts', () => {
  handleReadChanged({ channel_id: 'general', unread_count: 3, org_id: 'o' });
  expect([unread(), service.count('listContextUnread')]).toEqual([0, 1]);
});

test.each([
  [2.7, 2],
  [-3, 0],
  ['x' as never, 0],
])('an unread count of %s from the service becomes %i', (unread_count, count) => {
  const channels = [channel('c', { unread_count: 9 })];
  expect(applyChannelUnread(channels, { channel_id: 'c', unread_count })[0]?.unread_count).toBe(count);
  expect(applyChannelUnread(channels, { channel_id: 'c', unread_count: 9 })).toBe(channels);
  expect(applyChannelUnread(channels, { channel_id: 'c', thread_root_id: 'r', unread_count })).toBe(channels);
});

test('new replies in the open thread are marked as read in one request, unless it was marked unread', async () => {
  const root = service.write();
  service.threads = [threadOf(root, 0)];
  await loadThreadList();
  openChannel('general');
  await openThread(root);
  const reads = async () => {
    await vi.advanceTimersByTimeAsync(700);
    return service.calls.filter(([name, , thread]) => name === 'markRead' && thread === root.id).length;
  };
  for (let i = 0; i < 3; i++) noteThreadMessage(service.write({ thread_root_id: root.id }));
  expect(await reads()).toBe(1);
  noteThreadMessage(service.write({ thread_root_id: root.id, author: { type: 'user', id: ME } }));
  expect(await reads()).toBe(1);
  // The thread is marked unread after marking it as read was scheduled.
  noteThreadMessage(service.write({ thread_root_id: root.id }));
  handleReadChanged({ channel_id: 'general', thread_root_id: root.id, unread_count: 1 });
  expect(await reads()).toBe(1);
  noteThreadMessage(service.write({ thread_root_id: root.id }));
  expect(getState().threadList.items[0]).toMatchObject({ reply_count: 7, unread_count: 2 });
  await openThread(root);
  expect([await reads(), getState().threadList.total]).toEqual([2, 0]);
});

test('the inbox reloads once for several changes, and again if something changes during the request', async () => {
  const root = service.write();
  service.threads = [threadOf(root, 0)];
  await loadThreadList();
  for (let i = 0; i < 3; i++) scheduleThreadInboxReload();
  const held = service.hold('listThreads');
  await vi.advanceTimersByTimeAsync(800);
  const answer = await held;
  expect(service.count('listThreads')).toBe(2);
  noteThreadMessage(service.write({ thread_root_id: root.id }));
  service.threads = [threadOf(root, 1)];
  answer.answer();
  await vi.advanceTimersByTimeAsync(800);
  expect(getState().threadList).toMatchObject({ total: 1, items: [{ unread_count: 1 }] });
});

test('the inbox ignores the failure of an older request and keeps its threads if a reload fails', async () => {
  const root = service.write();
  service.threads = [threadOf(root, 2)];
  const held = service.hold('listThreads');
  const slow = loadThreadList();
  const late = await held;
  await loadThreadList();
  service.threads = [];
  late.fail(500);
  await slow;
  expect(getState().threadList).toMatchObject({ total: 2, error: null, loaded: true, loading: false });
  const failing = service.hold('listThreads');
  const failed = loadThreadList();
  (await failing).fail(501);
  await failed;
  expect(getState().threadList).toMatchObject({
    items: [{ unread_count: 2 }],
    missing: true,
    loading: false,
  });
});

test('reloading an open inbox keeps all its pages, and a late page doesn’t reset the unread count', async () => {
  const roots = Array.from({ length: 70 }, () => service.write());
  const threads = roots.map((root, n) => ({ ...threadOf(root, 1), last_reply_at: at(99 - n) }));
  service.threads = threads;
  openThreadsView();
  await vi.advanceTimersByTimeAsync(0);
  const held = service.hold('listThreads');
  const more = loadMoreThreads();
  const answer = await held;
  markThreadItemRead(threads[0]!);
  answer.answer();
  await more;
  const shown = () => [getState().threadList.items.length, getState().threadList.total];
  expect(shown()).toEqual([60, 69]);
  service.threads = [{ ...threads[0]!, unread_count: 0 }, ...threads.slice(1)];
  await vi.advanceTimersByTimeAsync(800);
  expect(shown()).toEqual([60, 69]);
  openChannel('general');
  await loadThreadList();
  expect(shown()).toEqual([30, 69]);
});

test('marking the whole inbox as read changes nothing if the request fails', async () => {
  setState({ threadList: { ...getState().threadList, items: [threadOf(service.write(), 2)], total: 5 } });
  const held = service.hold('markAllThreadsRead');
  const reading = markInboxRead();
  (await held).fail(500);
  await expect(reading).rejects.toThrow();
  expect(getState().threadList.total).toBe(5);
  await markInboxRead();
  expect(getState().threadList).toMatchObject({ total: 0, items: [{ unread_count: 0 }] });
});

test('marking the inbox as read doesn’t affect an organisation that is opened during the request', async () => {
  const held = service.hold('markAllThreadsRead');
  const reading = markInboxRead();
  const answer = await held;
  counters.loadGeneration++;
  setState({ threadList: { ...getState().threadList, total: 4 } });
  answer.answer();
  await reading;
  expect(getState().threadList.total).toBe(4);
});

test('marking a message as unread keeps the open conversation unread', async () => {
  openChannel('general');
  await markThreadUnread(service.write());
  expect([unread(), keptUnread.has('general')]).toEqual([1, true]);
});

test('a conversation that is opened again before the service confirms it as unread stays read', async () => {
  openChannel('general');
  const held = service.hold('markUnread');
  const marking = markThreadUnread(service.write());
  const answer = await held;
  handleReadChanged({ channel_id: 'general', unread_count: 1 });
  openChannel('general');
  answer.answer();
  await marking;
  expect([unread(), keptUnread.has('general')]).toEqual([0, false]);
});

test('an unread count that rises and falls while the channels load stays at 0', async () => {
  const counts: unknown[] = [];
  const end = subscribeStore(() => counts.at(-1) !== unread('random') && counts.push(unread('random')));
  service.channels = [channel('general'), channel('random', { unread_count: 1 })];
  const held = service.hold('listChannels');
  const loading = reloadChannels();
  const answer = await held;
  handleReadChanged({ channel_id: 'random', unread_count: 1 });
  handleReadChanged({ channel_id: 'random', unread_count: 0 });
  answer.answer();
  await loading;
  end();
  expect(counts).toEqual([1, 0]);
});

test('a message is counted once, whether its live event or the list that includes it arrives first', async () => {
  service.channels = [channel('general'), channel('random', { unread_count: 1, last_message_at: at(1) })];
  const message = service.write({ channel_id: 'random' });
  await reloadChannels();
  noteNewMessage(message);
  expect(unread('random')).toBe(1);
  const held = service.hold('listChannels');
  const loading = reloadChannels();
  const answer = await held;
  noteNewMessage(service.write({ channel_id: 'random' }));
  answer.answer();
  await loading;
  expect(unread('random')).toBe(2);
});

test('only sent messages of other people and agents can be marked as unread', () => {
  const by = (type: 'user' | 'agent' | 'system', id: string | null, fields: Partial<Message> = {}) =>
    canMarkUnread({ id: 'm', author: { type, id }, ...fields } as Message, ME);
  expect([by('user', OTHER), by('agent', AGENT)]).toEqual([true, true]);
  expect([
    by('user', ME),
    by('system', null),
    by('agent', AGENT, { id: 'local-1' }),
    by('agent', AGENT, { deleted: true }),
  ]).not.toContain(true);
});

test('a thread stays unread if unsaved edits in the agent column keep it from opening', async () => {
  const root = service.write();
  setState(({ threadList }) => ({ threadList: { ...threadList, items: [threadOf(root, 2)], total: 2 } }));
  const end = openColumnForm({ hasEdits: () => true, ask: () => {} });
  await openThread(root);
  expect(getState().threadList).toMatchObject({ total: 2, items: [{ unread_count: 2 }] });
  end();
  await openThread(root);
  expect(getState().threadList).toMatchObject({ total: 0, items: [{ unread_count: 0 }] });
});
