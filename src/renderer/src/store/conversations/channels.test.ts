// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { ThreadItem } from '@/lib/records/messages';
import { openColumnForm } from '@/store/place/column-form';
import { AGENT, at, channel, ME, TestService } from '@/store/testing/service';
import { openAgentColumn, openBoardView, openMembersPanel, openPanel, previousPanel } from '../panels';
import { EMPTY_THREAD_LIST, getState, setState } from '../state';
import { putChannel, setUnread, sortChannels, upsertById } from './channel-list';
import { loadChannelDetails } from './channel-settings';
import { findAgentDm, openChannel, openDmWithAgent, reloadChannels, removeChannels } from './channels';
import { openThread } from './threads';

let service: TestService;
beforeEach(() => {
  service = new TestService();
});

const member = (type: 'user' | 'agent', id: string) => ({ type, id });

test('the general channel comes first, then other channels by name, then the latest conversations', () => {
  const channels = [
    channel('old', { kind: 'dm', last_message_at: at(1) }),
    channel('never', { kind: 'dm' }),
    channel('Zebra'),
    channel('Alpha'),
    channel('new', { kind: 'dm', last_message_at: at(2) }),
    channel('Allgemein'),
  ];
  expect(sortChannels(channels).map(({ id }) => id)).toEqual([
    'Allgemein',
    'Alpha',
    'Zebra',
    'new',
    'old',
    'never',
  ]);
});

test('merging an equal record returns the same list', () => {
  const list = [channel('a')];
  expect(upsertById(list, { ...list[0]! })).toBe(list);
  expect(upsertById(list, { id: 'a', name: 'b' } as never)).toEqual([{ ...list[0], name: 'b' }]);
  expect(upsertById(list, channel('b'))).toHaveLength(2);
});

test('opening another channel closes the thread, reopening the same one keeps it', async () => {
  const root = service.write();
  openChannel('general');
  void openThread(root);
  openChannel('general');
  expect(getState().openThreadId).toBe(root.id);
  openChannel('random');
  expect(getState().openThreadId).toBeNull();
});

const EDITED = { hasEdits: () => true, ask: () => {} };

test.each<[string, number, () => unknown, boolean]>([
  ['closes a panel that covers it', 1080, () => openChannel('general'), false],
  ['closes a panel that covers it, although it is already open', 1080, () => openChannel('random'), false],
  ['keeps a panel beside it', 1081, () => openChannel('general'), true],
  [
    'keeps unsaved edits',
    1080,
    () => {
      const end = openColumnForm(EDITED);
      openChannel('general');
      end();
    },
    true,
  ],
  ['keeps the panel if it opens by itself', 1080, () => removeChannels(['random']), true],
])('a channel %s', (_case, width, open, stays) => {
  window.innerWidth = width;
  openChannel('random');
  openAgentColumn(AGENT);
  open();
  expect(getState().agentCol !== null).toBe(stays);
});

test('opening a channel marks it as read, unless the person doesn’t see it', () => {
  setState({ channels: [channel('general', { unread_count: 2 })] });
  openChannel('general', { markRead: false });
  expect([getState().channels[0]?.unread_count, service.count('markRead')]).toEqual([2, 0]);
  openChannel('general');
  openChannel('general');
  expect([getState().channels[0]?.unread_count, service.count('markRead')]).toEqual([0, 1]);
});

test('reloading the channels keeps changes that are made during the request', async () => {
  service.channels = [...service.channels, channel('third'), channel('fresh')];
  setState({ channels: service.channels.slice(0, 3) });
  const held = service.hold('listChannels');
  const loading = reloadChannels();
  const answer = await held;
  removeChannels(['third']);
  setUnread('random', 1);
  putChannel(channel('live'));
  answer.answer();
  await loading;
  expect(getState().channels.map(({ id, unread_count }) => `${id} ${unread_count}`)).toEqual([
    'general 0',
    'fresh 0',
    'live 0',
    'random 1',
  ]);
});

test('reading a channel’s name and topic includes changes that arrive during the request', async () => {
  const held = service.hold('listChannels');
  const reading = loadChannelDetails('random');
  const answer = await held;
  putChannel(channel('random', { topic: 'New' }));
  answer.answer();
  expect(await reading).toEqual({ name: 'random', topic: 'New' });
  expect(getState().channels.find(({ id }) => id === 'random')?.topic).toBe('New');
});

test('deleting the open channel opens the general one, and a late response doesn’t restore it', async () => {
  openChannel('random');
  openMembersPanel('random');
  const held = service.hold('listMessages');
  setState({ lists: {} });
  openChannel('random');
  const answer = await held;
  removeChannels(['random']);
  answer.answer();
  await vi.waitFor(() => expect(getState().lists.general?.loading).toBe(false));
  expect(getState()).toMatchObject({ activeChannelId: 'general', membersChannelId: null });
  expect(Object.keys(getState().lists)).toEqual(['general']);
});

test('a thread that is open beside another channel closes when its own channel is deleted', () => {
  openChannel('random');
  void openThread(service.write());
  removeChannels(['general']);
  expect(getState()).toMatchObject({ activeChannelId: 'random', openThreadId: null, threads: {} });
});

test('a late response doesn’t bring back a thread of a deleted channel', async () => {
  openChannel('random');
  const held = service.hold('listMessages');
  const loading = openThread(service.write());
  openPanel({ kind: 'run', id: 'r' }, { push: true });
  expect(previousPanel(getState())).toBeDefined();
  const answer = await held;
  removeChannels(['general']);
  answer.answer();
  await loading;
  expect(previousPanel(getState())).toBeUndefined();
});

test('deleting the channel behind the board keeps the board open and marks nothing as read', () => {
  setState({ channels: [channel('general', { unread_count: 2 }), channel('random')] });
  openChannel('random');
  openBoardView();
  removeChannels(['random']);
  expect(getState()).toMatchObject({ activeChannelId: 'general', boardOpen: true });
  expect(getState().channels[0]?.unread_count).toBe(2);
});

test('the threads of a deleted channel disappear from the inbox', async () => {
  const root = service.write({ channel_id: 'random' });
  const item = { channel: channel('random'), root, unread_count: 1 } as ThreadItem;
  setState({ threadList: { ...EMPTY_THREAD_LIST, items: [item], total: 1 } });
  removeChannels(['random']);
  await vi.waitFor(() => expect(getState().threadList).toMatchObject({ items: [], total: 0 }));
});

test('a conversation between two agents isn’t opened as the person’s conversation with one of them', async () => {
  const agents = [member('agent', AGENT), member('agent', 'a-2')];
  setState({ channels: [channel('pair', { kind: 'dm', members: agents })] });
  expect(findAgentDm(getState().channels, AGENT)).toBeUndefined();
  await openDmWithAgent(AGENT);
  expect(getState().activeChannelId).toBe(`dm-${AGENT}`);
  expect(findAgentDm(getState().channels, AGENT)?.members).toContainEqual(member('user', ME));
  await openDmWithAgent(AGENT);
  expect(service.count('openDm')).toBe(1);
});
