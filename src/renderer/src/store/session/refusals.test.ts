import { setTimeout as sleep } from 'node:timers/promises';
import type { RunningService } from 'service-standin/service';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { onOrgForbidden } from '@/lib/api/org-forbidden';
import { disconnect } from '@/store/live/connection';
import { startSignedIn } from '@/store/testing/running-service';
import { refreshContextUnread } from '../inbox/context-unread';
import { counters, getApi, getState } from '../state';
import { checkRefusedSession, holdSession } from './session-end';
import { loadWorkspace, resetToPersonalContext } from './workspace';

let service: RunningService;
let endRefusals: () => void;

beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget());
  service = await startSignedIn();
  endRefusals = onOrgForbidden(() => void resetToPersonalContext());
  // Fake timers skip the pauses between the page's requests.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
});

afterEach(async () => {
  disconnect();
  // Responses still on their way now belong to an old generation, so code that compares it won't
  // write them into the next test's store.
  counters.loadGeneration++;
  endRefusals();
  vi.useRealTimers();
  await service.close();
});

const live = () => vi.waitFor(() => expect(getState().conn).toBe('live'));
/** Advances the fake time. The short real pauses give the service time to respond. */
async function pass(seconds: number) {
  // Half-second steps: `pass(5)` makes 10 of them, with about 100 ms of real waiting. A single
  // jump would leave no time for responses between the timers.
  for (let i = 0; i < seconds * 2; i++) {
    await vi.advanceTimersByTimeAsync(500);
    await sleep(10);
  }
}

test('if every context is refused, the page tries one other, then shows the error and waits', async () => {
  await loadWorkspace();
  await live();
  service.switches.set({ refuseOrgs: true, cutSockets: 4403 });
  await vi.waitFor(() => expect(getState().loadError?.orgForbidden).toBe(true));
  await pass(5);
  // The first five seconds leave room for the attempt with another context. After that, 70 more
  // seconds must not add a single request.
  const asked = service.requests.length;
  await pass(70);
  expect(service.requests.length).toBe(asked);
  expect(getState()).toMatchObject({ loading: false, channels: [] });

  service.switches.reset();
  await loadWorkspace();
  expect(getState().loadError).toBeNull();
  expect(getState().channels.length).toBeGreaterThan(0);
});

test('if the service closes every socket immediately, the page reconnects less and less often', async () => {
  await loadWorkspace();
  await live();
  await pass(2);
  service.switches.set({ refuseSockets: 1011, cutSockets: 1011 });
  const before = service.requests.length;
  await pass(60);
  // The page reconnects after 1, 3, 7, 15 and 31 seconds, and sends a few requests each time to catch up.
  const asked = service.requests.slice(before).map(({ path }) => path);
  // Takes the count of the most requested path. Five reconnects fit into the 60 seconds, so a path
  // requested once per reconnect reaches 5, and the limit leaves room for one more.
  expect(Math.max(...asked.map((path) => asked.filter((one) => one === path).length))).toBeLessThan(7);
});

test('a session that has ended sends no requests while unsaved edits delay the sign-out', async () => {
  await loadWorkspace();
  await live();
  // Must be held before the refusal is noticed, because a refused session without holds is logged
  // out at once.
  const release = holdSession('edits');
  service.service.accounts.signOut(getApi()!.token);
  await checkRefusedSession();
  const { network } = getApi()!;
  const [fetch, createSocket] = [vi.spyOn(network, 'fetch'), vi.spyOn(network, 'createSocket')];
  service.switches.set({ cutSockets: true });
  await pass(60);
  await refreshContextUnread();
  expect([...fetch.mock.calls, ...createSocket.mock.calls]).toEqual([]);
  release();
});

test('the profile is loaded later if the first requests for it fail', async () => {
  const fail = { status: 500 };
  // The rule fails two requests, so the third is the first that can succeed.
  service.switches.set({ rules: [{ path: '/auth/user/profile', fail, times: 2 }] });
  await loadWorkspace();
  expect(getState().profile).toBeNull();
  // Noted before the profile arrives, to show that its late arrival doesn't move the person to
  // another channel.
  const place = getState().activeChannelId;
  await pass(5);
  expect(getState().profile?.user.email).toBe('mira@example.com');
  expect(getState().humans.filter((human) => human.is_me)).toHaveLength(1);
  expect(getState().activeChannelId).toBe(place);
});
