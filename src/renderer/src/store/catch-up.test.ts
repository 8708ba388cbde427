import { setTimeout as sleep } from 'node:timers/promises';
import { type RunningService, startService } from 'service-standin/service';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { ApiClient } from '@/lib/api/api-client';
import { reconnectNow } from '@/lib/api/live-socket';
import { asSleepingIfInactive } from './agents';
import { openChannel, sortChannels } from './channels';
import { disconnect } from './connection';
import { syncPresence } from './presence';
import type { Agent, ThreadItem } from './records';
import { sendMessage } from './sending';
import { getState, INITIAL_APP_STATE, setApi, setState, subscribeStore } from './state';
import { loadWorkspace } from './workspace';

const DROPS = 17;
/** Longer than any delayed reload. */
const QUIET_MS = 1_000;

let service: RunningService;
let api: ApiClient;
let endPresence: () => void;

beforeAll(async () => {
  vi.stubGlobal('window', new EventTarget());
  service = await startService({ pace: 0.01 });
  const answer = await fetch(`${service.url}/auth/login`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'mira@example.com', password: 'bolm-demo-2026' }),
  });
  const { token } = (await answer.json()) as { token: string };
  const createSocket = (url: string) => new WebSocket(url) as unknown as globalThis.WebSocket;
  api = new ApiClient(service.url, service.wsUrl, token, { createSocket });
  setApi(api);
  setState({ ...INITIAL_APP_STATE, phase: 'ready' });
  endPresence = subscribeStore(syncPresence);
  await loadWorkspace();
});

afterAll(async () => {
  disconnect();
  endPresence();
  await service.close();
});

/** Repeatable numbers from 0 to below `limit`. */
function dice(seed: number) {
  let state = Math.imul(seed + 1, 2654435761);
  return (limit: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/** Everything that can happen while a person looks on. */
function happenings(roll: (limit: number) => number): (() => void)[] {
  const { state: world, say } = service;
  const { talk, agents } = service.service;
  const org = getState().contextOrgId;
  const me = getState().profile!.user.id;
  const pick = <T>(all: T[]) => all[roll(all.length)]!;
  const place = () => pick(world.channelsOf(me, org));
  const paul = { type: 'user', id: 'u_paul', name: 'Paul' } as const;
  const recent = (channel: { id: string }) =>
    (world.messages.get(channel.id) ?? [])
      .filter((entry) => !entry.thread_root_id && !entry.deleted)
      .slice(-4);
  const onRecent = (act: (message: ReturnType<typeof recent>[number]) => void) => () => {
    const messages = recent(place());
    if (messages.length > 0) act(pick(messages));
  };
  const write = () => say({ channel: place(), author: paul, content: `Hallo ${roll(999)}` });
  return [
    write,
    write,
    onRecent((root) =>
      say({
        channel: world.channels.get(root.channel_id)!,
        author: paul,
        content: 'Antwort',
        threadRootId: root.id,
      }),
    ),
    onRecent((message) => talk.update(message, { content: `Neu ${roll(999)}` })),
    onRecent((message) => roll(4) === 0 && talk.remove(message)),
    () => talk.markRead(me, place(), null),
    () => void sendMessage(getState().activeChannelId!, `Ich ${roll(999)}`),
    () => openChannel(pick(getState().channels).id),
    () => agents.status(pick(world.agentsOf(me, org)), pick(['idle', 'working']), pick(['liest', null])),
    () => setState({ focused: roll(3) > 0 }),
  ];
}

async function quiet() {
  let since = Date.now();
  const end = subscribeStore(() => {
    since = Date.now();
  });
  while (Date.now() - since < QUIET_MS) await sleep(20);
  end();
}

/** This computer's clock and the run that an agent worked on last are not part of what is shown. */
const agentShown = ({ status, ...agent }: Agent) => [agent, status.state, status.current_activity];
const threadShown = (item: ThreadItem) => [
  item.root.id,
  item.reply_count,
  item.unread_count,
  item.last_reply?.id,
];

test.each(Array.from({ length: 3 }, (_, seed) => seed))(
  'after lost connections the store holds what the service has (%i)',
  async (seed) => {
    const roll = dice(seed);
    const acts = happenings(roll);
    const bustle = async (most: number) => {
      for (let i = roll(most); i > 0; i--) {
        acts[roll(acts.length)]!();
        if (roll(3) === 0) await sleep(roll(4));
      }
    };
    for (let drop = 0; drop < DROPS; drop++) {
      await bustle(12);
      while (getState().conn !== 'live') await sleep(1);
      service.switches.set({ cutSockets: true });
      await bustle(12);
      while (!reconnectNow()) await sleep(1);
      await bustle(20);
    }
    setState({ focused: true });
    await quiet();

    const state = getState();
    const channelId = state.activeChannelId!;
    const messages = await api.listMessages(channelId, { limit: 50 });
    const threads = await api.listThreads({ limit: 30 });
    expect({
      channels: state.channels,
      agents: state.agents.map(agentShown),
      messages: state.lists[channelId]?.items.slice(-10),
      threads: state.threadList.items.map(threadShown),
      unreadThreads: state.threadList.total,
      failed: state.runErrors.items.map((item) => item.run_id),
      running: Object.values(state.runInfo).filter((run) => run.status === 'running'),
      pending: state.pending,
    }).toEqual({
      channels: sortChannels(await api.listChannels()),
      agents: (await api.listAgents()).map(asSleepingIfInactive).map(agentShown),
      messages: messages.filter((message) => !message.thread_root_id).slice(-10),
      threads: threads.threads.map(threadShown),
      unreadThreads: threads.unread_total,
      failed: (await api.listRunErrors()).errors.map((item) => item.run_id),
      running: [],
      pending: [],
    });
  },
  30_000,
);
