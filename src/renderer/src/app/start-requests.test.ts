// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiClient } from '@/lib/api/api-client';
import { saveLastView } from '@/store/place/saved-views';
import { endSession, startSession } from '@/store/session/session';
import { getApi, getState } from '@/store/state';
import { sendStartRequests } from './start-requests';

const apiBase = 'https://service';
/**
 * The query belongs to the key, because the `fetch` below looks up the whole path after `apiBase`.
 */
const MESSAGES = '/bolm/channels/lager/messages?limit=50';
const channel = (id: string) => ({ id, kind: 'channel', name: id, members: [], unread_count: 0 });
/**
 * These are both the answers and the list of requests that a full start sends: three for the
 * account, three for the context and one for the messages of the last channel, so seven in all.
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

/** The requests that were sent, each as a text of its token, context and path. */
let asked: string[];
/**
 * This is read at each request, so a test can let one session succeed and make the next one fail.
 */
let failing = false;
/** The signals of the requests that can be aborted. */
let early: AbortSignal[];

beforeEach(() => {
  asked = [];
  early = [];
  failing = false;
  // This socket never opens and sends no events, so the live connection can't change the state
  // during a test.
  vi.stubGlobal(
    'WebSocket',
    class extends EventTarget {
      close() {}
    },
  );
  vi.stubGlobal('fetch', async (url: string, { headers, signal }: Request) => {
    const path = url.slice(apiBase.length);
    // An entry reads like `Bearer token nord /bolm/channels`. Without a context two spaces stand
    // before the path. Paths that have no answer get a 404 and aren't recorded.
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
const saveLastChannel = (channelId: string) =>
  saveLastView('mira', 'nord', {
    channelId,
    view: 'channel',
    threadRootId: null,
    threadChannelId: null,
    settings: null,
    at: 1,
  });
/** Runs a session and leaves its data in the storage, as if the page was reloaded while the person is signed in. */
async function startedBefore() {
  await start('token');
  saveLastChannel('lager');
  // `endSession` forgets the last person, as a sign-out does. A reload wouldn't, so the entry is
  // kept aside and written back afterwards.
  const person = localStorage.getItem('bolm.person.v1')!;
  endSession();
  localStorage.setItem('bolm.person.v1', person);
  asked = [];
}

test('the first requests of a session are sent early, and only once', async () => {
  await startedBefore();
  sendStartRequests({ apiBase, token: 'token' });
  const before = [...asked];
  // All seven requests have already been sent here, before the session starts.
  expect(before).toHaveLength(Object.keys(ANSWERS).length);
  await start('token');
  // The session adds no request of its own, so it has used the early responses.
  expect(asked).toEqual(before);
  expect(early.filter(({ aborted }) => aborted)).toEqual([]);
  expect(getState()).toMatchObject({ activeChannelId: 'lager', contextOrgId: 'nord', loadError: null });
});

test('early responses for one person are never used for another', async () => {
  await startedBefore();
  sendStartRequests({ apiBase, token: 'token' });
  // From here on only the requests of the other person's session are recorded. All seven must be
  // sent again with the new token.
  asked = [];
  await start('other');
  expect(asked.filter((request) => request.startsWith('Bearer other'))).toHaveLength(
    Object.keys(ANSWERS).length,
  );
});

test('early responses for one context are never used for another', async () => {
  await startedBefore();
  sendStartRequests({ apiBase, token: 'token' });
  // The early requests were sent for `nord`. Changing the stored context now makes the session
  // open another one than they assumed.
  localStorage.setItem('bolm.context.v1:mira', 'personal');
  asked = [];
  await start('token');
  // The channels, agents, humans and messages were asked for `nord` and are aborted, which makes
  // four. The three account requests carry no context and still fit.
  expect(asked).toContain('Bearer token personal /bolm/channels');
  // If the early requests weren't aborted, the browser would delay the new ones, which have the same addresses.
  expect(early.filter(({ aborted }) => aborted)).toHaveLength(4);
  asked = [];
  // Going back to `nord` must send a new request, because the early response for it was dropped.
  getApi()?.setContext('nord');
  await getApi()?.listChannels();
  expect(asked).toEqual(['Bearer token nord /bolm/channels']);
});

test('after a sign-out, nothing is requested early for the last person', async () => {
  // This doesn't use `startedBefore`, which would write the last person back after the session has
  // ended.
  await start('token');
  endSession();
  asked = [];
  sendStartRequests({ apiBase, token: 'token' });
  // Without a last person there is no context to assume, so just the three account requests
  // remain.
  expect(asked.map((request) => request.split(' ').at(-1))).toEqual([
    '/auth/email/status',
    '/auth/user/profile',
    '/orgs',
  ]);
});

test('if the profile can’t be loaded, the start still opens the last conversation', async () => {
  await startedBefore();
  // `ideen` is the second channel in the list. If the start ignored the saved view and took the
  // first one, the test would notice.
  saveLastChannel('ideen');
  // The current `fetch` is taken before it is replaced. Otherwise the new one would call itself
  // without end.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, request: RequestInit) =>
    url.endsWith('/auth/user/profile') ? new Response('<html>', { status: 503 }) : fetch(url, request),
  );
  await start('token');
  expect(getState()).toMatchObject({ profile: null, activeChannelId: 'ideen', contextOrgId: 'nord' });
  expect(asked).toContain('Bearer token nord /bolm/channels');
});

test('if the early requests fail, the workspace shows the error', async () => {
  await startedBefore();
  // This is set only now, because `startedBefore` needs a session that succeeds.
  failing = true;
  sendStartRequests({ apiBase, token: 'token' });
  await start('token');
  expect(getState().loadError).toMatchObject({ status: 502 });
});
