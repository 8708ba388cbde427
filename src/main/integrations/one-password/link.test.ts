/*
 * Runs the link against a started test service and a test 1Password account. A request travels
 * from `ask` through the service to the link, on to the account, and back as an answer. The
 * session and the window messages are mocked, `account.asked` records calls that reached
 * 1Password, and `account.unkind` makes them fail or wait. The link and its setup are loaded
 * afresh before each test because they hold state, and after each test everything printed or sent
 * is searched for the password.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { inspect } from 'node:util';
import { app } from 'electron';
import { type RunningService, startService } from 'service-standin/service';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { SECRET, type TestAccount, testAccount } from './testing/account';
import { installApp } from './testing/app-library';

/**
 * Vitest moves vi.mock calls above the imports, so the objects that the factories use must be
 * created by vi.hoisted.
 */
const session = vi.hoisted(() => ({ token: null as string | null, ws: '' }));
vi.mock('../../session/session', () => ({ getAuthToken: () => session.token, getPerson: () => '' }));
// A getter, because the address is known only after beforeAll has started the service.
vi.mock('../../session/addresses', () => ({
  get WS_URL() {
    return session.ws;
  },
}));
const sent = vi.hoisted(() => [] as unknown[]);
vi.mock('../../ipc/windows', () => ({ sendTo: (...message: unknown[]) => sent.push(message) }));

let service: RunningService;
let account: TestAccount;
let link: typeof import('./link');
let setup: typeof import('./setup');
let uninstall: () => void;
/**
 * Never emptied, so the check in afterEach covers the output of earlier tests too.
 */
const printed: unknown[] = [];

/**
 * Changes only the token. A link that is already running learns about the new person through
 * setup.authChanged.
 */
async function signIn(email: string) {
  const body = JSON.stringify({ email, password: 'bolm-demo-2026' });
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`${service.url}/auth/login`, { method: 'POST', headers, body });
  session.token = ((await answer.json()) as { token: string }).token;
}
const isOnline = (online = true) => vi.waitFor(() => expect(link.getState()).toMatchObject({ online }));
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
  // link.ts and serial.ts keep the permission, the last code and the queue in module variables.
  // The imports below must come after this reset, or a test would go on with the state of the
  // previous one.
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
  // disconnectLink keeps the account name and the owner, so the file has to go before the next
  // test.
  rmSync(join(app.getPath('userData'), 'onepassword.json'), { force: true });
  // No password may appear in the log or in a message to the page.
  expect(inspect([printed, sent], { depth: 9, maxArrayLength: null })).not.toContain(SECRET.slice(0, 12));
});

test('an agent gets passwords from the chosen vaults only', async () => {
  await setUp();
  expect(await ask()).toMatchObject({ ok: true, value: SECRET });
  expect(link.getState()).toMatchObject({ enabled: true, lastCode: null, account: 'Mira', otherUser: false });
  expect(printed).toContainEqual(['[1Password] resolve: ok']);
  expect(await ask({ item: 'Privat/Bank', field: 'password' })).toEqual({
    ok: false,
    code: 'vault_not_allowed',
  });
  expect(link.getState().lastCode).toBe('vault_not_allowed');
  // The message contains the password, so this also shows that only the code reaches the log and
  // the agent.
  account.unkind.fails = `account is locked: ${SECRET}`;
  expect(await ask()).toEqual({ ok: false, code: 'locked' });
  // 1Password asked the person to confirm only once.
  expect(account.asked.filter((call) => call === 'confirm')).toHaveLength(1);
});

test('requests run one after another, and fail when their time is up', async () => {
  await setUp();
  let confirm = () => {};
  account.unkind.confirmed = new Promise((done) => {
    confirm = done;
  });
  const before = account.asked.length;
  const soon = { expires_at: Date.now() / 1000 + 3 };
  // The first request waits for the confirmation until its 3 seconds are over. Only then does
  // `serial` start the second, whose deadline has passed as well, so it is refused without a call
  // to 1Password.
  const answers = await Promise.all([ask(PASSWORD, soon), ask(PASSWORD, soon)]);
  expect(answers).toEqual([
    { ok: false, code: 'locked' },
    { ok: false, code: 'locked' },
  ]);
  expect(account.asked).toHaveLength(before + 1);
  confirm();
  // Read as seconds, this deadline is too far away for a timer.
  expect(await ask(PASSWORD, { expires_at: Date.now() })).toMatchObject({ ok: true });
});

test('no password is sent if the person removes its vault while 1Password asks them to confirm', async () => {
  await setUp();
  let confirm = () => {};
  account.unkind.confirmed = new Promise((done) => {
    confirm = done;
  });
  const before = account.asked.length;
  const asked = ask();
  // Waits until the request has reached 1Password, so that saveLink replaces the permission in the
  // middle of it. perform then answers not_connected in place of any value.
  await vi.waitFor(() => expect(account.asked.length).toBeGreaterThan(before));
  setup.saveLink({ account: 'Mira', vaults: [{ id: 'team', title: 'Team' }] });
  confirm();
  expect(await asked).toEqual({ ok: false, code: 'not_connected' });
});

test('another person can neither use nor change the link, but can disconnect it and set up their own', async () => {
  await setUp();
  const { linkId } = link.getState();
  await signIn('tom@example.com');
  setup.authChanged();
  // hello returns null for anyone but the owner, so the link stays offline, and getState hides the
  // account and the vaults.
  await vi.waitFor(() => expect(link.getState().otherUser).toBe(true));
  expect(link.getState()).toMatchObject({ online: false, account: '', vaults: [] });
  const before = account.asked.length;
  expect(await ask(PASSWORD, {}, 'u_tom')).toEqual({ ok: false, code: 'not_connected' });
  expect(account.asked).toHaveLength(before);
  expect(() => setup.saveLink(AGENTS)).toThrow('other_user');
  // 1Password has to ask for confirmation again for the other person.
  const confirmations = () => account.asked.filter((call) => call === 'confirm').length;
  const confirmed = confirmations();
  await setup.connectAccount('Mira');
  expect(confirmations()).toBe(confirmed + 1);

  await signIn('mira@example.com');
  setup.authChanged();
  // The service hasn't confirmed yet who is signed in.
  expect(() => setup.saveLink(AGENTS)).toThrow('other_user');
  await isOnline();
  expect(await ask()).toMatchObject({ ok: true });

  expect(await setup.disconnectLink()).toMatchObject({ enabled: false, account: 'Mira', vaults: [] });
  await vi.waitFor(() => expect(service.service.secrets.left).toContain(linkId));
  // No authChanged is needed: the link is stopped, and saveLink clears the old owner because the
  // link is disabled. The next connection records the new one.
  await signIn('tom@example.com');
  setup.saveLink(AGENTS);
  await isOnline();
  expect(await ask(PASSWORD, {}, 'u_tom')).toMatchObject({ ok: true });
});

test('the link reconnects immediately after the computer has slept', async () => {
  await setUp();
  const { powerMonitor } = await import('electron');
  powerMonitor.emit('resume');
  // Checked without waiting, to see the link drop before it is online again.
  expect(link.getState().online).toBe(false);
  await isOnline();
  expect(await ask()).toMatchObject({ ok: true });
});

test('a link that was set up while nobody was signed in is removed at the next sign-in', async () => {
  session.token = null;
  // Only a connection records an owner, so without a token the link is saved as enabled but has
  // none. authChanged disconnects a link in that state.
  setup.saveLink(AGENTS);
  await signIn('tom@example.com');
  setup.authChanged();
  await vi.waitFor(() => expect(link.getState()).toMatchObject({ enabled: false, vaults: [] }));
});

test('a failed setup returns the reason', async () => {
  expect(await setup.connectAccount(' ')).toEqual({ ok: false, code: 'account_missing' });
  account.unkind.fails = 'IPC operation failed: -3';
  expect(await setup.connectAccount('Mira')).toEqual({ ok: false, code: 'sdk_off' });
  // appFound is checked before a client is requested, so the failure still set in `unkind` doesn't
  // show.
  uninstall();
  expect(await setup.connectAccount('Mira')).toEqual({ ok: false, code: 'app_missing' });
  expect(() => setup.saveLink({ account: 'Mira', vaults: [] })).toThrow('vaults');
  expect(link.getState()).toMatchObject({ enabled: false, appFound: false });
});
