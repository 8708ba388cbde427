// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiClient } from '@/lib/api/api-client';
import { saveLastView } from '@/store/saved-views';
import { endSession, startSession } from '@/store/session';
import { getApi, getState } from '@/store/state';
import { askForStart } from './ask-early';

const apiBase = 'https://service';
/**
 * The query is part of the key, so only the messages of 'lager' with this limit are answered.
 */
const MESSAGES = '/bolm/channels/lager/messages?limit=50';
const channel = (id: string) => ({ id, kind: 'channel', name: id, members: [], unread_count: 0 });
/**
 * The seven requests of a complete start, by their path after `apiBase`. Other paths get a 404 and
 * aren't recorded.
 */
const ANSWERS: Record<string, unknown> = {
  '/auth/email/status': { verified: true, email: 'mira@example.com', resend_available_at: null },
  '/auth/user/profile': { user: { id: 'mira' }, current_org_id: 'nord' },
  '/orgs': [{ id: 'nord', name: 'Nord', slug: 'nord', role: 'member' }],
  '/bolm/channels': [channel('lager'), channel('ideen')],
  '/bolm/agents': [],
  '/bolm/humans': { humans: [] },
  [MESSAGES]: [],
};

interface Request {
  headers: Record<string, string>;
  signal?: AbortSignal;
}

/** Every request for what a start needs: who asked, for which context, and what. */
let asked: string[];
let failing = false;
/** Those of the requests that can be withdrawn. */
let early: AbortSignal[];

beforeEach(() => {
  asked = [];
  early = [];
  failing = false;
  // A socket that never connects or reports anything, so that a session can start without a
  // network.
  vi.stubGlobal(
    'WebSocket',
    class extends EventTarget {
      close() {}
    },
  );
  vi.stubGlobal('fetch', async (url: string, { headers, signal }: Request) => {
    const path = url.slice(apiBase.length);
    // An entry reads 'Bearer token nord /bolm/channels'. Without a context the middle part is
    // empty. Recording comes before the failure below, so failed requests count as asked too.
    if (path in ANSWERS) asked.push(`${headers.Authorization} ${headers['X-Bolm-Org'] ?? ''} ${path}`);
    if (signal) early.push(signal);
    if (failing) return new Response('<html>', { status: 502 });
    return path in ANSWERS ? Response.json(ANSWERS[path]) : new Response('{}', { status: 404 });
  });
});
afterEach(() => {
  endSession();
  localStorage.clear();
  vi.unstubAllGlobals();
});

const start = (token: string) => startSession(new ApiClient(apiBase, 'wss://service', token), undefined);
/**
 * Stores the channel to which the next start returns, and whose messages can thus be requested
 * early.
 */
const leaveOffIn = (channelId: string) =>
  saveLastView('mira', 'nord', {
    channelId,
    view: 'channel',
    threadRootId: null,
    threadChannelId: null,
    settings: null,
    at: 1,
  });
/** As when the page is loaded again: nobody signs out. */
async function startedBefore() {
  await start('token');
  leaveOffIn('lager');
  // Ending the session counts as signing out, after which the person's place is no longer asked
  // for. Putting this entry back imitates a reload, where the session was never ended.
  const person = localStorage.getItem('bolm.person.v1')!;
  endSession();
  localStorage.setItem('bolm.person.v1', person);
  asked = [];
}

test('what a start needs is asked for early, and once', async () => {
  await startedBefore();
  askForStart({ apiBase, token: 'token' });
  // A copy, because `asked` goes on growing. If the start repeated a request, the comparison below
  // would fail.
  const before = [...asked];
  expect(before).toHaveLength(Object.keys(ANSWERS).length);
  await start('token');
  expect(asked).toEqual(before);
  expect(early.filter(({ aborted }) => aborted)).toEqual([]);
  expect(getState()).toMatchObject({ activeChannelId: 'lager', contextOrgId: 'nord', loadError: null });
});

test('another person gets nothing that was asked for the last one', async () => {
  await startedBefore();
  askForStart({ apiBase, token: 'token' });
  asked = [];
  // The token differs, so all seven requests have to be made again under the new one.
  await start('other');
  expect(asked.filter((request) => request.startsWith('Bearer other'))).toHaveLength(
    Object.keys(ANSWERS).length,
  );
});

test('another context gets nothing that was asked for the last one, now or later', async () => {
  await startedBefore();
  askForStart({ apiBase, token: 'token' });
  // The early requests were made for 'nord'. Changing the stored context now makes the start open
  // the personal one, so their answers no longer fit.
  localStorage.setItem('bolm.context.v1:mira', 'personal');
  asked = [];
  await start('token');
  expect(asked).toContain('Bearer token personal /bolm/channels');
  // The browser would let requests to the same address wait for each other.
  expect(early.filter(({ aborted }) => aborted)).toHaveLength(4);
  asked = [];
  // Returning to 'nord' must lead to a new request. The early answer for this very context was
  // given up and may not turn up later.
  getApi()?.setContext('nord');
  await getApi()?.listChannels();
  expect(asked).toEqual(['Bearer token nord /bolm/channels']);
});

test('after a sign-out nobody’s place is asked for', async () => {
  await start('token');
  endSession();
  asked = [];
  askForStart({ apiBase, token: 'token' });
  // Only the three requests about the account remain, since they need neither a context nor a
  // channel.
  expect(asked.map((request) => request.split(' ').at(-1))).toEqual([
    '/auth/email/status',
    '/auth/user/profile',
    '/orgs',
  ]);
});

test('a start whose profile fails goes on where the person left off', async () => {
  await startedBefore();
  leaveOffIn('ideen');
  const { fetch } = globalThis;
  // Only the profile fails; everything else goes to the stub from `beforeEach`, which was captured
  // before being replaced.
  vi.stubGlobal('fetch', (url: string, request: RequestInit) =>
    url.endsWith('/auth/user/profile') ? new Response('<html>', { status: 503 }) : fetch(url, request),
  );
  await start('token');
  // Without a profile, the person and context can only come from what was stored, and they still
  // lead to 'ideen' in 'nord'.
  expect(getState()).toMatchObject({ profile: null, activeChannelId: 'ideen', contextOrgId: 'nord' });
  expect(asked).toContain('Bearer token nord /bolm/channels');
});

test('a service that fails early has failed, as it would have later', async () => {
  await startedBefore();
  // Set only now, because the start inside `startedBefore` has to succeed for there to be a place
  // to return to.
  failing = true;
  askForStart({ apiBase, token: 'token' });
  await start('token');
  expect(getState().loadError).toMatchObject({ status: 502 });
});
