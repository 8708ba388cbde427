// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openSetupFlow } from '@/agents/setup/open-setup-flow';
import type { Agent } from '@/lib/records/agents';
import { closePanel, openAgentColumn, openThreadsView } from '@/store/panels';
import { openColumnForm } from '@/store/place/column-form';
import { INITIAL_APP_STATE, setState } from '@/store/state';
import { SetupFlows } from './setup-flows';

// The state is reset before the render, so no agent column from an earlier test is open when the
// component first reads the store.
beforeEach(() => {
  setState(INITIAL_APP_STATE);
  render(<SetupFlows />);
});
afterEach(cleanup);

/**
 * Starts a mailbox step and returns a spy that is called when the step's promise resolves. `void`
 * keeps `act` from waiting for that promise, which stays pending for as long as the step runs.
 */
async function start(agentId?: string) {
  const closed = vi.fn();
  await act(async () => void openSetupFlow({ screen: 'agent_mailbox', agent_id: agentId }).then(closed));
  return closed;
}

test('a setup step ends immediately if its screen can’t be opened', async () => {
  // Without an agent id there is no column to open, so the step is ended at once.
  expect(await start()).toHaveBeenCalled();
});

test('a setup step lasts until its agent’s column is closed, whatever was open before', async () => {
  // The column changes from ben to nora here. That must not count as leaving, because nora is the
  // agent that the step needs.
  openAgentColumn('ben');
  const closed = await start('nora');
  await act(async () => openThreadsView());
  expect(closed).not.toHaveBeenCalled();
  await act(async () => closePanel());
  expect(closed).toHaveBeenCalledOnce();
});

test('a setup step ends when the person keeps the unsaved edits in the agent column', async () => {
  await act(async () => openAgentColumn('ben'));
  const ask = vi.fn();
  const endForm = openColumnForm({ hasEdits: () => true, ask });
  const closed = await start('nora');
  expect(closed).not.toHaveBeenCalled();
  // `ask` gets two callbacks. The second one runs when the person stays with the edits, so nora's
  // column never opens and the step has to end here.
  const [, stay] = ask.mock.lastCall!;
  await act(async () => stay());
  expect(closed).toHaveBeenCalledOnce();
  endForm();
});

test('a setup step ends when the column of another agent is opened', async () => {
  const closed = await start('nora');
  await act(async () => openAgentColumn('ben'));
  expect(closed).toHaveBeenCalledOnce();
});

test('a setup step for a mailbox ends once a new mailbox works, even if the column stays open', async () => {
  const nora = { id: 'nora', mailboxes: [{ id: 'old', address: 'a@b.example' }] } as Agent;
  // The old mailbox has no state and counts as working. With the new one in `error` the count
  // stays at 1, and with `active` it rises to 2, which ends the step.
  const withNew = (state: string) => ({
    agents: [{ ...nora, mailboxes: [...nora.mailboxes!, { id: 'new', address: 'c@b.example', state }] }],
  });
  setState({ agents: [nora] });
  const closed = await start('nora');
  await act(async () => setState(withNew('error')));
  expect(closed).not.toHaveBeenCalled();
  await act(async () => setState(withNew('active')));
  expect(closed).toHaveBeenCalledOnce();
});
