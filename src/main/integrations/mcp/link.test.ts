import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { LocalServerDraft } from '@shared/bolm-bridge';
import { app } from 'electron';
import { type RunningService, startService } from 'service-standin/service';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openClient } from './client';
import { EVENT, type SmallServer, startSmallServer } from './testing/small-server';

/**
 * Hoisted, because vitest moves the `vi.mock` calls above the imports, where an ordinary constant
 * wouldn't be initialised yet.
 */
const session = vi.hoisted(() => ({ token: null as string | null, person: '', http: '', ws: '' }));
vi.mock('../../session/session', () => ({
  getAuthToken: () => session.token,
  getPerson: () => session.person,
}));
// The getters read `session` at each access, so the addresses that `beforeAll` fills in are seen
// even by modules loaded earlier.
vi.mock('../../session/addresses', () => ({
  get API_URL() {
    return session.http;
  },
  get WS_URL() {
    return session.ws;
  },
}));

let service: RunningService;
let small: SmallServer;
/**
 * Assigned in `beforeEach` rather than imported above: a static import would keep one instance,
 * and with it the running servers of the previous test.
 */
let link: typeof import('./link');
let edit: typeof import('./edit');
const file = () => join(app.getPath('userData'), 'mcp-local.json');

/**
 * Changes what the mocked session returns, but doesn't touch the link. A test that switches to
 * another person therefore stops the link first.
 */
async function signIn(email: string) {
  const body = JSON.stringify({ email, password: 'bolm-demo-2026' });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`${service.url}/auth/login`, { method: 'POST', headers, body });
  session.token = ((await answer.json()) as { token: string }).token;
  session.person = [...service.state.users.values()].find((user) => user.email === email)!.id;
}
const draft = (url: string, headers: LocalServerDraft['headers'] = {}) => ({ name: 'Haus', url, headers });
const stateOf = (id: string) => link.getState().servers.find((server) => server.id === id);
const isRunning = (id: string) =>
  vi.waitFor(() => expect(stateOf(id)).toMatchObject({ state: 'running', lastError: null }));

/** Adds a server in the same steps as the page. */
async function add(url: string, headers: LocalServerDraft['headers'] = {}, org: string | null = null) {
  // The test supplies the tool list, `prepare` makes this computer known to the service, and the
  // service then issues the id. Saving comes last because settings are stored under that id.
  const tested = await edit.testDraft(draft(url, headers), null);
  if (!tested.ok) throw new Error(tested.code);
  const { linkId, online } = await link.prepare();
  expect(online).toBe(true);
  const { id } = service.service.mcp.addLocal(
    { user: link.currentUser(), org },
    linkId,
    'Haus',
    tested.tools,
  );
  edit.saveServer(id, draft(url, headers));
  await isRunning(id);
  return id;
}

beforeAll(async () => {
  service = await startService();
  session.http = service.url;
  session.ws = service.wsUrl;
});
afterAll(() => service.close());
beforeEach(async () => {
  // Must come before the imports below, which would otherwise return the modules of the previous
  // test with their state.
  vi.resetModules();
  vi.spyOn(console, 'info').mockReturnValue();
  await signIn('mira@example.com');
  small = await startSmallServer();
  link = await import('./link');
  edit = await import('./edit');
});
afterEach(async () => {
  // Real timers come back first, since a test may have failed while they were faked. The link
  // stops while the small server still answers, so that sessions can end properly. Closing that
  // server may fail because some tests have closed it already.
  vi.useRealTimers();
  await link.stop();
  await small.close().catch(() => {});
  rmSync(file(), { force: true });
});

test('agents can call a local server, and a lost call is repeated only if that does no harm', async () => {
  const id = await add(small.url);
  const call = (tool: string, more?: object) => service.service.mcp.call(id, tool, {}, more);
  expect(stateOf(id)?.toolsCount).toBe(3);
  expect(await call('write')).toMatchObject({ ok: true, content: [{ text: 'fine' }] });
  expect(await call('none')).toMatchObject({ ok: false, error_code: 'unknown_tool' });
  // A deadline of 1 ms after the epoch has long passed, so the call must end without reaching the
  // server. That is why `ran` still holds a single `write` below.
  expect(await call('write', { expires_at: 1 })).toMatchObject({ error_code: 'timeout' });
  expect(small.ran).toEqual(['write']);

  // Like a restarted server, this one rejects the unknown session without running the call.
  small.forgetSessions();
  expect(await call('write')).toMatchObject({ ok: true });
  // From here on the connection breaks after the tool has run, so the app can't tell whether the
  // call took effect.
  small.unkind.cuts = true;
  expect(await call('write')).toMatchObject({ error_code: 'not_running' });
  // One `write` each from the first call, the repeat after the forgotten session and the cut call.
  // A fourth would mean that the cut one was repeated.
  expect(small.ran).toEqual(['write', 'write', 'write']);
  expect(await call('read')).toMatchObject({ error_code: 'not_running' });
  // Unlike `write`, a cut `read` is tried a second time. Both attempts are cut, so the call still
  // fails.
  expect(small.ran.slice(3)).toEqual(['read', 'read']);
});

test('a call to a slow server ends at the agent’s deadline, and a huge result is shortened', async () => {
  const id = await add(small.url);
  // Five million characters are well above the limit of 2 MB. The pattern ends in `$`, so the note
  // about the shortening must be the last thing in the text.
  const large = await service.service.mcp.call(id, 'large', { size: 5e6 });
  expect(large.content[0]?.text).toMatch(/larger than 2 MB\]$/);
  small.unkind.silent = true;
  const start = Date.now();
  expect(await service.service.mcp.call(id, 'read', {}, { expires_at: start + 1500 })).toMatchObject({
    error_code: 'timeout',
  });
  // Without the deadline, the call would take a minute.
  expect(Date.now() - start).toBeLessThan(10_000);
});

// A server may answer a call with one JSON body or with an event stream, and the limit has to hold
// for both.
test.each(['application/json', 'text/event-stream'])(
  'an endless response of type %s is aborted before it fills the memory',
  async (type) => {
    const id = await add(small.url);
    small.unkind.endless = type;
    const call = service.service.mcp.call(id, 'read', {}, { expires_at: Date.now() + 5000 });
    expect(await call).toMatchObject({ ok: false });
    // A failed call alone doesn't prove that reading has stopped. The server's counter must also
    // stand still for 300 ms.
    const taken = small.flooded();
    await new Promise((done) => setTimeout(done, 300));
    expect(small.flooded()).toBe(taken);
    expect(taken).toBeLessThan(200 * 2 ** 20);
    // Aborting one oversized response must not count as a lost connection.
    expect(stateOf(id)?.state).toBe('running');
    small.unkind.endless = '';
    expect(await service.service.mcp.call(id, 'read')).toMatchObject({ ok: true });
  },
);

// The last two columns are the fewest and most streams allowed. With `retry: 200`, two seconds
// have room for about ten reconnections, which makes 11 streams with the first one, just below 12.
// A stream without events may ask for `retry: 0`, but must still stay within 8.
test.each([
  ['says nothing', 'retry: 0\n\n', 0, 8],
  ['says something each time', `retry: 200\n${EVENT}`, 5, 12],
])(
  'a server that ends each event stream immediately and %s gets no flood of new requests',
  async (_what, text, least, most) => {
    small.unkind.restless = text;
    const client = await openClient(small.url, {}, () => {});
    await new Promise((done) => setTimeout(done, 2000));
    // The upper limit is checked first, because waiting for the lower one can take longer and let
    // more streams open.
    expect(small.streams()).toBeLessThanOrEqual(most);
    await vi.waitFor(() => expect(small.streams()).toBeGreaterThanOrEqual(least));
    await client.close();
  },
);

test('after a call has timed out, its endless response is no longer read', async () => {
  const id = await add(small.url);
  small.unkind.chatty = true;
  const call = service.service.mcp.call(id, 'read', {}, { expires_at: Date.now() + 1500 });
  expect(await call).toMatchObject({ error_code: 'timeout' });
  // Leaves time for the abort to take effect before the counter is read for comparison.
  await new Promise((done) => setTimeout(done, 1500));
  const taken = small.flooded();
  await new Promise((done) => setTimeout(done, 500));
  expect(small.flooded()).toBe(taken);
});

test('a tool that was added later can be called, even if the server was restarted for it', async () => {
  const id = await add(small.url);
  const call = (tool: string) => service.service.mcp.call(id, tool);
  small.tools.push({ name: 'later' });
  // The client read three tools when it connected, so this call succeeds only if the list is
  // loaded again. The count of 4 confirms it.
  expect(await call('later')).toMatchObject({ ok: true });
  expect(stateOf(id)?.toolsCount).toBe(4);
  small.tools.push({ name: 'latest' });
  // Combines both problems: the session is gone and the new tool isn't in the known list.
  small.forgetSessions();
  expect(await call('latest')).toMatchObject({ ok: true });
  const log = vi.mocked(console.info);
  // The name contains a line break and then text that looks like the log entry of a successful
  // call. It must not produce a line of its own in the log.
  await call('none\n[MCP lokal] Haus · write: ok');
  expect(log.mock.lastCall).toEqual([expect.not.stringContaining('\n')]);
});

test('a server is refused if its tools are too large together', async () => {
  small.unkind.wordy = 3 * 2 ** 20;
  expect(await edit.testDraft(draft(small.url), null)).toMatchObject({
    detail: expect.stringContaining('tools'),
  });
});

test('quitting ends the session at the server', async () => {
  const id = await add(small.url);
  // Only the session of the connection test that `add` made has ended.
  await vi.waitFor(() => expect(small.ended).toHaveLength(1));
  // With a server running, `quit` returns a promise that waits for the session to be closed, so
  // `ended` can be checked without polling. The state is `idle` because `stop` empties the map of
  // running servers.
  await link.quit();
  expect(small.ended).toHaveLength(2);
  expect(stateOf(id)?.state).toBe('idle');
});

test('testing a connection reports why it failed, without quoting the key', async () => {
  small.unkind.key = 'Bearer right-key';
  const tested = await edit.testDraft(draft(small.url, { Authorization: 'Bearer other-key' }), null);
  expect(tested).toMatchObject({ ok: false, code: 'auth_required' });
  expect(JSON.stringify(tested)).not.toContain('other-key');
  small.unkind.key = '';
  small.unkind.page = true;
  expect(await edit.testDraft(draft(small.url), null)).toMatchObject({ code: 'not_mcp' });
  // Comes last, because nothing listens on the port afterwards. The refused connection gives
  // `unreachable`, whereas the web page above did answer and gave `not_mcp`.
  await small.close();
  expect(await edit.testDraft(draft(small.url), null)).toMatchObject({ code: 'unreachable' });
});

test('an expired key is reported immediately, and a successful connection test reconnects the server', async () => {
  small.unkind.key = 'Bearer right-key';
  const id = await add(small.url, { Authorization: 'Bearer right-key' });
  small.unkind.key = 'Bearer next-key';
  // Each call tries to connect again, which doubles the pause before the next automatic retry.
  for (let i = 0; i < 5; i++) {
    expect(await service.service.mcp.call(id, 'read')).toMatchObject({ ok: false });
    await vi.waitFor(() => expect(stateOf(id)).toMatchObject({ state: 'error', lastError: 'auth_required' }));
  }
  small.unkind.key = 'Bearer right-key';
  // `null` stands for the stored header value, which is looked up by the id. Five failures set
  // pauses of 2, 4, 8, 16 and 32 seconds, so a quick recovery comes from this test and not from
  // the timer.
  expect(await edit.testDraft(draft(small.url, { Authorization: null }), id)).toMatchObject({ ok: true });
  await isRunning(id);
});

test('a running call finishes although another tool is refused, the key expires or a new one is saved', async () => {
  small.unkind.key = 'Bearer old-key';
  const id = await add(small.url, { Authorization: 'Bearer old-key' });
  const call = (tool: string) => service.service.mcp.call(id, tool);
  // Makes a change while a slow `write` is running at the server. The delay is reset before the
  // change, so that calls made by the change aren't slowed too. In the end `write` must have
  // succeeded and run exactly once.
  const during = async (change: () => Promise<unknown>) => {
    const before = small.ran.length;
    small.unkind.slow = 2000;
    const write = call('write');
    await vi.waitFor(() => expect(small.ran).toHaveLength(before + 1));
    small.unkind.slow = 0;
    await change();
    expect(await write).toMatchObject({ ok: true });
    expect(small.ran.slice(before)).toEqual(['write']);
  };

  // The refusal concerns one tool only, so the shared connection must stay open and no session may
  // end.
  small.unkind.forbids = 'read';
  const { length } = small.ended;
  await during(() => call('read'));
  expect(stateOf(id)).toMatchObject({ state: 'running' });
  expect(small.ended).toHaveLength(length);

  await during(async () => {
    small.unkind.key = 'Bearer new-key';
    await call('read');
    await vi.waitFor(() => expect(stateOf(id)).toMatchObject({ lastError: 'auth_required' }));
  });
  edit.saveServer(id, draft(small.url, { Authorization: 'Bearer new-key' }));
  await isRunning(id);
  // Saving replaces the `LocalServer` instance. The old one is stopped gently, so its `write`
  // finishes while the new one connects.
  await during(async () => edit.saveServer(id, draft(small.url, { Authorization: null })));
});

test('another person can’t see, use or change someone’s servers', async () => {
  small.unkind.key = 'Bearer right-key';
  const id = await add(small.url, { Authorization: 'Bearer right-key' });
  expect(readFileSync(file(), 'utf8')).not.toContain('right-key');
  const kept = draft(small.url, { Authorization: null });
  expect(await edit.testDraft(kept, id)).toMatchObject({ ok: true });

  await link.stop();
  expect(await edit.testDraft(kept, id)).toMatchObject({ ok: true });
  session.person = '';
  expect(await edit.testDraft(kept, id)).toEqual({ ok: false, code: 'offline' });
  expect(() => edit.saveServer(id, kept)).toThrow('offline');
  await signIn('tom@example.com');
  // The draft asks for the stored key, but it belongs to someone else. It isn't sent, and the
  // server refuses the request.
  expect(await edit.testDraft(kept, id)).toMatchObject({ ok: false, code: 'auth_required' });
  expect((await link.prepare()).servers).toEqual([]);
  expect(await edit.testDraft(kept, id)).toMatchObject({ ok: false, code: 'auth_required' });
  expect(() => edit.saveServer(id, kept)).toThrow('id');
  // Must have no effect for this person. The server running again for its owner below proves that
  // it wasn't deleted.
  edit.forgetServer(id);

  await link.stop();
  await signIn('mira@example.com');
  link.start();
  await isRunning(id);
  await link.stop();
  // A server can be deleted even while the service hasn't confirmed who is signed in.
  expect(edit.forgetServer(id).servers).toEqual([]);
  expect(JSON.parse(readFileSync(file(), 'utf8')).secretEnc).toEqual({});
});

test('a server that was removed on another device is deleted here with its key, but no other is', async () => {
  const org = 'org_nordlicht';
  const key = { Authorization: 'Bearer some-key' };
  const ids = [await add(small.url, key), await add(small.url, key, org), await add(small.url, key, org)];
  const [own, shared, kept] = ids as [string, string, string];
  const user = link.currentUser();
  const here = () => link.getState().servers.map(({ id }) => id);
  // The link is online here, so the service's message about the deletion triggers the comparison.
  // Further down the link is stopped, and the comparison has to happen on connecting.
  service.service.mcp.remove({ user, org }, shared);
  await vi.waitFor(() => expect(here()).toEqual([own, kept]));

  await link.stop();
  service.service.mcp.remove({ user, org: null }, own);
  // One list can't be loaded, and the server might be in it.
  service.switches.set({ rules: [{ path: '/bolm/mcp-servers', org: 'personal', fail: { status: 500 } }] });
  service.requests.length = 0;
  link.start();
  const asked = () => service.requests.filter(({ path }) => path === '/bolm/mcp-servers').length;
  // Waits until more than one list has been requested. Otherwise the check that `own` is still
  // there could pass before the comparison had even begun.
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(1));
  await isRunning(kept);
  expect(here()).toEqual([own, kept]);
  service.switches.reset();
  await link.stop();
  link.start();
  await vi.waitFor(() => expect(here()).toEqual([kept]));
  expect(Object.keys(JSON.parse(readFileSync(file(), 'utf8')).secretEnc)).toEqual([kept]);
});

/** Makes the server refuse event streams, so that no ending stream shows that it is gone. */
const NO_STREAM = `import { Server } from 'node:http';
const { emit } = Server.prototype;
Server.prototype.emit = function (event, ...given) {
  const [request, response] = given;
  if (event !== 'request' || request.method !== 'GET') return emit.call(this, event, ...given);
  return response.writeHead(405).end();
};`;

test.each([
  ['streamableHttp', '/mcp', ''],
  ['sse', '/sse', ''],
  ['streamableHttp', '/mcp', NO_STREAM],
])(
  'the crash of a local server is noticed, and the server is used again after its restart: %s',
  async (mode, path, change) => {
    // Fakes only `setInterval`, so that a periodic check can be brought forward. The pauses before
    // retries use `setTimeout` and run in real time.
    vi.useFakeTimers({ toFake: ['setInterval'] });
    const { port } = small;
    await small.close();
    const program = createRequire(import.meta.url).resolve(
      '@modelcontextprotocol/server-everything/dist/index.js',
    );
    let server: ChildProcess;
    const run = async () => {
      const env = { ...process.env, PORT: String(port) };
      // Loads the change as a module before the program starts, so that its HTTP server is already
      // patched. The source is encoded because it becomes part of a URL.
      const changes = `--import=data:text/javascript,${encodeURIComponent(change)}`;
      server = spawn(process.execPath, [changes, program, mode], { env, stdio: 'ignore' });
      // Any HTTP response will do, even an error status, since `fetch` rejects only while nothing
      // answers.
      await vi.waitFor(() => fetch(`http://localhost:${port}`));
    };
    const kill = async () => {
      // `SIGKILL` leaves the server no chance to end its streams or sessions in an orderly way.
      // Waiting for the exit frees the port for the restart.
      server.kill('SIGKILL');
      await once(server, 'exit');
    };
    await run();
    try {
      const id = await add(`http://localhost:${port}${path}`);
      const echo = () => service.service.mcp.call(id, 'echo', { message: 'Moin' });
      expect(await echo()).toMatchObject({ ok: true, content: [{ type: 'text', text: 'Echo: Moin' }] });
      await kill();
      // Without an event stream, nothing breaks visibly when the server dies, so 20 seconds of
      // interval ticks must reveal it.
      if (change) vi.advanceTimersByTime(20_000);
      await vi.waitFor(() => expect(stateOf(id)).toMatchObject({ state: 'error', lastError: 'unreachable' }));
      // In the case without event streams, the app must reconnect by itself, not because of a call.
      if (!change) expect(await echo()).toMatchObject({ ok: false, error_code: 'not_running' });
      await run();
      await isRunning(id);
      expect(await echo()).toMatchObject({ ok: true });
    } finally {
      await kill();
    }
  },
);
