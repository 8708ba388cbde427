import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { inspect } from 'node:util';
import { app } from 'electron';
import { type RunningService, startService } from 'service-standin/service';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { SECRET, type TestAccount, testAccount } from './testing/account';
import { installApp } from './testing/app-library';

const session = vi.hoisted(() => ({ token: null as string | null, ws: '' }));
vi.mock('../../session/session', () => ({ getAuthToken: () => session.token, getPerson: () => '' }));
vi.mock('../../session/addresses', () => ({
  get WS_URL() {
    return session.ws;
  },
}));
const told = vi.hoisted(() => [] as unknown[]);
vi.mock('../../ipc/windows', () => ({ sendTo: (...message: unknown[]) => told.push(message) }));

let service: RunningService;
let account: TestAccount;
let link: typeof import('./link');
let setup: typeof import('./setup');
let uninstall: () => void;
const printed: unknown[] = [];

async function signIn(email: string) {
  const body = JSON.stringify({ email, password: 'bolm-demo-2026' });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`${service.url}/auth/login`, { method: 'POST', headers, body });
  session.token = ((await answer.json()) as { token: string }).token;
}
const isOnline = (online = true) =>
  vi.waitFor(() => expect(link.getState()).toMatchObject({ online }), 10_000);
const AGENTS = { account: ' Mira ', vaults: [{ id: 'agents', title: 'Zavi Bolm' }] };
async function setUp() {
  expect(await setup.connectAccount('Mira')).toMatchObject({ ok: true, vaults: [{ items: 2 }, {}, {}] });
  setup.saveLink(AGENTS);
  await isOnline();
}
const PASSWORD = { item: 'shop', field: 'password' };
const ask = (params: object = PASSWORD, more?: object, user = 'u_mira') =>
  service.service.secrets.ask(user, 'resolve', params, more);

beforeAll(async () => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'darwin' } }));
  service = await startService();
  session.ws = service.wsUrl;
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await service.close();
});
beforeEach(async () => {
  vi.resetModules();
  for (const way of ['info', 'log', 'warn', 'error'] as const)
    vi.spyOn(console, way).mockImplementation((...args) => void printed.push(args));
  account = testAccount();
  uninstall = installApp(account);
  await signIn('mira@example.com');
  link = await import('./link');
  setup = await import('./setup');
});
afterEach(async () => {
  await setup.disconnectLink();
  uninstall();
  rmSync(join(app.getPath('userData'), 'onepassword.json'), { force: true });
  // Neither a log nor the page ever gets a value.
  expect(inspect([printed, told], { depth: 9, maxArrayLength: null })).not.toContain(SECRET.slice(0, 12));
});

test('an agent gets a password out of a chosen vault, and nothing out of the others', async () => {
  await setUp();
  expect(await ask()).toMatchObject({ ok: true, value: SECRET });
  expect(link.getState()).toMatchObject({ enabled: true, lastCode: null, account: 'Mira', otherUser: false });
  expect(printed).toContainEqual(['[1Password] resolve: ok']);
  expect(await ask({ item: 'Privat/Bank', field: 'password' })).toEqual({
    ok: false,
    code: 'vault_not_allowed',
  });
  expect(link.getState().lastCode).toBe('vault_not_allowed');
  account.unkind.fails = `account is locked: ${SECRET}`;
  expect(await ask()).toEqual({ ok: false, code: 'locked' });
  // 1Password had to ask the person only once.
  expect(account.asked.filter((call) => call === 'confirm')).toHaveLength(1);
});

test('one waits for the person, the next for its turn; too late is too late', async () => {
  await setUp();
  let confirm = () => {};
  account.unkind.confirmed = new Promise((done) => {
    confirm = done;
  });
  const before = account.asked.length;
  const soon = { expires_at: Date.now() / 1000 + 3 };
  const answers = await Promise.all([ask(PASSWORD, soon), ask(PASSWORD, soon)]);
  expect(answers).toEqual([
    { ok: false, code: 'locked' },
    { ok: false, code: 'locked' },
  ]);
  expect(account.asked).toHaveLength(before + 1);
  confirm();
  // Far beyond what a timer can hold.
  expect(await ask(PASSWORD, { expires_at: Date.now() })).toMatchObject({ ok: true });
});

test('what the person takes back while 1Password still asks is not given out', async () => {
  await setUp();
  let confirm = () => {};
  account.unkind.confirmed = new Promise((done) => {
    confirm = done;
  });
  const before = account.asked.length;
  const asked = ask();
  await vi.waitFor(() => expect(account.asked.length).toBeGreaterThan(before));
  setup.saveLink({ account: 'Mira', vaults: [{ id: 'team', title: 'Team' }] });
  confirm();
  expect(await asked).toEqual({ ok: false, code: 'not_connected' });
});

test('another user gets nothing, changes nothing, and may take over only by unlinking first', async () => {
  await setUp();
  const { linkId } = link.getState();
  await signIn('tom@example.com');
  setup.authChanged();
  await vi.waitFor(() => expect(link.getState().otherUser).toBe(true));
  expect(link.getState()).toMatchObject({ online: false, account: '', vaults: [] });
  const before = account.asked.length;
  expect(await ask(PASSWORD, {}, 'u_tom')).toEqual({ ok: false, code: 'not_connected' });
  expect(account.asked).toHaveLength(before);
  expect(() => setup.saveLink(AGENTS)).toThrow('other_user');
  // What 1Password allowed the one, it is asked again for the other.
  const confirmations = () => account.asked.filter((call) => call === 'confirm').length;
  const confirmed = confirmations();
  await setup.connectAccount('Mira');
  expect(confirmations()).toBe(confirmed + 1);

  await signIn('mira@example.com');
  setup.authChanged();
  // Nobody knows yet who that is.
  expect(() => setup.saveLink(AGENTS)).toThrow('other_user');
  await isOnline();
  expect(await ask()).toMatchObject({ ok: true });

  expect(await setup.disconnectLink()).toMatchObject({ enabled: false, account: 'Mira', vaults: [] });
  await vi.waitFor(() => expect(service.service.secrets.left).toContain(linkId));
  await signIn('tom@example.com');
  setup.saveLink(AGENTS);
  await isOnline();
  expect(await ask(PASSWORD, {}, 'u_tom')).toMatchObject({ ok: true });
});

test('a computer that has slept is there again at once, whatever became of its old line', async () => {
  await setUp();
  const { powerMonitor } = await import('electron');
  powerMonitor.emit('resume');
  expect(link.getState().online).toBe(false);
  await isOnline();
  expect(await ask()).toMatchObject({ ok: true });
});

test('whoever signs in next does not inherit a link that nobody has claimed', async () => {
  session.token = null;
  setup.saveLink(AGENTS);
  await signIn('tom@example.com');
  setup.authChanged();
  await vi.waitFor(() => expect(link.getState()).toMatchObject({ enabled: false, vaults: [] }));
});

test('a setup that can’t work says why', async () => {
  expect(await setup.connectAccount(' ')).toEqual({ ok: false, code: 'account_missing' });
  account.unkind.fails = 'IPC operation failed: -3';
  expect(await setup.connectAccount('Mira')).toEqual({ ok: false, code: 'sdk_off' });
  uninstall();
  expect(await setup.connectAccount('Mira')).toEqual({ ok: false, code: 'app_missing' });
  expect(() => setup.saveLink({ account: 'Mira', vaults: [] })).toThrow('vaults');
  expect(link.getState()).toMatchObject({ enabled: false, appFound: false });
});
