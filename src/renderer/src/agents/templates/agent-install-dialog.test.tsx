// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { TEMPLATES } from 'service-standin/demo/templates';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { openColumnForm } from '@/store/place/column-form';
import { getState, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { AgentInstallDialog } from './agent-install-dialog';
import './texts';

afterEach(cleanup);

// The dialog takes its target from the context at mount, so the switch made after render leaves it
// adding to the former context. The new agent then lies outside the current context, and going
// there has to pass the open column form.
test('an agent added in another context opens no conversation before the person agrees to leave their edits', async () => {
  setLanguage('en');
  const agent = { id: 'new', name: 'Ida' };
  const openDm = vi.fn(async () => null as never);
  openWorkspace({
    openDm,
    listAgents: async () => [],
    createAgentFromTemplate: async () => ({ agent }) as never,
  });
  const ask = vi.fn();
  const end = openColumnForm({ hasEdits: () => true, ask });
  render(<AgentInstallDialog template={TEMPLATES[0] as never} onClose={() => {}} />);
  act(() => setState({ contextOrgId: 'o-1' }));
  const add = screen.getByRole('button', { name: 'Add' });
  // Clicks are repeated until the form has been asked, because the button ignores clicks that come
  // too early.
  await waitFor(() => {
    fireEvent.click(add);
    expect(ask).toHaveBeenCalled();
  });
  // The dialog stops being busy although the person never agrees, since the deferred move isn't
  // awaited. A removed button counts as finished too.
  await waitFor(() => expect(add.isConnected && add.getAttribute('aria-busy') === 'true').toBe(false));
  expect(getState().contextOrgId).toBe('o-1');
  expect(openDm).not.toHaveBeenCalled();
  end();
});

test('a retry after a lost response doesn’t create a second agent, even after a switch of the context', async () => {
  setLanguage('en');
  const template = TEMPLATES[0] as never as { name: string };
  // An agent of the same name exists beforehand, so a match by name alone would not prove that the
  // creation succeeded.
  const agents = [{ id: 'old', name: template.name }];
  const createAgentFromTemplate = vi.fn(async () => {
    // The agent is stored before the error is thrown, which makes this a lost response and not a
    // refusal.
    agents.push({ id: 'new', name: template.name });
    throw new Error('offline');
  });
  openWorkspace({
    listAgents: async (org) => (org === null ? (agents as never) : []),
    createAgentFromTemplate,
  });
  render(<AgentInstallDialog template={template as never} onClose={() => {}} />);
  act(() => setState({ contextOrgId: 'o-1' }));
  const end = openColumnForm({ hasEdits: () => true, ask: () => {} });
  const add = screen.getByRole('button', { name: 'Add' });
  // The button ignores the first clicks, since they come too soon after it has appeared.
  await waitFor(() => {
    // Clicking stops once the alert shows, otherwise this loop would already start the retry.
    if (!screen.queryByRole('alert')) fireEvent.click(add);
    screen.getByRole('alert');
  });
  await act(async () => void fireEvent.click(add));
  await waitFor(() => expect(screen.queryByRole('alert')).toBeNull());
  expect(createAgentFromTemplate).toHaveBeenCalledOnce();
  end();
});
