import { type RunningService, startService } from 'service-standin/service';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { inOneLanguage, type Refusal } from './refusal';
import type { ToolOutcome, ToolRequest } from './requests';

vi.hoisted(() => {
  process.env.ZAVI_BOLM_OS_PLATFORM = 'darwin';
});
type Execute = (request: ToolRequest, deviceBlock: () => Refusal | null) => Promise<ToolOutcome>;
const execute = vi.hoisted(() => vi.fn<Execute>());
vi.mock('./executor/executor', () => ({ executeRequest: execute }));

let service: RunningService;
let userId: string;
let token: string | null;
let person: string;
const runAtQuit = vi.fn<(goodbye: () => Promise<unknown> | undefined) => void>();
let link: typeof import('./device-link');
let electron: typeof import('electron');

const idOf = (email: string) => [...service.state.users.values()].find((user) => user.email === email)!.id;
const signIn = async (email = 'mira@example.com') => {
  const body = JSON.stringify({ email, password: 'bolm-demo-2026' });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`${service.url}/auth/login`, { method: 'POST', headers, body });
  person = idOf(email);
  return ((await answer.json()) as { token: string }).token;
};
const signOut = () => {
  token = null;
  person = '';
  link.onAuthChanged();
};
const call = (more: { push?: boolean } = {}) => {
  const agent = [...service.state.agents.values()].find((one) => service.state.agent(one.id, userId))!;
  return service.devices.call({ agent, userId, tool: 'os_screenshot', ...more });
};
const status = () => link.getDeviceState().status;
const paths = () => service.requests.map(({ method, path }) => `${method} ${path.split('?')[0]}`);
/** Waits for real network traffic without moving the application's fake clock. */
const until = async (check: () => void) => {
  for (let tries = 0; ; tries++) {
    await new Promise((done) => setImmediate(done));
    try {
      return check();
    } catch (error) {
      if (tries > 20_000) throw error;
    }
  }
};

/** Waits until this computer is connected by socket and the service knows whose socket it is. */
const connected = () =>
  until(() => {
    const sockets = [...service.service.live.connections];
    expect(sockets.map(({ device }) => device)).toEqual([link.getDeviceState().deviceId]);
    expect(link.getDeviceState().transport).toBe('ws');
  });

const host = () =>
  ({
    apiUrl: service.url,
    wsUrl: service.wsUrl,
    getToken: () => token,
    getPerson: () => person,
    sendTo() {},
    runAtQuit,
  }) as never;

beforeAll(async () => {
  service = await startService();
  userId = idOf('mira@example.com');
});
afterAll(() => service.close());

beforeEach(async () => {
  vi.resetModules();
  token = await signIn();
  service.devices.results.length = 0;
  service.devices.acknowledged.length = 0;
  execute.mockReset().mockResolvedValue({ result: 1 });
  const { provideDependencies } = await import('./testing/dependencies');
  provideDependencies({ host: host() });
  electron = await import('electron');
  link = await import('./device-link');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  link.initDevice();
  link.setDeviceEnabled(true);
  await connected();
  service.requests.length = 0;
});
afterEach(() => {
  link.setDeviceEnabled(false);
  service.switches.reset();
  vi.useRealTimers();
});

test('a request that arrives both by socket and by polling runs once', async () => {
  expect(service.devices.of(userId)).toMatchObject([{ platform: 'darwin', online: true }]);
  let finish = (_outcome: ToolOutcome) => {};
  execute.mockReturnValue(new Promise((done) => (finish = done)));
  const answer = call();
  await until(() => expect(service.devices.acknowledged).toHaveLength(1));
  vi.advanceTimersByTime(15_000);
  await until(() => expect(paths()).toContain('GET /agents/pending-tools'));
  finish({ result: { fine: true } });
  expect(await answer).toMatchObject({ result: { fine: true }, session_id: null });
  expect([execute.mock.calls.length, service.devices.results.length]).toEqual([1, 1]);
});

test('without a socket, requests arrive by polling until the socket reconnects', async () => {
  service.switches.set({ refuseSockets: 'early', cutSockets: true });
  await until(() => expect(link.getDeviceState().transport).toBe('http'));
  await until(() => expect(paths()).toContain('POST /agents/heartbeat'));
  const answer = call();
  vi.advanceTimersByTime(3000);
  expect(await answer).toMatchObject({ result: 1 });
  service.switches.reset();
  await until(() => {
    vi.advanceTimersByTime(100);
    expect(link.getDeviceState().transport).toBe('ws');
  });
});

test('the agent gets an error text when the executor throws', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  execute.mockRejectedValue(new Error('secret detail'));
  expect(await call()).toMatchObject({ error: expect.stringContaining('Fehler aufgetreten') });
});

test('an invalid optional field of a request is dropped, and the request still runs', async () => {
  const data = {
    tool_use_id: 'odd',
    tool: 'os_screenshot',
    args: [1],
    agent: { id: 'a', name: {} },
    run_id: 7,
  };
  service.devices.push(userId, 'device.tool_request', { tool_use_id: 'none' });
  service.devices.push(userId, 'device.tool_request', data);
  await until(() => expect(execute).toHaveBeenCalledOnce());
  expect(execute.mock.lastCall?.[0]).toEqual({ ...data, agent: { id: 'a' }, run_id: undefined });
});

test('a request from before a switch-off or sign-out never runs after it', async () => {
  const blocks: (() => Refusal | null)[] = [];
  execute.mockImplementation(async (_request, block) => {
    blocks.push(block);
    return { result: 1 };
  });
  await call();
  expect(blocks[0]!()).toBeNull();
  // A new token of the same person changes nothing.
  token = await signIn();
  link.onAuthChanged();
  expect(blocks[0]!()).toBeNull();
  link.setDeviceEnabled(false);
  link.setDeviceEnabled(true);
  expect(blocks[0]!()?.message).toContain('ausgeschaltet');

  await connected();
  await call();
  signOut();
  expect(status()).toBe('signed-out');
  token = await signIn();
  link.onAuthChanged();
  expect(blocks[1]!()?.message).toContain('ausgeschaltet');
});

test.each([
  ['the same person is told at once', 'mira@example.com', 1],
  ['nobody else tells it', 'tom@example.com', 0],
])('a result that is ready only after a sign-out is kept for its person: %s', async (_who, email, told) => {
  let finish = (_outcome: ToolOutcome) => {};
  execute.mockReturnValueOnce(new Promise((done) => (finish = done)));
  void call();
  await until(() => expect(execute).toHaveBeenCalledOnce());
  signOut();
  finish({ error: inOneLanguage('ausgeschaltet') });
  token = await signIn(email);
  link.onAuthChanged();
  link.setDeviceEnabled(true);
  await connected();
  await until(() => expect(paths()).toContain('POST /agents/register'));
  if (told) await until(() => expect(service.devices.results).toMatchObject([{ error: 'ausgeschaltet' }]));
  else expect(service.devices.results).toEqual([]);
});

test("one person's permissions don't apply to another person's agents", async () => {
  const { getPermissions, setPermissions } = await import('./policy/permissions');
  const allowed = () => {
    const { level, readAllowedPaths, workWhenLocked } = getPermissions();
    return { enabled: link.getDeviceState().enabled, level, readAllowedPaths, workWhenLocked };
  };
  setPermissions({ level: 'autonomous', readAllowedPaths: ['/home'], workWhenLocked: true });
  const hers = allowed();
  signOut();
  const nothing = { enabled: false, level: 'semi-auto', readAllowedPaths: [], workWhenLocked: false };
  expect(allowed()).toEqual(nothing);

  // Signed in, but the service hasn't sent the person's id yet.
  token = await signIn('tom@example.com');
  person = '';
  link.onAuthChanged();
  void service.devices.call({
    agent: [...service.state.agents.values()][0]!,
    userId: idOf('tom@example.com'),
    tool: 'os_read_file',
  });
  vi.advanceTimersByTime(15_000);
  person = idOf('tom@example.com');
  link.onAuthChanged();
  vi.advanceTimersByTime(15_000);
  expect(allowed()).toEqual(nothing);
  expect(status()).toBe('off');
  setPermissions({ level: 'supervised' });
  expect([paths().filter((path) => path.includes('agents')), execute.mock.calls]).toEqual([[], []]);

  signOut();
  token = await signIn();
  link.onAuthChanged();
  expect(allowed()).toEqual(hers);
  await connected();
});

test('the person who is signed in at the update keeps the permissions stored without an owner', async () => {
  const files = { device: { enabled: true }, 'os-mode': { osPermissions: { level: 'autonomous' } } };
  const start = async () => {
    vi.resetModules();
    const { provideDependencies } = await import('./testing/dependencies');
    provideDependencies({ host: host() }, structuredClone(files));
    link = await import('./device-link');
    const { getPermissions } = await import('./policy/permissions');
    link.initDevice();
    return () => [link.getDeviceState().enabled, getPermissions().level];
  };
  link.setDeviceEnabled(false);
  // After a restart, the person's agents continue even before the service has sent the person's id.
  person = '';
  const allowed = await start();
  expect(allowed()).toEqual([true, 'autonomous']);
  await connected();
  let finish = (_outcome: ToolOutcome) => {};
  execute.mockReturnValueOnce(new Promise((done) => (finish = done)));
  const answer = call();
  await until(() => expect(execute).toHaveBeenCalledOnce());
  person = idOf('mira@example.com');
  link.onPersonKnown();
  expect([allowed(), status()]).toEqual([[true, 'autonomous'], 'online']);
  expect(execute.mock.lastCall?.[1]()).toBeNull();
  finish({ result: 'done' });
  expect(await answer).toMatchObject({ result: 'done' });
  signOut();
  token = await signIn('tom@example.com');
  link.onAuthChanged();
  expect(allowed()).toEqual([false, 'semi-auto']);

  signOut();
  const later = await start();
  token = await signIn();
  link.onAuthChanged();
  expect(later()).toEqual([false, 'semi-auto']);
});

test('a file whose saving ended after a sign-out is not reported as saved', async () => {
  const { dependencies } = await import('./setup');
  let finish = (_saved: { saved: true }) => {};
  const saveToDownloads = vi.fn(() => new Promise<{ saved: true }>((done) => (finish = done)));
  Object.assign(dependencies(), {
    autoSaveAllowed: () => true,
    savedDeviceKind: () => 'mac',
    saveToDownloads,
  });
  const offer = (id: string) =>
    service.devices.push(userId, 'device.file_offer', { message_id: id, attachment: { url: '/a' } });
  offer('first');
  await until(() => expect(saveToDownloads).toHaveBeenCalledOnce());
  const finishFirst = finish;
  signOut();
  token = await signIn();
  link.onAuthChanged();
  await connected();
  finishFirst({ saved: true });
  offer('second');
  await until(() => expect(saveToDownloads).toHaveBeenCalledTimes(2));
  finish({ saved: true });
  await until(() => expect(paths()).toContain('POST /bolm/device-files/second/saved'));
  expect(paths()).not.toContain('POST /bolm/device-files/first/saved');
});

test('a locked or sleeping computer is offline', async () => {
  const happen = (event: string) => electron.powerMonitor.emit(event);
  happen('lock-screen');
  expect(status()).toBe('offline');
  expect(link.setWorkWhenLocked(true)).toBe(true);
  expect(status()).not.toBe('offline');
  happen('suspend');
  link.setWorkWhenLocked(false);
  happen('resume');
  expect(status()).toBe('offline');
  happen('unlock-screen');
  await until(() => expect(status()).toBe('online'));
});

test('quitting stops the link immediately and unregisters the device before the application ends', async () => {
  electron.app.emit('before-quit', {} as never);
  expect(status()).toBe('connecting');
  let gone = false;
  void runAtQuit.mock.lastCall?.[0]()?.then(() => {
    gone = true;
  });
  await until(() => expect(gone).toBe(true));
  expect(paths()).toContain('POST /agents/unregister');
  const { deviceId } = link.getDeviceState();
  expect(service.devices.of(userId).map(({ device_id }) => device_id)).not.toContain(deviceId);
});

test('the link stops while the e-mail address is unconfirmed', async () => {
  const body = { detail: { code: 'email_unverified', message: 'Bitte bestätigen' } };
  service.switches.set({ rules: [{ path: '/agents/register', fail: { status: 403, body } }] });
  link.setDeviceEnabled(false);
  link.setDeviceEnabled(true);
  await until(() =>
    expect(link.getDeviceState()).toMatchObject({ status: 'offline', lastError: 'Bitte bestätigen' }),
  );
  service.switches.reset();
  link.resumeDevice();
  await until(() => expect(status()).toBe('online'));
});
