// @vitest-environment happy-dom

import type { BolmBridge } from '@shared/bolm-bridge';
import { expect, test, vi } from 'vitest';
import { onPageEvent } from '@/lib/page-events';
import type { Message } from '@/lib/records/messages';
import type { Org } from '@/lib/records/people';
import { openChannel, showBoardTalk } from '@/store/conversations/channels';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import {
  loadNewerMessages,
  loadOlderMessages,
  reloadChannelMessages,
} from '@/store/conversations/message-loading';
import { openThread } from '@/store/conversations/threads';
import { noteNotification, notifyKey } from '@/store/inbox/shown-notifications';
import { registerReaderPlace } from '@/store/place/reader-place';
import { sendMessage } from '@/store/sending/sending';
import { at, channel, TestService } from '@/store/testing/service';
import { agent, run } from '@/store/testing/workspace';
import { getApi, getState, setBridge, setState } from '../state';
import { catchUpRecords } from './catch-up';
import { handleLiveEvent } from './live-events';
import { resyncWorkspace } from './resync';

/** Returns a generator of random whole numbers below `limit`, which are the same for the same seed. */
function dice(seed: number) {
  let state = seed * 2654435761;
  return (limit: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

const tick = () => new Promise((resolve) => setImmediate(resolve));
async function quiet() {
  for (let i = 0; i < 40; i++) await tick();
}

const CHANNELS = ['general', 'random'];

async function play(seed: number) {
  const roll = dice(seed);
  const service = new TestService();
  service.delay = async () => {
    for (let i = roll(6); i > 0; i--) await tick();
  };
  let online = true;
  service.announce = (type, message) => {
    if (online) handleLiveEvent({ type, data: structuredClone(message) });
  };
  for (let i = 0; i < 150; i++) service.write({ channel_id: CHANNELS[i % 2] });
  openChannel('general');
  for (const id of CHANNELS) {
    const read = () => getState().lists[id]?.items ?? [];
    registerReaderPlace(id, () => (roll(2) ? (read()[roll(read().length)]?.id ?? null) : null));
  }

  const any = (messages: Message[]) => messages[roll(messages.length)]!;
  const here = () => getState().activeChannelId!;
  const roots = () => service.messages.filter((message) => !message.thread_root_id);
  const actions = [
    () => service.write({ channel_id: CHANNELS[roll(2)] }),
    () => service.write({ channel_id: CHANNELS[roll(2)] }),
    () => {
      const root = any(roots().slice(-20));
      service.write({ channel_id: root.channel_id, thread_root_id: root.id });
    },
    () => service.change(any(service.messages.slice(-40)).id, { content: `edit ${roll(1e6)}` }),
    () => service.change(any(service.messages).id, { deleted: true, content: '' }),
    () => void sendMessage(here(), `mine ${roll(1e6)}`),
    () => void loadOlderMessages(here()),
    () => void loadNewerMessages(here()),
    () => void reloadChannelMessages(here()),
    () => openChannel(CHANNELS[roll(2)]!),
    () => void openThread(any(roots().filter((root) => root.channel_id === here()))),
    () => {
      const message = any(service.messages);
      void jumpToMessage({
        channelId: message.channel_id,
        messageId: message.id,
        threadRootId: message.thread_root_id,
      });
    },
    () => {
      if (!online) void resyncWorkspace();
      online = !online;
    },
  ];
  const act = async (count: number, choices = actions) => {
    for (let i = 0; i < count; i++) {
      choices[roll(choices.length)]!();
      if (roll(3) === 0) await tick();
    }
  };
  await act(200);
  // From here on, the connection stays, but more changes happen while the page catches up.
  online = true;
  void resyncWorkspace();
  await act(100, actions.slice(0, -1));
  await quiet();

  for (const id of CHANNELS) {
    openChannel(id);
    await quiet();
    while (getState().lists[id]?.hasNewer) await loadNewerMessages(id);
    const { items, loading } = getState().lists[id]!;
    const all = roots().filter((message) => message.channel_id === id);
    expect(loading).toBe(false);
    expect(items).toEqual(all.slice(-items.length));
  }
  expect(getState().pending).toEqual([]);
}

test.each(Array.from({ length: 60 }, (_, seed) => seed))(
  'after disconnects and late responses, the lists contain the same messages as the service (%i)',
  play,
);

test.each([
  ['listMessages', false],
  ['listAgents', true],
  ['listHumans', true],
] as const)(
  'a request that fails after a reconnect is repeated later (%s; missed messages appear before: %s)',
  async (request, appear) => {
    const service = new TestService();
    openChannel('general');
    await quiet();
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    try {
      setState({ conn: 'live' });
      const missed = service.write();
      const failing = service.hold(request);
      void resyncWorkspace();
      (await failing).fail(503);
      await quiet();
      const shown = () => getState().lists.general?.items.map((message) => message.id);
      expect(shown()).toEqual(appear ? [missed.id] : []);
      const before = service.count(request);
      vi.runAllTimers();
      await quiet();
      expect([shown(), service.count(request)]).toEqual([[missed.id], before + 1]);
    } finally {
      vi.useRealTimers();
    }
  },
);

test('if an agent was deleted during a disconnect, its panels are removed from the back history', async () => {
  new TestService();
  setState({ agents: [agent('gone')], panelBack: [{ kind: 'activity', id: 'gone' }] });
  await catchUpRecords(false);
  expect(getState()).toMatchObject({ agents: [], panelBack: [] });
});

test('a conversation beside the board misses no messages after a disconnect', async () => {
  const service = new TestService();
  openChannel('general');
  openChannel('random');
  openChannel('general');
  const leave = showBoardTalk('random');
  await quiet();
  const missed = service.write({ channel_id: 'random' });
  await resyncWorkspace();
  const held = () => getState().lists.random?.items.map(({ id }) => id);
  expect(held()).toEqual([missed.id]);
  leave();
  const later = service.write({ channel_id: 'random' });
  await resyncWorkspace();
  showBoardTalk('random');
  await quiet();
  expect(held()).toEqual([missed.id, later.id]);
});

test('steps, organisations, notifications and the data of open views are updated after a disconnect', async () => {
  const service = new TestService();
  const place = { run_id: 'r1', agent_id: 'a-1', channel_id: null, thread_root_id: null };
  const step = (seq: number) => ({ ...place, seq, kind: 'thought', at: at(seq) });
  Object.assign(getApi()!, {
    listOrgs: async () => [{ id: 'o1', name: 'Renamed', role: 'owner' }],
    getRuns: async () => [run('r1')],
    getRunSteps: async () => [step(1), step(2)],
    unreadConversations: async () => 0,
  });
  service.channels = [channel('general'), channel('random', { unread_count: 2 })];
  noteNotification(notifyKey('general'), 'personal');
  const notifyClear = vi.fn(async (_keys: string[]) => 0);
  setBridge({ notifyClear, setBadge: async () => 0 } as unknown as BolmBridge);
  setState({
    runInfo: { r1: run('r1') },
    steps: { r1: [step(1)] },
    fullSteps: { r1: 'done' },
    situations: { m: { message_id: 'm', updated_at: at(1) } },
    orgs: [{ id: 'o1', name: 'Old', role: 'member' }] as Org[],
  });
  const events: unknown[] = [];
  const ends = (['bolm-preview', 'bolm-context', 'bolm-ssh-key', 'bolm-board', 'bolm-memory'] as const).map(
    (name) => onPageEvent(name, (detail) => events.push([name, detail])),
  );
  await resyncWorkspace();
  await quiet();
  for (const end of ends) end();
  expect(getState()).toMatchObject({
    steps: { r1: [step(1), step(2)] },
    situations: {},
    orgs: [{ name: 'Renamed', role: 'owner' }],
  });
  expect(notifyClear.mock.calls).toEqual([[['general:main']]]);
  expect(events).toHaveLength(5);
  setBridge(undefined);
});
