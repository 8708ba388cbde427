// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { sweepTyping } from '@/store/agents/typing';
import { claimFreshMessage } from '@/store/conversations/fresh-messages';
import { handleReadChanged } from '@/store/conversations/read-state';
import { keptUnread } from '@/store/inbox/kept-unread';
import { AGENT, at, channel, ME } from '@/store/testing/service';
import { agent, message, openWorkspace, run } from '@/store/testing/workspace';
import { getState, setState } from '../state';
import { handleLiveEvent } from './live-events';

const arrives = (data: Message) => handleLiveEvent({ type: 'message.created', data });
const channelNow = (id: string) => getState().channels.find((entry) => entry.id === id);

test.each<[string, Partial<Message>, unread: number, reads: number]>([
  ['in the visible channel is marked as read', {}, 0, 1],
  ['that the person wrote isn’t marked as read', { author: { type: 'user', id: ME } }, 0, 0],
  ['in another channel is unread', { channel_id: 'random' }, 1, 0],
  ['in a thread doesn’t make its channel unread', { channel_id: 'random', thread_root_id: 'root' }, 0, 0],
  [
    'about a new member is never unread',
    { channel_id: 'random', author: { type: 'system', id: null }, meta: { kind: 'member_added' } },
    0,
    0,
  ],
  [
    'with a setup step is never unread',
    {
      channel_id: 'random',
      author: { type: 'agent', id: AGENT },
      meta: { kind: 'setup_action', type: 'create_org', state: 'pending' },
    },
    0,
    0,
  ],
])('a message %s', (_name, fields, unread, reads) => {
  const { markRead } = openWorkspace();
  const data = message(fields);
  arrives(data);
  arrives(data);
  expect(channelNow(data.channel_id)).toMatchObject({
    unread_count: unread,
    last_message_at: data.created_at,
  });
  expect(markRead).toHaveBeenCalledTimes(reads);
});

test('the badge counts a conversation that becomes unread without a notification', async () => {
  const { setBadge } = openWorkspace({ unreadConversations: async () => 3 });
  arrives(message({ channel_id: 'random' }));
  await vi.waitFor(() => expect(setBadge).toHaveBeenCalledWith(3));
});

test('a visible channel that was marked unread stays unread when another message arrives', () => {
  const { markRead } = openWorkspace();
  handleReadChanged({ channel_id: 'general', unread_count: 1 });
  arrives(message());
  expect(channelNow('general')?.unread_count).toBe(2);
  expect(markRead).not.toHaveBeenCalled();
  keptUnread.clear();
});

test('a message isn’t marked as read while the window has no focus', () => {
  const { markRead } = openWorkspace({}, { focused: false });
  arrives(message());
  expect(channelNow('general')?.unread_count).toBe(1);
  expect(markRead).not.toHaveBeenCalled();
});

test('a live message is highlighted only once, and only soon after its arrival', () => {
  vi.useFakeTimers({ now: 10_000 });
  openWorkspace();
  const [first, second, loaded] = [message(), message(), message()];
  arrives(first);
  arrives(second);
  expect(claimFreshMessage(first, 10_001, 500)).toBe(false);
  expect(claimFreshMessage(first, 9_000, 500)).toBe(true);
  expect(claimFreshMessage(first, 9_000, 500)).toBe(false);
  expect(claimFreshMessage(loaded, 9_000, 500)).toBe(false);
  vi.advanceTimersByTime(501);
  expect(claimFreshMessage(second, 9_000, 500)).toBe(false);
  vi.useRealTimers();
});

test('the typing indicator ends with the agent’s message, the end of its run or after nine seconds', () => {
  vi.useFakeTimers();
  openWorkspace({}, { agents: [agent(AGENT), agent('a-2')] });
  const types = (id: string, place: string) =>
    handleLiveEvent({ type: 'agent.typing', data: { agent_id: id, channel_id: place } });
  const typing = () =>
    Object.entries(getState().typing).flatMap(([place, marks]) =>
      Object.keys(marks).map((id) => `${place} ${id}`),
    );
  types(AGENT, 'general');
  types(AGENT, 'random');
  types('a-2', 'general');
  arrives(message({ author: { type: 'agent', id: AGENT } }));
  expect(typing()).toEqual(['general a-2', 'random a-1']);
  handleLiveEvent({ type: 'agent.run', data: run('r-type', { status: 'completed' }) });
  expect(typing()).toEqual(['general a-2']);
  vi.advanceTimersByTime(8_999);
  const before = getState();
  sweepTyping();
  expect(getState()).toBe(before);
  vi.advanceTimersByTime(1);
  sweepTyping();
  expect(typing()).toEqual([]);

  types(AGENT, 'general');
  vi.setSystemTime(Date.now() - 600_000);
  sweepTyping();
  expect(typing()).toEqual([]);
  vi.useRealTimers();
});

test('a finished run never runs again, and its end is reported to the capsule once', () => {
  const { overlay } = openWorkspace(
    {},
    { agents: [agent(AGENT, { status: { state: 'working', current_run_id: 'r-1' } })] },
  );
  const reports = [
    run('r-1'),
    run('r-1', { agent_id: '', status: 'completed', finished_at: at(5) }),
    run('r-1', { hop: 1 }),
  ];
  for (const data of reports) handleLiveEvent({ type: 'agent.run', data });
  expect(getState().runInfo['r-1']).toMatchObject({ status: 'completed', finished_at: at(5), hop: 1 });
  expect(overlay.run.mock.calls).toEqual([[{ agentId: AGENT, runId: 'r-1', status: 'completed' }]]);
});

test('an inactive agent is shown as sleeping even if the service reports it as working', () => {
  openWorkspace({}, { agents: [agent(AGENT, { status: { state: 'idle', current_run_id: 'r-1' } })] });
  const status = (state: string) =>
    handleLiveEvent({ type: 'agent.status', data: { agent_id: AGENT, state, current_activity: 'liest' } });
  status('working');
  expect(getState().agents[0]?.status).toMatchObject({
    state: 'working',
    current_activity: 'liest',
    current_run_id: 'r-1',
    queued: null,
  });
  handleLiveEvent({ type: 'agent.updated', data: { agent_id: AGENT, is_active: false, suspended: true } });
  status('working');
  expect(getState().agents[0]).toMatchObject({
    is_active: false,
    suspended_reason: 'member_left',
    status: { state: 'sleeping', current_activity: null },
  });
});

test('deleting an agent removes its conversations, memberships, activity and open column', () => {
  const dm = channel('dm', {
    kind: 'dm',
    members: [
      { type: 'user', id: ME },
      { type: 'agent', id: AGENT },
    ],
  });
  const shared = channel('general', { members: [{ type: 'agent', id: AGENT }] });
  openWorkspace(
    { listMessages: async () => [] },
    {
      agents: [agent(AGENT), agent('a-10')],
      channels: [shared, dm],
      activeChannelId: 'dm',
      typing: { general: { [AGENT]: 1, 'a-10': 1 } },
      agentCol: { kind: 'agent', id: AGENT, n: 1 },
      panelBack: [
        { kind: 'activity', id: AGENT },
        { kind: 'run', id: AGENT },
      ],
      activity: Object.fromEntries(['a-1', 'a-1:failed', 'a-10'].map((key) => [key, {} as never])),
    },
  );
  handleLiveEvent({ type: 'agent.deleted', data: { agent_id: AGENT } });
  expect(getState()).toMatchObject({
    agents: [{ id: 'a-10' }],
    channels: [{ id: 'general', members: [] }],
    activeChannelId: 'general',
    typing: { general: { 'a-10': 1 } },
    agentCol: null,
  });
  expect(Object.keys(getState().activity)).toEqual(['a-10']);
});

test('a partial update of an unknown channel reloads the list instead of adding an incomplete channel', async () => {
  vi.useFakeTimers();
  const listChannels = vi.fn(async () => [channel('general'), channel('secret')]);
  openWorkspace({ listChannels, listContextUnread: async () => [] });
  handleLiveEvent({ type: 'channel.updated', data: { id: 'secret', topic: 'neu' } });
  expect(channelNow('secret')).toBeUndefined();
  await vi.runAllTimersAsync();
  expect(channelNow('secret')).toMatchObject({ name: 'secret' });
  vi.useRealTimers();
});

test('only the latest forty `situations` are kept, and several board changes cause one reload', async () => {
  vi.useFakeTimers();
  const listBoard = vi.fn(async () => []);
  openWorkspace({ listBoard });
  for (let i = 41; i > 0; i--) {
    handleLiveEvent({ type: 'bolm.situation', data: { message_id: `m${i}`, updated_at: at(i) } });
  }
  expect(Object.keys(getState().situations)).toHaveLength(40);
  expect(getState().situations.m1).toBeUndefined();
  handleLiveEvent({ type: 'board.updated' });
  await vi.advanceTimersByTimeAsync(1_000);
  handleLiveEvent({ type: 'board.updated' });
  await vi.advanceTimersByTimeAsync(1_499);
  expect(listBoard).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(listBoard).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test('deleting a message removes its notification and reloads failed runs that quote it', async () => {
  vi.useFakeTimers();
  const listRunErrors = vi.fn(async () => ({ errors: [], total: 0 }));
  const listChannels = async () => [channel('general')];
  const { notifyClear } = openWorkspace({ listRunErrors, listChannels, listContextUnread: async () => [] });
  const [root, other] = [message(), message()];
  const failed = { run_id: 'r', agent_id: AGENT, failed_at: at(1), root };
  setState({ runErrors: { items: [failed], total: 1, loaded: true, missing: false } });
  for (const data of [other, { ...root, deleted: true, content: '' }]) {
    handleLiveEvent({ type: 'message.updated', data });
    await vi.advanceTimersByTimeAsync(5_000);
    expect(listRunErrors).toHaveBeenCalledTimes(data === other ? 0 : 1);
  }
  expect(notifyClear.mock.calls).toEqual([[[root.id]]]);
  vi.useRealTimers();
});

test('an event of an unknown type changes nothing', () => {
  openWorkspace();
  const before = getState();
  for (const type of ['agent.danced', 'toString']) handleLiveEvent({ type, data: {} });
  expect(getState()).toBe(before);
});
