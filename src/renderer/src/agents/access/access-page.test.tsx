// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Device } from '@/lib/api/devices';
import type { Agent } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { openAgentPage } from '@/store/panels';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from '../column/agent-column-host';

afterEach(() => {
  cleanup();
  setApi(undefined);
});

test('access that the person has revoked on another device isn’t granted again', async () => {
  setLanguage('en');
  const known = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };
  // `now` is what the service currently holds. The functions of the fake API read it when they are
  // called, so assigning a new object plays the part of another device.
  let now = { ...known, device_access: ['calendar', 'reminders'] } as Agent;
  const updateAgent = vi.fn(async () => now);
  setApi({
    updateAgent,
    getAgent: async () => now,
    listAgents: async () => [now],
    listDevices: async () => [],
  } as unknown as ApiClient);
  // The store starts with an outdated list that still contains photos, which the service no longer
  // has. The switch can only go off if the page reloads the agent when it opens.
  setState({ ...INITIAL_APP_STATE, agents: [{ ...now, device_access: ['calendar', 'photos'] }] });
  openAgentPage('nora', 'access');
  render(<AgentColumnHost />);
  await waitFor(() =>
    expect(screen.getByRole('switch', { name: 'Photos' }).getAttribute('aria-checked')).toBe('false'),
  );
  // Another device revokes access while the page is open.
  now = { ...now, device_access: ['calendar'] };
  // Returning to the window is the page's cue to load the agent again.
  window.dispatchEvent(new Event('focus'));
  await waitFor(() =>
    expect(screen.getByRole('switch', { name: 'Reminders' }).getAttribute('aria-checked')).toBe('false'),
  );
  // The other device changes the access again just before the click.
  now = { ...now, device_access: ['location'] };
  // The page still knows only `calendar` at this moment, while the service already has `location`.
  // The click must therefore add `contacts` to the service's list. Saving the page's own list
  // would send `calendar` and `contacts`, which would restore the revoked calendar and drop the
  // location.
  fireEvent.click(screen.getByRole('switch', { name: 'Contacts' }));
  await waitFor(() =>
    expect(updateAgent).toHaveBeenCalledWith('nora', { device_access: ['contacts', 'location'] }, undefined),
  );
});

test('a computer that the person connects in the settings appears, and stays if a reload fails', async () => {
  setLanguage('en');
  const agent = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };
  // With the level `off`, the list of computers wouldn't be rendered, and no devices would be
  // loaded.
  const now = { ...agent, os_access: 'view' } as Agent;
  const listDevices = vi.fn(async (): Promise<Device[]> => []);
  setApi({
    getAgent: async () => now,
    listAgents: async () => [now],
    listDevices,
  } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, agents: [now] });
  openAgentPage('nora', 'access');
  render(<AgentColumnHost />);
  await screen.findByText(/^No Mac connected yet/);
  act(() => setState({ settingsOpen: 'device' }));
  // The computer is added while the settings are open, so that the reload after closing them finds
  // it.
  listDevices.mockResolvedValue([{ device_id: 'd', name: 'Desk', online: true }]);
  act(() => setState({ settingsOpen: null }));
  await screen.findByText('Desk · online');
  listDevices.mockRejectedValue(new Error('offline'));
  // The asynchronous `act` lets the rejected reload finish first. Otherwise the check below could
  // pass before the failure has had an effect.
  await act(async () => void fireEvent.focus(window));
  // `getByText` throws if the entry is gone, so this line is the check itself.
  screen.getByText('Desk · online');
});
