// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent, AgentDetail } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { openAgentPage } from '@/store/panels';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from '../column/agent-column-host';
// Loaded ahead: the column waits for it.
import './job-page';

afterEach(cleanup);

test('only what was changed is saved, and newer words of others are not replaced unseen', async () => {
  setLanguage('en');
  const agent = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };
  let record = { ...agent, job: 'Orders', instructions: 'Be kind.' } as unknown as AgentDetail;
  const updateAgent = vi.fn(async () => ({}));
  setApi({
    updateAgent,
    getAgent: async () => record,
    listAgents: async () => [agent],
    listInstructionVersions: async () => [],
  } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, agents: [agent as Agent] });
  openAgentPage('nora', 'job');
  render(<AgentColumnHost />);
  const save = () => fireEvent.click(screen.getByText('Save'));

  fireEvent.change(await screen.findByDisplayValue('Orders', {}, { timeout: 10_000 }), {
    target: { value: 'Returns ' },
  });
  record = { ...record, instructions: 'Be brief.' };
  save();
  await waitFor(() =>
    expect(updateAgent).toHaveBeenCalledWith('nora', { job: 'Returns', description: 'Returns' }),
  );

  fireEvent.change(await screen.findByDisplayValue('Be brief.'), { target: { value: 'Be loud.' } });
  record = { ...record, job: 'Returns', instructions: 'Be exact.' };
  save();
  await screen.findByText(/^Changed elsewhere in the meantime: Instructions/);
  expect(updateAgent).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(screen.getByText('Save').closest('button')?.disabled).toBe(false));
  save();
  await waitFor(() => expect(updateAgent).toHaveBeenLastCalledWith('nora', { instructions: 'Be loud.' }));
});
