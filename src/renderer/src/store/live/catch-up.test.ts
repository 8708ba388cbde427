/*
 * Drives the store against a running service with random actions, cut sockets and late responses,
 * then compares what the person sees with the result of a fresh workspace load. `beforeAll` signs
 * in once and the store is shared, so each run starts from whatever the one before left behind.
 * The seed fixes the random numbers, but the timing of sockets and timers still varies between
 * runs. The last test cuts the socket after a change of time zone and waits until the service
 * knows the new zone.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { BolmBridge } from '@shared/bolm-bridge';
import type { RunningService } from 'service-standin/service';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { reconnectNow } from '@/lib/api/live-socket';
import { openChannel } from '@/store/conversations/channels';
import { markThreadUnread } from '@/store/conversations/read-state';
import { openThread } from '@/store/conversations/threads';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { sendMessage } from '@/store/sending/sending';
import { loadWorkspace } from '@/store/session/workspace';
import { startSignedIn } from '@/store/testing/running-service';
import { panelBack } from '../panels';
import { getState, setBridge, setState, subscribeStore } from '../state';
import { disconnect } from './connection';
import { syncPresence } from './presence';
import { onWindowFocus } from './window-focus';

const DROPS = 12;
/** Longer than the delay of any scheduled reload. */
const QUIET_MS = 1_000;

let service: RunningService;
let endPresence: () => void;
/**
 * Collects the counts passed to the bridge in order. `shown` compares only the last one, because
 * the counts on the way there depend on timing.
 */
const badge: number[] = [];

beforeAll(async () => {
  vi.stubGlobal('window', new EventTarget());
  service = await startSignedIn();
  const setBadge = async (count: number) => badge.push(count);
  const notifications = { notify: async () => true, notifyClear: async () => 0 };
  // The cast hides that only these four members exist, so a store change that calls another bridge
  // method needs an entry here.
  setBridge({ setBadge, ...notifications, flushStorage() {} } as unknown as BolmBridge);
  // Subscribed before the workspace load, so that `syncPresence` also runs for the state changes
  // that the load makes.
  endPresence = subscribeStore(syncPresence);
  await loadWorkspace();
});

afterAll(async () => {
  disconnect();
  endPresence();
  await service.close();
});

/** Returns a generator of random whole numbers below `limit`, which are the same for the same seed. */
function dice(seed: number) {
  // Without the `+ 1`, seed 0 would start from state 0, because the product would be zero.
  let state = Math.imul(seed + 1, 2654435761);
  return (limit: number) => {
    // `Math.imul` gives a signed 32-bit number. `>>> 0` makes the sum unsigned, as a negative
    // state would lead to negative indices.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    // The quotient stays below 1, so the result stays below `limit`: a state of 3221225472 gives
    // 0.75, and with a limit of 4 the result is 3.
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/** Returns actions of the person, their colleagues and the service, from which the test picks at random. */
function possibleActions(roll: (limit: number) => number): (() => void)[] {
  const { state: world, say } = service;
  const { talk, agents } = service.service;
  const org = getState().contextOrgId;
  const me = getState().profile!.user.id;
  // The list must not be empty: `roll(0)` is 0, and the element at that index would be undefined
  // despite the type.
  const pick = <T>(all: T[]) => all[roll(all.length)]!;
  const place = () => pick(world.channelsOf(me, org));
  const paul = { type: 'user', id: 'u_paul', name: 'Paul' } as const;
  // Only the last four messages qualify, so that edits, replies, deletions and unread marks often
  // hit the same message.
  const recent = (channel: { id: string }) =>
    (world.messages.get(channel.id) ?? [])
      .filter((entry) => !entry.thread_root_id && !entry.deleted)
      .slice(-4);
  // Place and message are picked when the action runs, not when the list is built, so messages
  // from earlier actions can be chosen. Without a suitable message, the action does nothing.
  const onRecent = (act: (message: ReturnType<typeof recent>[number]) => void) => () => {
    const messages = recent(place());
    if (messages.length > 0) act(pick(messages));
  };
  // Listed twice below, which makes it twice as likely as any other entry: 2 of 15 picks.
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
    onRecent((root) => void sendMessage(root.channel_id, `Meine Antwort ${roll(999)}`, root.id)),
    onRecent((message) => void markThreadUnread(message).catch(() => {})),
    () => openChannel(pick(getState().channels).id),
    onRecent((root) => void openThread(structuredClone(root), { push: roll(2) === 0 })),
    () => panelBack(),
    () => service.switches.set({ rules: [{ path: '*', late: roll(30) }] }),
    () => agents.status(pick(world.agentsOf(me, org)), pick(['idle', 'working']), pick(['liest', null])),
    () => setState({ focused: roll(3) > 0 }),
  ];
}

/**
 * Each store change restarts the wait, so this returns only after `pause` milliseconds without
 * one. A store that never settles keeps it waiting until the test times out.
 */
async function quiet(pause = QUIET_MS) {
  let since = Date.now();
  const end = subscribeStore(() => {
    since = Date.now();
  });
  while (Date.now() - since < pause) await sleep(20);
  end();
}

const unsent = () => getState().pending;

/** Returns the state that the person sees, without times of this computer and each agent's last run. */
function shown() {
  // Messages and replies come only from the open channel and thread, so both must be the same in
  // the two states compared. Messages are cut to the last 20, so that older pages loaded earlier
  // don't count as a difference.
  const { activeChannelId, openThreadId, lists, threads, threadList, ...state } = getState();
  return {
    channels: state.channels,
    agents: state.agents.map(({ status, ...agent }) => [agent, status.state, status.current_activity]),
    messages: lists[activeChannelId!]?.items.slice(-20),
    replies: threads[openThreadId!]?.items,
    threads: threadList.items.map((item) => [
      item.root,
      item.reply_count,
      item.unread_count,
      item.last_reply?.id,
    ]),
    unreadThreads: threadList.total,
    failed: state.runErrors.items.map((item) => item.run_id),
    running: Object.values(state.runInfo).filter((run) => run.status === 'running'),
    contexts: state.contextUnread,
    badge: badge.at(-1),
  };
}

test.each([0, 1])(
  'after disconnects and late responses, the state is the same as after a fresh load (%i)',
  async (seed) => {
    const roll = dice(seed);
    const bustle = async (most: number) => {
      const acts = possibleActions(roll);
      // Runs 0 to `most - 1` actions, so `bustle(12)` runs at most 11. None is awaited, which lets
      // their requests overlap.
      for (let i = roll(most); i > 0; i--) {
        acts[roll(acts.length)]!();
        if (roll(3) === 0) await sleep(roll(4));
      }
    };
    for (let drop = 0; drop < DROPS; drop++) {
      await bustle(12);
      // Each cut has to hit an established connection, not one that is still being set up.
      while (getState().conn !== 'live') await sleep(1);
      service.switches.set({ cutSockets: true });
      // What happens now can't arrive over the cut socket, so the page has to catch up on it
      // later.
      await bustle(12);
      while (!reconnectNow()) await sleep(1);
      // These actions may fall into the catch-up itself, whose responses can then be older than
      // the changes.
      await bustle(20);
    }
    // Channel and thread are chosen once, so that both calls of `look` open the same ones.
    const place = getState().activeChannelId!;
    const root = service.state.messages.get(place)!.findLast((message) => !message.thread_root_id)!;
    const look = async () => {
      // Opening the channel marks it as read, even if it was marked as unread before.
      openChannel(place);
      onWindowFocus(true);
      await openThread(structuredClone(root));
      await quiet();
      // Requested after the quiet time, so that the reads caused by opening the channel and thread
      // have had time to reach the service.
      await refreshContextUnread();
      return shown();
    };
    // Removes the late responses that the random actions switched on, so that they don't slow down
    // the comparison.
    service.switches.reset();
    // Waits until the service has received the person's last actions.
    await quiet(100);
    const after = await look();
    // `shown` leaves out pending messages, so they are checked separately.
    expect(unsent()).toEqual([]);
    // Otherwise, the load would mark the channel that it opens first as read.
    setState({ focused: false });
    await loadWorkspace();
    // The fresh load is the reference: a change that was lost, applied twice or undone by a late
    // response shows up here as a difference.
    expect(after).toEqual(await look());
  },
);

test('after a reconnect in another time zone, the new one is reported to the service', async () => {
  vi.stubEnv('TZ', 'America/New_York');
  service.switches.set({ cutSockets: true });
  while (!reconnectNow()) await sleep(1);
  // The user is looked up once and the poll reads `timezone` from the same object, so this relies
  // on the service changing it in place.
  const me = service.state.users.get(getState().profile!.user.id);
  await expect.poll(() => me?.timezone).toBe('America/New_York');
  vi.unstubAllEnvs();
});
