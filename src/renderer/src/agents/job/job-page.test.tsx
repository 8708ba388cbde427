// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent, AgentDetail } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { openAgentPage } from '@/store/panels';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from '../column/agent-column-host';
// Import the lazy page in advance, so that the column shows it sooner.
import './job-page';

// Each test renders the whole column into the same document, so it is unmounted before the next
// test searches for the same texts and buttons.
afterEach(cleanup);

const agent = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };

/**
 * Opens Nora's job page with a fake service. The entries of `api` are spread after the defaults,
 * so a test replaces `listAgents` or `listInstructionVersions` just by passing its own.
 */
function open(api: Partial<Record<keyof ApiClient, unknown>>) {
  setLanguage('en');
  setApi({
    listAgents: async () => [agent],
    listInstructionVersions: async () => [],
    ...api,
  } as unknown as ApiClient);
  // Starts from the initial state, so that nothing a previous test left in the store reaches this
  // one.
  setState({ ...INITIAL_APP_STATE, agents: [agent as Agent] });
  openAgentPage('nora', 'job');
  render(<AgentColumnHost />);
}
/**
 * Finds a field by its current value and waits for it, so it also serves to wait until a load or a
 * save has reached the form.
 */
const field = (text: string) => screen.findByDisplayValue(text);
const save = () => fireEvent.click(screen.getByText('Save'));
/** Calls `press` as if there had been enough time to read a message. Earlier clicks are ignored. */
function later(press: () => void) {
  // The argument is evaluated after the spy is in place but before it has a return value, so it
  // still reads the real clock. During `press` the time stands still, five seconds ahead.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 5000);
  press();
  // Without this, later clicks would also seem to come five seconds after the message.
  clock.mockRestore();
}

test('only edited fields are saved, and changes by others are only overwritten after a warning', async () => {
  // `getAgent` reads this variable at each call, so assigning a new record below acts like a
  // change that somebody else has stored.
  let record = { ...agent, job: 'Orders', instructions: 'Be kind.' } as unknown as AgentDetail;
  const updateAgent = vi.fn(async () => ({}));
  open({ updateAgent, getAgent: async () => record });

  // The space at the end checks trimming: `Returns ` has to arrive as `Returns`, in `job` and in
  // `description`.
  fireEvent.change(await field('Orders'), { target: { value: 'Returns ' } });
  // Somebody else changes a field that isn't edited here. That is no conflict: the save goes
  // through without `instructions` in its body, and the form then shows the new text.
  record = { ...record, instructions: 'Be brief.' };
  save();
  await waitFor(() =>
    expect(updateAgent).toHaveBeenCalledWith('nora', { job: 'Returns', description: 'Returns' }, undefined),
  );

  fireEvent.change(await screen.findByDisplayValue('Be brief.'), { target: { value: 'Be loud.' } });
  // `job` equals what was just saved, while `instructions` differs from both the known `Be brief.`
  // and the edit `Be loud.`, so the warning may name only the instructions.
  record = { ...record, job: 'Returns', instructions: 'Be exact.' };
  const shown = vi.spyOn(Element.prototype, 'scrollIntoView');
  save();
  const warning = await screen.findByText(/^Saving failed: Changed elsewhere: Instructions/);
  // The warning is scrolled into view, so that a person who edits a field further down sees it.
  expect(shown.mock.contexts).toEqual([warning.closest('[role=alert]')]);
  // A click on a disabled button would do nothing anyway, so the double click below proves
  // something only once the button is enabled again.
  await waitFor(() => expect(screen.getByText('Save').closest('button')?.disabled).toBe(false));
  // The second click of a double click is ignored, since the person can't have read the warning yet.
  await act(async () => save());
  expect(updateAgent).toHaveBeenCalledTimes(1);
  // The refused save has already merged `Be exact.` into the page, so the second one finds no
  // difference between the known and the stored text, and overwrites it.
  later(save);
  await waitFor(() =>
    expect(updateAgent).toHaveBeenLastCalledWith('nora', { instructions: 'Be loud.' }, undefined),
  );
});

test('instructions that the agent has changed in the meantime are only overwritten after a warning', async () => {
  const updateAgent = vi.fn(async () => ({}));
  // Each call of `getAgent` puts its own resolver here, so the test decides when the latest load
  // ends and with which instructions. The empty function only serves until the first call.
  let answer = (_instructions: string) => {};
  const getAgent = () =>
    new Promise((resolve) => {
      answer = (instructions) => resolve({ ...agent, instructions });
    });
  open({ updateAgent, getAgent });
  answer('Be kind.');
  await field('Be kind.');
  // Opening the page reloads the instructions.
  act(() => openAgentPage('nora', 'job'));
  fireEvent.change(await field('Be kind.'), { target: { value: 'Be loud.' } });
  // The reload ends after the person has started to type. The edit has to stay, and the difference
  // must not be forgotten.
  await act(async () => answer('Be exact.'));
  save();
  // Answers the request that `save` itself sends before it compares. Without this answer the save
  // would stay pending and no warning would appear.
  await act(async () => answer('Be exact.'));
  expect(screen.getByText(/^Saving failed: Changed elsewhere: Instructions/)).toBeTruthy();
  expect(updateAgent).not.toHaveBeenCalled();
});

test('declining a proposal keeps unsaved instructions, and accepting one asks before it replaces them', async () => {
  const versions = ['new', 'old'].map((id) => ({
    id,
    status: 'proposed',
    author_type: 'agent',
    instructions: id,
  }));
  // Returns what is in force after the decision: accepting `new` gives the instructions `new`,
  // since each version uses its id as its text, and any other action leaves `Be kind.`.
  const decideInstructionVersion = vi.fn(async (_agent: string, id: string, action: string) => ({
    status: `${action}ed`,
    instructions: action === 'accept' ? id : 'Be kind.',
  }));
  open({
    decideInstructionVersion,
    getAgent: async () => ({ ...agent, instructions: 'Be kind.' }),
    listInstructionVersions: async () => versions,
  });
  fireEvent.change(await field('Be kind.'), { target: { value: 'Be lou' } });
  fireEvent.click(await screen.findByText('Earlier versions (2)'));
  // Two proposals are listed, so the first matching button is taken. The empty `act` lets the
  // promises started by the click settle before the test goes on.
  const press = (name: string) => {
    later(() => fireEvent.click(screen.getAllByRole('button', { name })[0]!));
    return act(async () => {});
  };
  await press('Decline');
  expect(decideInstructionVersion).toHaveBeenCalledOnce();
  // Nobody has agreed to discard `Be lou`, so it has to survive the decision.
  expect(await field('Be lou')).toBeTruthy();

  await press('Accept');
  fireEvent.click(screen.getByRole('button', { name: 'Keep editing' }));
  // Still the one call from declining: accepting has only opened the question, and `Keep editing`
  // drops the decision that was waiting behind it.
  expect(decideInstructionVersion).toHaveBeenCalledOnce();
  await press('Accept');
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Discard' })));
  // After `Discard` the waiting decision runs, its result is merged, and the edit is reset, so the
  // field shows the accepted text.
  expect(await field('new')).toBeTruthy();
});
