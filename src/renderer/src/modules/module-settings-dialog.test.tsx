// @vitest-environment happy-dom

import type { BolmBridge } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ModuleRecord } from '@/lib/records/modules';
import { setLanguage } from '@/lib/texts/translate';
import { setBridge, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { ModuleSettingsDialog } from './module-settings-dialog';
import { module } from './testing';
import '@/app/texts';
import '@/ui/texts';

/**
 * Holds the deep-link listener that was registered last, so that a test can play the part of the
 * operating system. It is unset until something calls `onDeepLink`.
 */
let link: (link: string) => void;
const onChanged = vi.fn();
const getBolmModule = vi.fn();
const saveModuleConfig = vi.fn();
const disconnectModule = vi.fn();

/**
 * `record` is what the caller already has, `newest` is what the service answers when the dialog
 * asks for the module. They are the same unless a test needs an outdated list. The async `act`
 * lets that first request settle before the test goes on.
 */
async function open(record: ModuleRecord, intent?: 'disconnect', newest = record) {
  getBolmModule.mockResolvedValue(newest);
  const props = { name: record.module_name, initial: record, intent, onClose: () => {}, onChanged };
  await act(async () => void render(<ModuleSettingsDialog {...props} />));
}

beforeEach(() => {
  setLanguage('en');
  // Forgets earlier calls but keeps the mocked answers, so a test that depends on an answer has to
  // set it itself.
  vi.clearAllMocks();
  openWorkspace({
    getBolmModule,
    saveModuleConfig,
    disconnectModule,
    startModuleOAuth: async () => 'https://provider.example/sign-in',
    testModule: async () => ({ ok: true, checked_at: '2026-01-01T00:00:00Z', tool: 'list_orders' }),
  });
  setBridge({
    openExternal: vi.fn(),
    // Unsubscribing does nothing here, so `link` still points to the old listener after a dialog
    // is gone, until another one registers.
    onDeepLink: (listener: typeof link) => {
      link = listener;
      return () => {};
    },
  } as unknown as BolmBridge);
});
afterEach(cleanup);

const press = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })));
/**
 * Delivers the link inside `act`, so that the state changes and mocked requests it sets off are
 * done before the next line looks at the screen.
 */
const arrive = (address: string) => act(async () => link(address));

it('ends a sign-in when the module’s record confirms it, not when the link claims it', async () => {
  await open(module('shop'));
  await press('Sign in via browser');
  // The service's record still says unconnected, so `status=ok` alone changes nothing and the
  // dialog keeps waiting.
  await arrive('zavi-bolm://modules/shop?status=ok');
  expect(screen.getByText('Signing in via browser …')).toBeTruthy();
  expect(onChanged).not.toHaveBeenCalled();

  const connected = module('shop', { connected: true, status: 'connected', source: 'user' });
  getBolmModule.mockResolvedValue(connected);
  // The service would now confirm the connection, but this link names another module and must be
  // ignored. The next one names `shop` and counts, although its scheme is in capitals, as letter
  // case has no meaning there.
  await arrive('zavi-bolm://modules/other?status=ok');
  expect(onChanged).not.toHaveBeenCalled();
  await arrive('ZAVI-BOLM://modules/shop?status=ok');
  expect(onChanged).toHaveBeenCalledExactlyOnceWith(connected);
  expect(screen.getByText('Connection works')).toBeTruthy();
});

it('says after “Check now” that the sign-in isn’t finished, or why the check failed', async () => {
  // The answers to “Check now” appear as toasts, which need a host on the page to become visible.
  render(<ToastHost />);
  await open(module('shop'));
  await press('Sign in via browser');
  await press('Check now');
  expect(screen.getByText('The sign-in in the browser isn’t finished yet.')).toBeTruthy();
  // From here on the request itself fails, so the error's own message has to appear instead of the
  // one about an unfinished sign-in.
  getBolmModule.mockRejectedValue(new Error('The door is shut'));
  await press('Check now');
  expect(screen.getByText('The door is shut')).toBeTruthy();
});

it('stops waiting and shows the reason when the provider reports a failed sign-in', async () => {
  await open(module('shop'));
  await press('Sign in via browser');
  await arrive('zavi-bolm://modules/shop?status=error&error=access_denied');
  expect(screen.getByRole('alert').textContent).toBe('Sign-in failed: The sign-in was cancelled.');
  await press('Sign in via browser');
  // The text of an unknown error comes from the link, so it must not reach the screen, and the
  // general “Error” takes its place. This link also has no `status`, yet it still counts as a
  // failed sign-in.
  await arrive(`zavi-bolm://modules/shop?error=${encodeURIComponent('call 0900 1234 now')}`);
  expect(screen.getByRole('alert').textContent).toBe('Sign-in failed: Error');
});

it('sends only secrets that were typed, and cleared fields as empty', async () => {
  const record = module('ledger', {
    auth: 'credentials',
    fields: [
      { key: 'token', label: 'Token', type: 'text', secret: true, required: true, has_value: true },
      { key: 'region', label: 'Region', type: 'text', value: 'eu' },
      { key: 'drafts', label: 'Drafts', type: 'switch' },
      { key: 'site', label: 'Site', type: 'text', required: true },
    ],
  });
  saveModuleConfig.mockResolvedValue({ module: record, check: null });
  await open(record);
  // The stored token satisfies `required` through `has_value`, so Site is the one field reported
  // as empty.
  await press('Save & test');
  expect(screen.getByRole('alert').textContent).toBe('Please fill in: Site');
  fireEvent.change(screen.getByLabelText(/Site/), { target: { value: 'kiel' } });
  fireEvent.change(screen.getByLabelText('Region'), { target: { value: '' } });
  await press('Save & test');
  // `token` is absent because nobody typed it, and `region` goes out as an empty string so that
  // clearing it has an effect. `drafts` is sent as true although the field carries no value and
  // wasn't touched.
  expect(saveModuleConfig).toHaveBeenCalledWith(
    'ledger',
    { region: '', drafts: true, site: 'kiel' },
    undefined,
  );
});

it('doesn’t overwrite values that have changed since the list was loaded', async () => {
  const ledger = (region: string) =>
    module('ledger', {
      auth: 'credentials',
      fields: [
        { key: 'region', label: 'Region', type: 'text', value: region },
        { key: 'site', label: 'Site', type: 'text' },
      ],
    });
  saveModuleConfig.mockRejectedValue(new Error('no answer'));
  // The list still says `eu` while the service already has `us`. The person types only in Site, so
  // the region that gets saved has to be the newer `us`.
  await open(ledger('eu'), undefined, ledger('us'));
  fireEvent.change(screen.getByLabelText('Site'), { target: { value: 'kiel' } });
  // Set before saving, yet the request still carries `us`: `asia` gets into the form only with the
  // load that follows the failed save.
  getBolmModule.mockResolvedValue(ledger('asia'));
  await press('Save & test');
  expect(saveModuleConfig).toHaveBeenLastCalledWith('ledger', { region: 'us', site: 'kiel' }, undefined);
  // The change may have been saved although the response got lost, so the form shows the service's latest values.
  expect(screen.getByLabelText('Region')).toHaveProperty('value', 'asia');
  // What the person typed survives that load, as the service's values replace only what wasn't
  // edited.
  expect(screen.getByLabelText('Site')).toHaveProperty('value', 'kiel');
});

it('keeps what others have changed in a connection, unless the person also typed a secret', async () => {
  const ledger = (region: string) =>
    module('ledger', {
      auth: 'credentials',
      connected: true,
      status: 'error',
      source: 'user',
      fields: [
        { key: 'region', label: 'Region', type: 'text', value: region },
        { key: 'site', label: 'Site', type: 'text' },
        { key: 'token', label: 'Token', type: 'text', secret: true, has_value: true },
      ],
    });
  // Each save answers with a connected record whose region is `us`, which brings back the
  // “Reconnect” button for the next round.
  saveModuleConfig.mockImplementation(async () => ({ module: ledger('us'), check: null }));
  await open(ledger('us'));
  // In the first round no secret is typed, so the region that changed to `asia` in the meantime
  // wins over the `us` in the form. In the second round a new token is typed, and the form's
  // values are sent as they stand, with `us`.
  for (const [field, value, region] of [
    ['Site', 'kiel', 'asia'],
    [/Token/, 'secret', 'us'],
  ] as const) {
    await press('Reconnect');
    fireEvent.change(screen.getByLabelText(field), { target: { value } });
    getBolmModule.mockResolvedValue(ledger('asia'));
    await press('Save & test');
    expect(saveModuleConfig.mock.lastCall?.[1]).toMatchObject({ region });
  }
});

it('asks immediately whether to disconnect, but only for the person’s own connection', async () => {
  const connected = { connected: true, status: 'connected' } as const;
  // The intent asks for the question at once, but this connection belongs to the organisation, so
  // no alert dialog may open.
  await open(module('shop', { ...connected, source: 'org' }), 'disconnect');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  // Removes the first dialog by hand, because the registered cleanup runs only after the whole
  // test.
  cleanup();
  disconnectModule.mockResolvedValue(module('shop'));
  await open(module('shop', { ...connected, source: 'user' }), 'disconnect');
  // This click already answers the question, as nothing had to be pressed to open it.
  await press('Disconnect');
  expect(onChanged).toHaveBeenCalledWith(expect.objectContaining({ connected: false }));
});

it('lets members connect if the service doesn’t say whether the privacy notice was accepted', async () => {
  const org = { id: 'workshop', name: 'Workshop', slug: 'workshop', role: 'member' as const };
  setState({ contextOrgId: org.id, orgs: [org] });
  await open(module('shop', { org_active: true, privacy_notice: { available: true, hash: 'v1' } }));
  await press('Sign in via browser');
  expect(screen.getByText('Signing in via browser …')).toBeTruthy();
});

it('shows a failed test also in the title if the latest record contains no test', async () => {
  const connected = module('shop', { connected: true, status: 'connected', source: 'user' });
  const check = { ok: false, checked_at: '2026-01-01T00:00:00Z', error: 'no answer' };
  // The list's record brings a failed check, while the service's newer one says `connected` and
  // has no check. The failure must survive that newer record, both in the note and in the title.
  await open({ ...connected, status: 'error', check }, undefined, connected);
  expect(screen.getByText('Connection failed')).toBeTruthy();
  expect(screen.getByText('Error')).toBeTruthy();
});

it('shows the module’s name while its record is loading', () => {
  // A promise that doesn't settle keeps the dialog loading for the whole test. Without `initial`,
  // the title has to come from `moduleNames`, where `cash_book` is listed as “Ledger”.
  getBolmModule.mockReturnValue(new Promise(() => {}));
  setState({ moduleNames: { cash_book: 'Ledger' } });
  render(<ModuleSettingsDialog name="cash_book" onClose={() => {}} />);
  expect(screen.getByRole('dialog', { name: 'Ledger' })).toBeTruthy();
});
