/*
 * Tests the service from outside, through real HTTP requests and WebSocket connections, and
 * reaches into `running` for the state, switches, request log and approvals. Each test calls
 * `start` first, because `ask`, `listen` and the clean-up all work on the shared `running`.
 * `signIn` gets a token that the test passes to later calls. `listen` records live events from the
 * moment a socket is created, and a test awaits them with `until` instead of sleeping.
 */
import { createHash } from 'node:crypto';
import { afterEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { type RunningService, startService } from './service';

let running: RunningService;
const sockets: WebSocket[] = [];

// `splice(0)` empties the shared list while it returns the sockets, so the next test doesn't
// terminate old ones again.
afterEach(async () => {
  for (const socket of sockets.splice(0)) socket.terminate();
  await running.close();
});

/**
 * Passes no port, so `startService` falls back to 0 and the system picks a free one. Tests
 * therefore don't collide with a service that is already running.
 */
async function start() {
  running = await startService({ pace: 0.002 });
}

/**
 * Sends one request and returns its status with the decoded body. Error statuses are returned like
 * any other, so tests can check them, but a dropped connection rejects. An empty `token` or a
 * missing `org` leaves out the header, which differs from naming the personal context with
 * "personal".
 */
async function ask(
  method: string,
  path: string,
  { token = '', body, org }: { token?: string; body?: unknown; org?: string } = {},
) {
  const answer = await fetch(running.url + path, {
    method,
    headers: {
      ...(token ? { Authorization: `Bearer ${token}` } : {}),
      ...(org ? { 'X-Bolm-Org': org } : {}),
      ...(body === undefined ? {} : { 'Content-Type': 'application/json' }),
    },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const text = await answer.text();
  // An empty body, as with a 204, and an HTML page are returned as text. Anything else must be
  // JSON, or the parser throws and the test fails.
  return { status: answer.status, data: text.startsWith('<') || !text ? text : JSON.parse(text) };
}

const password = 'bolm-demo-2026';

async function signIn(email: string): Promise<string> {
  return (await ask('POST', '/auth/login', { body: { email, password } })).data.token;
}

/** The fields of live events that these tests read. */
interface EventData {
  id: string;
  run_id: string;
  status: string;
  author: { id: string };
  meta: { run_id: string };
}

interface Heard {
  events: { type: string; data: EventData }[];
  until: (type: string, fits?: (data: EventData) => boolean) => Promise<EventData>;
  closed: Promise<number>;
}

/**
 * Opens a live socket, asks for notifications and returns once the request is sent, not once it is
 * confirmed. A test that depends on the subscription has to await `notify.subscribed` itself.
 */
async function listen(token: string, org: string): Promise<Heard> {
  const socket = new WebSocket(`${running.wsUrl}/ws/bolm?token=${token}&org=${org}`);
  sockets.push(socket);
  const events: Heard['events'] = [];
  // The checks of all pending `until` calls. Each new event runs them again, and a check removes
  // itself when it has found its event.
  const waiting = new Set<() => void>();
  socket.on('message', (text) => {
    events.push(JSON.parse(String(text)));
    for (const look of waiting) look();
  });
  // Registered before the socket opens, so that a close is noticed however early it comes.
  const closed = new Promise<number>((resolve) => socket.on('close', resolve));
  await new Promise((resolve) => socket.once('open', resolve));
  socket.send('{"type":"notify.subscribe"}');
  // Searches all events since the connection began, so an event that arrived before the call still
  // counts. Events aren't used up: calling it twice with the same arguments gives the same first
  // match. If nothing fits, the promise stays pending until the test times out.
  const until: Heard['until'] = (type, fits = () => true) =>
    new Promise((resolve) => {
      const look = () => {
        const found = events.find((event) => event.type === type && fits(event.data));
        if (!found) return;
        waiting.delete(look);
        resolve(found.data);
      };
      // Added before the first look, because `look` deletes itself on success. In the other order,
      // a check that succeeds at once would stay in the set.
      waiting.add(look);
      look();
    });
  return { events, until, closed };
}

test('all requests that load a workspace succeed in every context', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const paths = [
    '/auth/email/status',
    '/auth/user/profile',
    '/orgs',
    '/modules/registry',
    '/bolm/modules?lang=de',
    '/bolm/mcp-servers',
    '/bolm/agents',
    '/bolm/channels',
    '/bolm/humans',
    '/bolm/contexts/unread',
    '/bolm/unread',
    '/bolm/threads?limit=30',
    '/bolm/run-errors',
    '/bolm/board',
    '/bolm/claude',
    '/bolm/codex',
    '/legal/consent?lang=de',
  ];
  // Two organisations and the personal context. Comparing pairs of path and status makes a failure
  // name the path that caused it.
  for (const org of ['org_nordlicht', 'org_riverside', 'personal']) {
    for (const path of paths)
      expect([path, (await ask('GET', path, { token, org })).status]).toEqual([path, 200]);
  }
  expect((await ask('GET', '/bolm/channels', { token, org: 'org_elsewhere' })).data.detail.code).toBe(
    'org_forbidden',
  );
});

test('the demo organisation has connected modules, but a personal context starts without any', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const connected = async (org: string) => {
    const { data } = await ask('GET', '/bolm/modules?lang=de', { token, org });
    return data.modules.filter((module: { connected: boolean }) => module.connected).length;
  };
  expect([await connected('org_nordlicht'), await connected('personal')]).toEqual([8, 0]);
});

test('a message reaches other people, and the agent that it mentions works and answers', async () => {
  await start();
  const mira = await signIn('mira@example.com');
  const paul = await signIn('paul@example.com');
  const hers = await listen(mira, 'org_nordlicht');
  const his = await listen(paul, 'org_nordlicht');
  // `notify.message` goes only to connections that are marked as wanting notifications at the
  // moment of sending. Without this wait, the message could be posted too early and Paul would
  // never get his.
  await his.until('notify.subscribed');

  const sent = await ask('POST', '/bolm/channels/werkstatt/messages', {
    token: mira,
    org: 'org_nordlicht',
    body: { content: '@mats reicht das Messing? @paul kommst du?' },
  });
  // Takes the first `message.created` that Paul receives, so this also checks that no other
  // message came before Mira's.
  expect((await his.until('message.created')).id).toBe(sent.data.id);
  expect(await his.until('notify.message')).toMatchObject({ reason: 'mention', message_id: sent.data.id });

  const answer = await hers.until('message.created', (message) => message.author.id === 'a_mats');
  // The answer arrives before the run is over. Waiting for the completed run makes sure that the
  // list of events below is whole.
  await hers.until('agent.run', (run) => run.run_id === answer.meta.run_id && run.status === 'completed');
  // Keeps only the agent's own events in the order of arrival, since messages and read marks
  // arrive between them.
  const order = hers.events
    .map((event) => event.type)
    .filter((type) => /^agent\.(run|step|typing)$/.test(type));
  expect(order).toEqual([
    'agent.run',
    'agent.typing',
    'agent.step',
    'agent.step',
    'agent.step',
    'agent.typing',
    'agent.run',
  ]);
  // The stored steps must match the three `agent.step` events above.
  expect((await ask('GET', `/bolm/runs/${answer.meta.run_id}/steps`, { token: mira })).data).toHaveLength(3);
});

test('a long channel can be loaded page by page without gaps, and around any message', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const page = async (query: string) =>
    (await ask('GET', `/bolm/channels/lager/messages?${query}`, { token })).data as {
      id: string;
      created_at: string;
    }[];
  const seen: string[] = [];
  let before = '';
  // Walks from the newest page to the oldest. Each page is sorted from old to new, so its first
  // message gives the next `before`, and `unshift` puts older pages in front. A page with fewer
  // than 50 messages is the last one. With exactly 350 messages, an eighth, empty page would end
  // the loop.
  for (;;) {
    const part = await page(`${before}limit=50`);
    seen.unshift(...part.map((message) => message.id));
    if (part.length < 50) break;
    before = `before=${part[0]!.created_at}&`;
  }
  const all = (running.state.messages.get('lager') ?? []).map((message) => message.id);
  expect(all.length).toBeGreaterThan(300);
  expect(seen).toEqual(all);
  const around = await page(`around=${all[100]}&limit=25`);
  // `limit` counts for each side: 25 messages before index 100, the message itself and 25 after
  // it, so indexes 75 to 125, or 51 messages.
  expect(around.map((message) => message.id)).toEqual(all.slice(75, 126));
});

test('each wrong second-factor code uses up an attempt, and the fifth locks the account', async () => {
  await start();
  const login = () => ask('POST', '/auth/login', { body: { email: 'jonas@example.com', password } });
  // The password alone doesn't sign this account in. The login answers with an error whose
  // `detail` carries the token for the second step.
  const { challengeToken } = (await login()).data.detail;
  const answers = [];
  for (let i = 0; i < 5; i += 1) {
    const { data } = await ask('POST', '/auth/2fa/verify', { body: { challengeToken, code: '000000' } });
    answers.push([data.detail.code, data.detail.attemptsLeft]);
  }
  expect(answers).toEqual([
    ['invalid_code', 4],
    ['invalid_code', 3],
    ['invalid_code', 2],
    ['invalid_code', 1],
    ['two_factor_locked', 0],
  ]);
  // Once the account is locked, a different code is turned away as well, with 429 instead of
  // `invalid_code`.
  expect((await ask('POST', '/auth/2fa/verify', { body: { challengeToken, code: '123456' } })).status).toBe(
    429,
  );
});

test('a passkey code works only once, in time and with its verifier', async () => {
  await start();
  // PKCE requires a verifier of at least 43 characters. `cc` is its SHA-256 hash in base64url,
  // which the client hands over first, while the verifier itself is only shown at the exchange.
  const codeVerifier = 'v'.repeat(43);
  const cc = createHash('sha256').update(codeVerifier).digest('base64url');
  // Plays the browser's part: the service answers with a link, and its query holds either a `code`
  // or an `error`.
  const finish = async (outcome: string) => {
    const { link } = (await ask('POST', '/auth/passkey/finish', { body: { cc, outcome } })).data;
    return new URL(link).searchParams;
  };
  const exchange = (code: string | null, verifier = codeVerifier) =>
    ask('POST', '/auth/passkey/exchange', { body: { code, codeVerifier: verifier } });

  const code = (await finish('code')).get('code');
  expect((await exchange(code)).data.user.email).toBe('paul@example.com');
  // The first exchange used the code up, so the same code now counts as expired.
  expect((await exchange(code)).data.detail.code).toBe('code_expired');
  expect((await exchange((await finish('late')).get('code'))).data.detail.code).toBe('code_expired');
  // The code is fresh here, so only the wrong verifier can be the reason for the refusal.
  expect((await exchange((await finish('code')).get('code'), 'w'.repeat(43))).status).toBe(401);
  expect((await finish('unknown')).get('error')).toBe('unknown');
});

test('the workspace is refused until the e-mail address is confirmed with its code', async () => {
  await start();
  const token = await signIn('lea@example.com');
  expect((await ask('GET', '/bolm/channels', { token })).data.detail.code).toBe('email_unverified');
  expect((await ask('POST', '/auth/email/send', { token, body: {} })).status).toBe(200);
  // Sent right after the first e-mail, so the service asks the client to wait.
  expect((await ask('POST', '/auth/email/send', { token, body: {} })).data.detail).toMatchObject({
    code: 'too_soon',
  });
  await ask('POST', '/auth/email/confirm', { token, body: { code: '123456' } });
  expect((await ask('GET', '/bolm/channels', { token })).status).toBe(200);
});

test('switches make requests fail and end live sockets, and the request log contains no secrets', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const live = await listen(token, 'org_nordlicht');
  // The path pattern covers `/bolm/channels`, and `times: 1` ends the rule after one match. The
  // first request below gets the HTML error, and the second succeeds.
  running.switches.set({
    rules: [{ path: '/bolm/ch*', times: 1, fail: { status: 500, html: '<h1>Bad gateway</h1>' } }],
    cutSockets: 4403,
  });
  expect(await live.closed).toBe(4403);
  expect(await ask('GET', '/bolm/channels', { token })).toEqual({
    status: 500,
    data: '<h1>Bad gateway</h1>',
  });
  expect((await ask('GET', '/bolm/channels', { token })).status).toBe(200);
  running.switches.set({ dead: true });
  await expect(ask('GET', '/bolm/channels', { token })).rejects.toThrow();
  running.switches.reset();

  const written = JSON.stringify(running.requests);
  // Shows that requests were logged at all. With an empty log, the two checks after it would pass
  // without proving anything.
  expect(written).toContain('/auth/login');
  expect(written).not.toContain(password);
  expect(written).not.toContain(token);
});

test('switches refuse live sockets before or after they open, and refuse all contexts', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const open = () =>
    new Promise((resolve) => {
      const socket = new WebSocket(`${running.wsUrl}/ws/bolm?token=${token}&org=personal`);
      let opened = false;
      socket.on('open', () => {
        opened = true;
      });
      // A refused handshake makes `ws` emit "error" before "close". Without a listener, Node would
      // throw that error and end the test early.
      socket.on('error', () => {});
      socket.on('close', (code) => resolve([opened, code]));
    });
  running.switches.set({ refuseSockets: 'early' });
  // No close frame was received, and `ws` reports that as 1006.
  expect(await open()).toEqual([false, 1006]);
  running.switches.set({ refuseSockets: 1011 });
  expect(await open()).toEqual([true, 1011]);
  // `set` changes only the switches it is given. `refuseSockets` has to be cleared here, because
  // it is checked before `refuseOrgs` and would still close with 1011.
  running.switches.set({ refuseSockets: null, refuseOrgs: true });
  expect(await open()).toEqual([true, 4403]);
  // `refuseOrgs` affects only requests that name a context, so the one without the header still
  // succeeds.
  for (const org of ['personal', 'org_nordlicht', undefined]) {
    const { status } = await ask('GET', '/bolm/channels', { token, org });
    expect(status).toBe(org ? 403 : 200);
  }
});

test('an approval expires without an answer, and can’t be decided twice', async () => {
  await start();
  const token = await signIn('mira@example.com');
  const request = {
    agent: running.state.agents.get('a_otto')!,
    channel: running.state.channels.get('dm-mira-otto')!,
    summary: 'npm test',
  };
  expect(await running.ask({ ...request, seconds: 0.05 }).outcome).toBe('expired');
  // `outcome` is a promise that stays open until someone decides or the time runs out, so it is
  // awaited only after the decision.
  const { message, outcome } = running.ask({ ...request, seconds: 60 });
  const decide = () =>
    ask('POST', `/bolm/os/approvals/${message.id}/decide`, { token, body: { allow: true, device: 'mac' } });
  expect((await decide()).status).toBe(204);
  expect(await outcome).toBe('approved');
  expect(message.meta).toMatchObject({ state: 'approved', decided_on: 'mac' });
  expect((await decide()).data.detail.code).toBe('already_decided');
});
