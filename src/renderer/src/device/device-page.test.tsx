// @vitest-environment happy-dom
import type {
  AuditEntry,
  BolmBridge,
  DeviceAccessArea,
  DeviceSettingsView,
  TalkSettingsView,
} from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { SaveBarOutlet, SaveBarProvider } from '@/settings/save-bar';
import { setBridge, setPlatformConfig } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { DevicePage } from './device-page';

/**
 * The first test relies on `enabled`, `name` and `level` differing from what it picks, since it
 * counts three changes.
 */
const VIEW: DeviceSettingsView = {
  supported: true,
  enabled: false,
  status: 'off',
  transport: null,
  deviceId: 'd1',
  name: 'Studio',
  lastError: null,
  lastRequestAt: null,
  macPermissions: { accessibility: 'granted', screen: 'denied' },
  level: 'semi-auto',
  maxActionsPerMinute: 30,
  readAllowedPaths: [],
  workWhenLocked: false,
  screenUi: true,
};
const entry = (id: string, fields: Partial<AuditEntry> = {}) =>
  ({
    id,
    tool: 'os_screenshot',
    args: {},
    approved: true,
    approvalMethod: 'auto',
    timestamp: '',
    ...fields,
  }) as AuditEntry;

/**
 * The fakes below read `stored` and `areas` when they are called, so a test can replace them up to
 * the moment it opens the page.
 */
let stored: DeviceSettingsView;
let areas: DeviceAccessArea[];
/**
 * Both push functions are set when the page subscribes, so they can be called only after `open`.
 */
let pushState: (state: Partial<DeviceSettingsView>) => void;
let pushEntry: (entry: AuditEntry) => void;

/**
 * The setters answer with the new value but don't write it to `stored`, so another `get` would
 * still return the old settings.
 */
const device = {
  get: async () => stored,
  setEnabled: vi.fn(async (enabled: boolean) => ({ ...stored, enabled })),
  setName: vi.fn(async (name: string) => ({ ...stored, name })),
  setLevel: vi.fn(async (level: string) => level),
  setWorkWhenLocked: vi.fn(async (on: boolean) => on),
  macPermissions: async () => stored.macPermissions,
  accessGet: async () => areas,
  accessSet: vi.fn(async (_ids: string[]) => areas),
  accessRequest: vi.fn(async (_id: string) => areas),
  audit: vi.fn(async () => [] as AuditEntry[]),
  onState: (callback: typeof pushState) => {
    pushState = callback;
    return () => {};
  },
  onAudit: (callback: typeof pushEntry) => {
    pushEntry = callback;
    return () => {};
  },
};
const talk = {
  get: vi.fn(async () => ({}) as TalkSettingsView),
  set: vi.fn(async (_patch: object) => ({}) as TalkSettingsView),
};

beforeEach(() => {
  setLanguage('en');
  openWorkspace();
  stored = VIEW;
  areas = [];
  // The island's settings fail to load unless a test provides them, which keeps that section off
  // the page.
  talk.get.mockRejectedValue(new Error('no handler'));
  const bridge = { device, talk, getAutoStart: async () => ({ enabled: false }) };
  setBridge(bridge as unknown as BolmBridge);
  setPlatformConfig({ platform: 'darwin' } as Parameters<typeof setPlatformConfig>[0]);
});
afterEach(cleanup);

const open = () =>
  act(async () => {
    // The outlet is needed too, because the tests press the save button and read the errors that
    // the save bar shows. The async `act` lets the first loads settle before a test goes on.
    render(
      <SaveBarProvider>
        <DevicePage />
        <SaveBarOutlet />
      </SaveBarProvider>,
    );
  });
const toggle = (name: string) => screen.getByRole('switch', { name });
const isOn = (name: string) => toggle(name).getAttribute('aria-checked') === 'true';
const rename = (value: string) => fireEvent.change(screen.getByLabelText('Name'), { target: { value } });
const save = () => act(async () => void fireEvent.click(screen.getByRole('button', { name: /^Save/ })));

test('edits survive updates from the device, and a failed save keeps only what isn’t stored yet', async () => {
  await open();
  fireEvent.click(toggle('Agents may use this Mac'));
  rename(' Office ');
  fireEvent.click(screen.getByRole('radio', { name: 'Everything' }));
  // Arrives while three edits are unsaved. The new name from the device must not replace the typed
  // one or lower the count.
  act(() => pushState({ status: 'connecting', name: 'Studio 2' }));
  screen.getByText('3 changes');

  // Settings are stored in the order enabled, name, level. The first succeeds and the second
  // fails, so the third must not be sent. The name arrives trimmed, as `Office`.
  device.setName.mockRejectedValueOnce(new Error('The disk is full'));
  await save();
  await screen.findByText(/^This Mac: .*The disk is full/);
  expect([device.setEnabled.mock.calls, device.setName.mock.calls, device.setLevel.mock.calls]).toEqual([
    [[true]],
    [['Office']],
    [],
  ]);

  await save();
  await waitFor(() => expect(screen.queryByRole('button', { name: /^Save/ })).toBeNull());
  // Still one call after two saves, because the first save already marked this setting as stored.
  expect(device.setEnabled).toHaveBeenCalledOnce();
  expect(device.setLevel).toHaveBeenCalledWith('supervised');

  // Trimmed, this name is empty, which makes the form invalid.
  rename('  ');
  expect((screen.getByRole('button', { name: /^Save/ }) as HTMLButtonElement).disabled).toBe(true);
});

test('the log adds new actions, lists each of them once, and keeps at most a hundred', async () => {
  // The log starts full, so the new entry makes 101 and one has to go.
  device.audit.mockResolvedValueOnce(Array.from({ length: 100 }, (_, i) => entry(`old-${i}`)));
  await open();
  // Both entries have the same id. The second must replace the first, which shows in one `make`
  // row that carries the error and the count of the second.
  act(() => {
    pushEntry(entry('new', { tool: 'os_run_command', args: { command: 'make' } }));
    pushEntry(
      entry('new', { tool: 'os_run_command', args: { command: 'make' }, error: 'It broke', times: 3 }),
    );
  });
  fireEvent.click(screen.getByRole('button', { name: 'Show all 100' }));
  expect(screen.getAllByText('make')).toHaveLength(1);
  screen.getByText('It broke');
  screen.getByText('3 times');
  expect(document.querySelectorAll('.log .bw-lr')).toHaveLength(100);
});

test('turning on a device area asks the system immediately, and saving stores all areas', async () => {
  // One area for each case: already on, not asked yet, and locked by the system.
  areas = [
    { id: 'calendar', enabled: true, status: 'granted' },
    { id: 'contacts', enabled: false, status: 'not-determined' },
    { id: 'photos', enabled: false, status: 'restricted' },
  ];
  await open();
  expect((toggle('Photos') as HTMLButtonElement).disabled).toBe(true);
  await act(async () => void fireEvent.click(toggle('Contacts')));
  expect(device.accessRequest).toHaveBeenCalledWith('contacts');
  // The system has been asked, but the choice itself waits for the save.
  expect(device.accessSet).not.toHaveBeenCalled();
  // The fake answer to the request still says that contacts are off, so this holds only if the
  // unsaved edit wins over it.
  expect(isOn('Contacts')).toBe(true);
  await save();
  // The calendar wasn't touched but is sent as well, because the call takes the complete list.
  expect(device.accessSet).toHaveBeenCalledWith(['calendar', 'contacts']);
});

test('the island’s settings appear once they are loaded, and save all notification switches together', async () => {
  await open();
  expect(screen.queryByText('Push to talk')).toBeNull();
  // The target `gone` belongs to no agent, and the page is expected to show the automatic choice
  // for it.
  talk.get.mockResolvedValue({
    place: 'notch',
    notes: { on: true, wait: true, done: false },
    stopKey: 'opt-cmd-period',
    key: 'fn',
    answer: 'speak',
    target: 'gone',
    keys: [{ id: 'fn', label: 'fn' }],
    stopKeys: [],
    mode: 'hold',
  } as unknown as TalkSettingsView);
  // Getting the focus makes the page load the settings again, and this time the load succeeds.
  await act(async () => void window.dispatchEvent(new Event('focus')));
  screen.getByRole('button', { name: 'Talk to: Automatic' });
  fireEvent.click(toggle('“Waiting for you”'));
  fireEvent.click(screen.getByRole('button', { name: /^At the edge/ }));
  talk.set.mockRejectedValueOnce(new Error('Not now'));
  await save();
  // Only the changed fields are sent, but `notes` counts as one field: a single flipped switch
  // sends all three values.
  expect(talk.set).toHaveBeenCalledWith({ place: 'edge', notes: { on: true, wait: false, done: false } });
  await screen.findByText('Island: Not now');
  // The save failed, so the edit has to remain on screen.
  expect(isOn('“Waiting for you”')).toBe(false);
});
