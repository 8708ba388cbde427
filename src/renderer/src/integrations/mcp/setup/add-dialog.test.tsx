// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import type { McpProbe, McpServer } from '@/lib/records/mcp-servers';
import { setLanguage } from '@/lib/texts/translate';
import { forgetOrgFlags } from '@/privacy/org-flags';
import { setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { McpServerAddDialog } from './add-dialog';
import '@/app/texts';
import '@/ui/texts';

/**
 * The full address that the mocked check returns; the first test types a shorter one.
 */
const url = 'https://mcp.example.com/mcp';
/**
 * The connected server that the mocked calls return. Other tests change its `auth_type` and
 * `state`.
 */
const ready = {
  id: 's',
  name: 'Haus',
  module_name: 'mcp:s',
  state: 'ok',
  url,
  tools: [{ name: 'get_weather', title: 'Wetter' }],
  tools_count: 1,
} as McpServer;

beforeEach(() => setLanguage('en'));
afterEach(cleanup);

/**
 * Waits 20 ms of real time inside `act`, so that the dialog's pending promises and the updates
 * that follow them are done before the next assertion.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)));
const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name);
/**
 * Types an address and leaves the field, because the check starts when the person has finished
 * entering it.
 */
async function enter(address: string) {
  fireEvent.change(field('Server URL'), { target: { value: address } });
  fireEvent.blur(field('Server URL'));
  await settle();
}
async function press(name: string) {
  fireEvent.click(screen.getByRole('button', { name }));
  await settle();
}

test('an address is checked once the person has entered it, and again only after a change', async () => {
  const probeMcpServer = vi.fn(
    async (): Promise<McpProbe> => ({ url, auth: 'none', suggested_name: 'Haus' }),
  );
  const createMcpServer = vi.fn(async () => ({ server: ready, authorize_url: undefined }));
  openWorkspace({ probeMcpServer, createMcpServer });
  const onDone = vi.fn();
  await act(
    async () => void render(<McpServerAddDialog assignAgents={false} onClose={() => {}} onDone={onDone} />),
  );
  // The address is typed without its scheme and path, so the next assertion shows that the dialog
  // takes over the checked address and the suggested name.
  await enter('mcp.example.com');
  expect([field('Server URL').value, field('Name').value]).toEqual([url, 'Haus']);
  // Enter and leaving the field again change nothing in the address, so the count stays at one.
  fireEvent.keyDown(field('Server URL'), { key: 'Enter' });
  fireEvent.blur(field('Server URL'));
  await settle();
  expect(probeMcpServer).toHaveBeenCalledOnce();
  // The field now holds the full address, so typing the short one is a real change and leads to a
  // second check.
  await enter('mcp.example.com');
  expect(probeMcpServer).toHaveBeenCalledTimes(2);

  await press('Connect');
  // The server is created with the address from the check, not with the typed one.
  expect(createMcpServer).toHaveBeenCalledWith({ url, name: 'Haus', auth_type: 'none' }, {});
  expect(onDone).toHaveBeenCalledWith(ready);
  expect(screen.getByRole('dialog').textContent).toContain('Haus is connected');
  // The row joins the tool's title and its technical name.
  expect(screen.getByRole('listitem').textContent).toBe('Wetter get_weather');
});

// Pseudonymisation applies only if all three conditions hold: an organisation, its setting and the
// server's own setting. Each of the first three rows breaks exactly one of them, and the last
// breaks none.
test.each([
  ['outside organisations', null, true, true, 'Nothing is pseudonymised here'],
  ['where it is turned off', 'o', false, true, 'Nothing is pseudonymised here'],
  ['for an excluded server', 'o', true, false, 'Nothing is pseudonymised here'],
  ['for an included server', 'o', true, true, 'answers are pseudonymised as usual'],
])('the dialog says what is pseudonymised %s', async (_where, contextOrgId, enabled, takesPart, words) => {
  const getPrivacySettings = async () =>
    ({ enabled, mcp_servers: [{ id: 's', enabled: takesPart }] }) as PrivacySettings;
  openWorkspace({ getPrivacySettings });
  setState({ contextOrgId });
  // Three of the rows share the organisation 'o' but differ in their settings, so flags kept from
  // an earlier row would give a wrong result.
  forgetOrgFlags();
  // A server with a key doesn't reconnect by itself, as the last test shows, so the dialog stays
  // at the step whose text is checked.
  const server = { ...ready, auth_type: 'header', state: 'auth' } as McpServer;
  await act(async () => void render(<McpServerAddDialog server={server} onClose={() => {}} />));
  await settle();
  expect(screen.getByRole('dialog').textContent).toContain(words);
});

test('the dialog doesn’t mention pseudonymisation if its settings can’t be loaded', async () => {
  openWorkspace({ getPrivacySettings: () => Promise.reject(new ApiError(502, 'error', '')) });
  setState({ contextOrgId: 'o' });
  forgetOrgFlags();
  const server = { ...ready, auth_type: 'header', state: 'auth' } as McpServer;
  await act(async () => void render(<McpServerAddDialog server={server} onClose={() => {}} />));
  await settle();
  // Both possible sentences contain this word, so one check rules out either claim when the
  // settings are unknown.
  expect(screen.getByRole('dialog').textContent).not.toContain('pseudonymised');
});

test('an error that asks for a client ID shows the field for it', async () => {
  openWorkspace({
    // With this answer the dialog offers the sign-in in the browser and at first no field for a
    // client ID.
    probeMcpServer: async () => ({ url, auth: 'oauth', oauth: { dcr: true } }),
    createMcpServer: async () => {
      throw new ApiError(422, 'This server needs a Client-ID.');
    },
  });
  await act(async () => void render(<McpServerAddDialog address={url} onClose={() => {}} />));
  // The address comes as a prop, so the check runs without anyone typing or leaving the field.
  await settle();
  // Makes sure that the field is absent beforehand; otherwise the last assertion would prove
  // nothing about the error.
  expect(screen.queryByLabelText('Client ID')).toBeNull();
  await press('Sign in in the browser');
  expect(screen.getByRole('alert').textContent).toContain('Client-ID');
  // The field appears empty, beside the error that asked for it.
  expect(field('Client ID').value).toBe('');
});

test('reconnecting starts by itself, unless the server needs a key', async () => {
  // Returns no `authorize_url`, so reconnecting needs no sign-in in the browser.
  const reconnectMcpServer = vi.fn(async () => ({ server: ready, authorize_url: undefined }));
  openWorkspace({ reconnectMcpServer });
  // Opens the same server each time with only `auth_type` changed, so that a difference in
  // behaviour can come from nothing else.
  const open = (auth_type: McpServer['auth_type']) =>
    act(async () => void render(<McpServerAddDialog server={{ ...ready, auth_type }} onClose={() => {}} />));
  await open('header');
  await settle();
  expect(reconnectMcpServer).not.toHaveBeenCalled();
  // Removes the first dialog, so that the call counted below can come only from the second one.
  cleanup();
  await open('none');
  await settle();
  expect(reconnectMcpServer).toHaveBeenCalledOnce();
});
