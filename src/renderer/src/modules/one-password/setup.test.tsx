// @vitest-environment happy-dom

import type { BolmBridge, OnePasswordState } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ModuleLocalLink, ModuleRecord } from '@/lib/records/modules';
import { setLanguage } from '@/lib/texts/translate';
import { setBridge, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { module } from '../testing';
import { defaultVaultIds, isPersonalVaultName, onePasswordErrorCode, onePasswordErrorKey } from './rules';
import { OnePasswordSetup } from './setup';
import '../texts';

/**
 * The base state for these tests: the app is supported and found, but no link is enabled. Its
 * linkId equals the device_id in DESKTOP, so desktopLinkPlace gets past "elsewhere" and returns
 * "lostHere" for this pair.
 */
const OFF: OnePasswordState = {
  supported: true,
  appFound: true,
  enabled: false,
  account: 'Mira',
  vaults: [],
  linkId: 'op-1',
  deviceName: 'Mac',
  online: false,
  otherUser: false,
  lastCode: null,
};
/**
 * With DESKTOP, desktopLinkPlace returns "here" for this state, and "hereOffline" once a test sets
 * online to false.
 */
const ON = { ...OFF, enabled: true, online: true };
/**
 * The titles drive the name rules: "Privat" is on the list of personal names, and "For agents"
 * matches the pattern for preselecting. So with no earlier choice, vault b is preselected.
 */
const VAULTS = [
  { id: 'a', title: 'Privat', items: 1 },
  { id: 'b', title: 'For agents' },
];
const DESKTOP: ModuleLocalLink = { way: 'desktop', device_id: 'op-1', device_name: 'Mac', vaults: [] };

let state: OnePasswordState;
/**
 * Holds the listener passed to link.onState. Calling become before anything has subscribed would
 * fail, because this is still undefined then.
 */
let push: (state: OnePasswordState) => void;
const calls: string[] = [];
const saveModuleConfig = vi.fn();

/**
 * Changes what link.get answers and also tells the subscribed component, so that both sources
 * agree. It returns the new state because link.save and link.disconnect must answer with it.
 */
function become(next: OnePasswordState) {
  state = next;
  push(next);
  return next;
}
/**
 * Stands in for the bridge to the 1Password app. Only save and disconnect are logged in calls, and
 * their order is what the tests compare; connect changes no state.
 */
const link = {
  get: async () => state,
  onState: (listener: typeof push) => {
    push = listener;
    return () => {};
  },
  connect: async () => ({ ok: true, vaults: VAULTS }),
  save: async () => {
    calls.push('save');
    return become(ON);
  },
  disconnect: async () => {
    calls.push('disconnect');
    return become(OFF);
  },
};

/**
 * Defined once outside the component, because OnePasswordSetup runs an effect again whenever
 * onTyped is a different function.
 */
const noTyping = () => {};

/**
 * Renders the setup for a stored connection and a bridge state. Its guard consents at once and
 * passes "hash" to the action, which is why the tests expect that word in the saved request.
 */
async function open(
  local: ModuleLocalLink,
  first: OnePasswordState | null,
  connected = false,
  status = 'connected',
) {
  state = first ?? OFF;
  // With null, the bridge has no onePassword entry at all. The setup then treats the application
  // as outdated and offers the token alone.
  setBridge({ ...(first && { onePassword: link }) } as unknown as BolmBridge);
  // The source is "user" just for connected records, because the summary of a connection needs
  // both.
  const record = (now: ModuleLocalLink, is: boolean): ModuleRecord =>
    module('1Password', { local: now, connected: is, source: is ? 'user' : null, status });
  // A placeholder until the first render supplies rerender. After that, each saved module is drawn
  // again, as the settings dialog would do with the new record.
  let draw = (_: ModuleRecord) => {};
  const view = (m: ModuleRecord) => (
    <OnePasswordSetup
      m={m}
      disabled={false}
      guard={async (action) => action('hash').then(() => true)}
      onTyped={noTyping}
      onModule={(saved) => draw(saved)}
    />
  );
  // Answers with a record that contains the very connection it was given, so the component sees
  // its own saved result as connected.
  saveModuleConfig.mockImplementation(async (_name, _values, _hash, connection) => ({
    module: record(connection, true),
    check: { ok: true, checked_at: '2026-01-01' },
  }));
  await act(async () => {
    const { rerender } = render(view(record(local, connected)));
    draw = (saved) => rerender(view(saved));
  });
}
/**
 * Keeps the real clock before the spy replaces it. Calling performance.now inside the mock would
 * otherwise call the mock again without end.
 */
const now = performance.now.bind(performance);
/**
 * Milliseconds added to the real clock. It isn't reset between tests, so the mocked time never
 * runs backwards.
 */
let read = 0;

/** Clicks a control that has been visible long enough to accept clicks, and waits for everything that follows. */
const click = (role: 'button' | 'radio', name: string) =>
  act(async () => {
    read += 1000;
    fireEvent.click(screen.getByRole(role, { name }));
    // A timer fires after the promise callbacks that are already queued, so the chain of
    // connecting, saving and drawing can finish inside act. The save mock sets online to true at
    // once, so whenOnline doesn't reach its 400 ms pause.
    await new Promise((done) => setTimeout(done));
  });
const press = (name: string) => click('button', name);

beforeEach(() => {
  setLanguage('en');
  vi.spyOn(performance, 'now').mockImplementation(() => now() + read);
  // Emptied in place, because the functions in link keep adding to this same array.
  calls.length = 0;
  saveModuleConfig.mockClear();
  openWorkspace({ saveModuleConfig });
});
afterEach(cleanup);

test('agents get the chosen vault, but this computer stays connected only if the service stores it', async () => {
  await open({}, OFF);
  // Rejects one call. The second press of "Use this vault" therefore reaches the implementation
  // set in open and succeeds.
  saveModuleConfig.mockRejectedValueOnce(new Error('The service is away'));
  await press('Connect to 1Password');
  expect(screen.getByText('1 item · private')).toBeTruthy();
  await press('Use this vault');
  expect(screen.getByRole('alert').textContent).toContain('The service is away');
  // The service doesn't know the connection, so this computer ends it again.
  expect(calls).toEqual(['save', 'disconnect']);
  await press('Use this vault');
  // The account comes from the state, since nothing was typed, and the vault is reduced to id and
  // title. The second argument is empty because this way stores no field values.
  expect(saveModuleConfig).toHaveBeenLastCalledWith('1Password', {}, 'hash', {
    way: 'desktop',
    device_id: 'op-1',
    device_name: 'Mac',
    account: 'Mira',
    vaults: [{ id: 'b', title: 'For agents' }],
  });
  expect(screen.getByText('Vault chosen: „For agents“')).toBeTruthy();
  // The clicked button is gone after the save. The number of settled steps has risen, so
  // OnePasswordSteps moves the focus to the first enabled control in a step that isn't done.
  expect(document.activeElement?.textContent).toBe('Start test run');

  // After the connection was ended elsewhere, the steps no longer count as done.
  await act(async () => void become(OFF));
  // The stored record still says "connected", but the state now gives "lostHere", so isLinkedHere
  // returns false.
  expect(screen.queryByText('Start test run')).toBeNull();
});

test('vaults aren’t connected if the person switches to another organisation in the meantime', async () => {
  await open({}, OFF);
  await press('Connect to 1Password');
  // The switch happens during the save, after the hook has noted the organisation and before it
  // compares it again. That is the gap this test covers.
  vi.spyOn(link, 'save').mockImplementationOnce(async () => {
    // The person has clicked a notification, so all further requests belong to its organisation.
    setState({ switchingTo: 'org_b' });
    return become(ON);
  });
  await press('Use this vault');
  expect(saveModuleConfig).not.toHaveBeenCalled();
  // This replacement for save doesn't log itself, so the list holds just the disconnect that
  // undoes it.
  expect(calls).toEqual(['disconnect']);
  setState({ switchingTo: null });
});

test('another account’s connection ends only after a warning', async () => {
  await open(DESKTOP, { ...ON, online: false, otherUser: true }, true);
  expect(screen.getByText(/set up for another Zavi account/)).toBeTruthy();
  await press('Set up again');
  await press('Connect to 1Password');
  expect(screen.getByText(/If you choose a vault here, that account is disconnected/)).toBeTruthy();
  // Connecting merely reads the vaults. The other account's link is still intact until a vault is
  // confirmed.
  expect(calls).toEqual([]);
  await press('Use this vault');
  // The order matters: the other account's link has to end before the new one is saved, or the
  // disconnect would remove the new link.
  expect(calls).toEqual(['disconnect', 'save']);
});

test.each([
  ['ends the person’s own connection', ON, ['disconnect']],
  ['keeps another account’s connection', { ...ON, online: false, otherUser: true }, []],
])('saving a token %s of this computer', async (_, first, expected) => {
  await open({}, first);
  await click('radio', 'With a token');
  // With neither a typed nor a stored token, save stops before any request and shows the field's
  // label as the error.
  await press('Save and check');
  expect(screen.getByRole('alert').textContent).toBe('Token');
  // The spaces around the token check that it is trimmed before it is sent.
  fireEvent.change(screen.getByLabelText('Token'), { target: { value: ' ops_1 ' } });
  await press('Save and check');
  expect(saveModuleConfig).toHaveBeenLastCalledWith('1Password', { serviceAccountToken: 'ops_1' }, 'hash', {
    way: 'token',
  });
  expect(screen.getByText('Token accepted')).toBeTruthy();
  expect(calls).toEqual(expected);
});

// The status may be left out, and open then uses "connected". The patterns with ^ and $ must match
// a whole text, so that longer sentences containing the same words don't count.
test.each<[string, ModuleLocalLink, OnePasswordState | null, boolean, RegExp, status?: string]>([
  ['in an outdated application', {}, null, false, /needs an update to connect/],
  ['on an unsupported computer', {}, { ...OFF, supported: false }, false, /only the token works/],
  ['connected here', DESKTOP, ON, true, /That is this computer/],
  ['connected here, but offline', DESKTOP, { ...ON, online: false }, true, /Not reachable right now/],
  ['no longer connected here', DESKTOP, OFF, true, /no longer connected on this computer/],
  ['connected elsewhere', { ...DESKTOP, device_id: 'op-2' }, ON, true, /only reach 1Password while/],
  [
    'connected elsewhere, but offline',
    { ...DESKTOP, device_id: 'op-2' },
    ON,
    true,
    /^Not reachable$/,
    'error',
  ],
  ['connected with a token', { way: 'token' }, ON, true, /^Connected$/],
  ['with an expired token', { way: 'token' }, ON, true, /Paste the token you copied/, 'error'],
])('the setup explains its state: %s', async (_, local, first, connected, text, status) => {
  await open(local, first, connected, status);
  expect(screen.getByText(text)).toBeTruthy();
});

test('vaults are recognised by name, and every error has a code and a text', () => {
  // The vault "gone" no longer exists and is dropped, while a is kept. An earlier choice that
  // still exists wins over the name, so b isn't added.
  expect(defaultVaultIds(VAULTS, [{ id: 'gone', title: '' }, VAULTS[0]!])).toEqual(['a']);
  expect(defaultVaultIds(VAULTS, [])).toEqual(['b']);
  expect(['Privat ', 'Private things'].map(isPersonalVaultName)).toEqual([true, false]);
  // The code inside detail wins over the outer one.
  expect(onePasswordErrorCode({ detail: { code: 'no_items' }, code: 'x' })).toBe('no_items');
  expect([undefined, new Error('?')].map(onePasswordErrorCode)).toEqual(['failed', 'failed']);
  expect(onePasswordErrorKey('toString')).toBe('op.err.failed');
});
