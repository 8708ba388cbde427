// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { watchWriting } from '@/lib/writing';
import { removeAgentLocally } from '@/store/agents/agents';
import { openAgentPage, openMembersPanel } from '@/store/panels';
import { switchContext } from '@/store/session/orgs';
import { getApi, getState, INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from './agent-column-host';
import { useCol } from './column-context';
import { useAgentPageDirty } from './use-agent-page-dirty';
import { useFinishPage } from './use-finish-page';
import { usePageWork } from './use-page-work';

/** Replaces the pages with two simple ones: `Choices` saves every click immediately, `Form` saves on request. */
vi.mock('./page-views', () => {
  // Shows the job from the `agent` prop, so the tests can read what the column displays while a
  // save is still open.
  const Choices = ({ agent }: { agent: Agent }) => {
    const { patch, go } = useCol();
    // The last argument is the value to return to on undo: the job displayed at the time of the
    // click.
    const save = (name: string) => void patch({ job: name }, `Saved ${name}`, { job: agent.job });
    return (
      <>
        <output aria-label="job">{agent.job}</output>
        <button type="button" onClick={() => save('one')}>
          one
        </button>
        <button type="button" onClick={() => save('two')}>
          two
        </button>
        <button type="button" onClick={() => go('schedule', { itemKey: 'monday' })}>
          monday
        </button>
      </>
    );
  };
  // Stays open until it is stored or left. The text area contains the item key, which lets a test
  // see which item the page was opened for.
  const Form = () => {
    const { busy, run } = usePageWork();
    const finish = useFinishPage();
    const save = () =>
      void run(async () => {
        // `finish` runs only if the update succeeds. A refusal skips it, so the form stays open
        // with its edits.
        await updateAgent();
        finish('Stored');
      });
    // Starts as true, so opening the form is enough to have unsaved edits; `drop` takes them away.
    const [dirty, setDirty] = useState(true);
    // Tells the column about the edits, how to save them and whether a save is running. Leaving
    // and Ctrl+Enter depend on this.
    useAgentPageDirty(dirty, save, busy);
    return (
      <>
        <button type="button" onClick={() => setDirty(false)}>
          drop
        </button>
        <textarea defaultValue={`about ${useCol().itemKey}`} />
        <button type="button" onClick={save}>
          store
        </button>
      </>
    );
  };
  return { AGENT_PAGE_VIEWS: { schedules: Choices, schedule: Form }, NewAgentView: null };
});

/**
 * Vitest moves the mock factory above this line. That works because `updateAgent` is read only
 * when a save runs, long after it has been set.
 */
const updateAgent = vi.fn();
// The tests find elements by their English labels, so the language is fixed first. The column is
// opened before rendering, since the host shows nothing without a request in the store.
beforeEach(() => {
  setLanguage('en');
  updateAgent.mockReset().mockResolvedValue({});
  const agent = {
    id: 'nora',
    name: 'Nora',
    slug: 'nora',
    job: 'none',
    is_active: true,
    status: { state: 'idle' },
  };
  setApi({ updateAgent, getAgent: async () => agent, listAgents: async () => null } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, agents: [agent as Agent] });
  openAgentPage('nora', 'schedules');
  render(<AgentColumnHost />);
});
// Real timers come back first, in case a test failed while they were faked. The column is
// unmounted before the API is taken away.
afterEach(() => {
  vi.useRealTimers();
  cleanup();
  setApi(undefined);
});

const job = () => screen.getByLabelText('job').textContent;
const pressEscape = (target: Element = document.body) => fireEvent.keyDown(target, { key: 'Escape' });

test('choices are shown immediately and saved in turn, even after one has failed', async () => {
  const answers: { resolve: (answer: unknown) => void; reject: (failure: Error) => void }[] = [];
  // No save ends by itself here. The test settles each one through `answers`, in the order in
  // which they were sent.
  updateAgent.mockImplementation(() => new Promise((resolve, reject) => answers.push({ resolve, reject })));
  const sent = () => updateAgent.mock.calls.map(([, fields]) => fields.job);
  fireEvent.click(screen.getByText('one'));
  fireEvent.click(screen.getByText('two'));
  // Both clicks are already visible, but “two” waits until the save of “one” has been answered.
  expect([job(), sent()]).toEqual(['two', ['one']]);
  answers[0]!.resolve({});
  await waitFor(() => expect(sent()).toEqual(['one', 'two']));
  fireEvent.click(screen.getByText('one'));
  answers[1]!.reject(new Error('No room'));
  await screen.findByText('Saving failed: No room');
  // The refusal of “two” doesn't put back an older value over the third choice, and that choice is
  // sent although the one before it failed.
  expect([job(), sent()]).toEqual(['one', ['one', 'two', 'one']]);
  answers[2]!.resolve({});
  await screen.findByText('Saved one');
  // The error stays readable. “two” was never stored, so that no undo can restore it.
  screen.getByText('Saving failed: No room');
  expect(screen.queryByText('Undo')).toBeNull();
});

test('a choice that waits for another one is sent to its agent’s organisation after a switch', async () => {
  let answer = (_: unknown) => {};
  // Only the first save is held open; the second gets the default answer from `beforeEach`.
  updateAgent.mockReturnValueOnce(new Promise((done) => (answer = done)));
  getApi()!.bolmOrg = 'one';
  fireEvent.click(screen.getByText('one'));
  fireEvent.click(screen.getByText('two'));
  // Switches while “two” is still waiting. The third argument of both calls must be the
  // organisation that was set at the time of the clicks, not the current one.
  getApi()!.bolmOrg = 'two';
  await act(async () => answer({}));
  expect(updateAgent.mock.calls.map(([, fields, org]) => [fields.job, org])).toEqual([
    ['one', 'one'],
    ['two', 'one'],
  ]);
});

test('undoing a save restores the old value', async () => {
  fireEvent.click(screen.getByText('one'));
  await screen.findByText('Saved one');
  fireEvent.click(screen.getByText('Undo'));
  await waitFor(() => expect(getState().agents[0]?.job).toBe('none'));
  // Undoing is an ordinary save of the old value. The organisation is undefined because this test
  // sets none.
  expect(updateAgent).toHaveBeenLastCalledWith('nora', { job: 'none' }, undefined);
});

test('every way out of a form asks about unsaved edits, and keeps them if the person stays', async () => {
  fireEvent.click(screen.getByText('monday'));
  const field = screen.getByDisplayValue('about monday');
  // `switchContext` isn't awaited, because the loop must go on to answer the question that the
  // switch raises.
  for (const leave of [
    () => pressEscape(field),
    () => fireEvent.click(screen.getByLabelText('Back to Schedules')),
    () => openAgentPage('nora', 'schedules'),
    () => openMembersPanel('general'),
    () => void switchContext('o-1'),
  ]) {
    leave();
    fireEvent.click(await screen.findByText('Keep editing'));
    // Checks for the same element, not just the same text: a form that was mounted again would
    // have lost what was typed.
    expect(field.isConnected).toBe(true);
  }
  fireEvent.click(screen.getByLabelText('Close (Esc)'));
  fireEvent.click(await screen.findByRole('button', { name: 'Discard' }));
  expect(getState().agentCol).toBeNull();
});

test('Ctrl+Enter saves the form, except in a composer, where it sends the message', () => {
  fireEvent.click(screen.getByText('monday'));
  const composer = document.body.appendChild(document.createElement('textarea'));
  // Stands for a composer that handles the key itself. The event still bubbles up to the document,
  // so the column has to notice that its default was prevented.
  composer.addEventListener('keydown', (event) => event.preventDefault());
  fireEvent.keyDown(composer, { key: 'Enter', ctrlKey: true });
  expect(updateAgent).not.toHaveBeenCalled();
  composer.remove();
  fireEvent.keyDown(document.body, { key: 'Enter', ctrlKey: true });
  expect(updateAgent).toHaveBeenCalledOnce();
});

/** Starts to save the form. Returns a function that ends the save: with success if `end` is "stored", else an error. */
function startSaving(end: string): () => void {
  let answer = () => {};
  updateAgent.mockReturnValue(
    new Promise<void>((resolve, reject) => {
      // The promise runs this function at once, so `answer` is already the real one when
      // `startSaving` returns it.
      answer = end === 'stored' ? resolve : () => reject(new Error('No room'));
    }),
  );
  fireEvent.click(screen.getByText('monday'));
  fireEvent.click(screen.getByText('store'));
  return answer;
}

test.each(['stored', 'refused'])(
  'leaving a form during a save waits until it is %s, and then leaves or asks about the edits',
  async (end) => {
    const answer = startSaving(end);
    fireEvent.click(screen.getByLabelText('Back to Schedules'));
    // No question yet, because the save may still succeed and leave nothing to discard.
    expect(screen.queryByRole('button', { name: 'Discard' })).toBeNull();
    expect(screen.getByText('store')).toBeTruthy();
    answer();
    // After a refusal the edits are still unsaved, so the postponed leaving turns into the usual
    // question.
    if (end === 'refused') fireEvent.click(await screen.findByRole('button', { name: 'Discard' }));
    // The page went back once, not twice.
    await screen.findByText('monday');
  },
);

test.each(['stored', 'refused'])(
  'a save that is %s while the person writes elsewhere moves no focus and asks nothing',
  async (end) => {
    // Tracks the person's typing for the column's focus rules; it must run before the input event
    // below to notice it.
    const stopWatching = watchWriting();
    const message = document.body.appendChild(document.createElement('textarea'));
    const answer = startSaving(end);
    // The switch is requested during the save and has to wait for it. The person then starts
    // writing in another field before the answer arrives.
    void switchContext('o-1');
    message.focus();
    fireEvent.input(message, { target: { value: 'Half a' } });
    await act(async () => answer());
    // A stored form goes back to the list. A refused one stays open with its edits.
    expect(screen.queryByText('monday') !== null).toBe(end === 'stored');
    // The waiting switch has ended in both cases, so nothing later pulls the person out of their
    // message.
    expect(getState().switchingTo).toBeNull();
    expect(screen.queryByRole('button', { name: 'Discard' })).toBeNull();
    expect(document.activeElement).toBe(message);
    message.remove();
    stopWatching();
  },
);

test('a column that loads slowly doesn’t take the focus once the person has begun to write', () => {
  const stopWatching = watchWriting();
  const message = document.body.appendChild(document.createElement('textarea'));
  // Mounts the column anew, as on a first load, with the message field focused. Focus alone
  // doesn't keep the column from taking over; text typed into the field does.
  const focusedAfter = (write: boolean) => {
    cleanup();
    fireEvent.pointerDown(document.body);
    message.focus();
    if (write) fireEvent.input(message, { target: { value: `${message.value}a` } });
    render(<AgentColumnHost />);
    return document.activeElement;
  };
  expect(focusedAfter(false)).not.toBe(message);
  expect(focusedAfter(true)).toBe(message);
  message.remove();
  stopWatching();
});

test('a form whose save gets no response can be left anyway, and a later failure is reported', async () => {
  // Must come before the click on close, so that the delay before the question runs on the fake
  // clock.
  vi.useFakeTimers();
  const answers: ((failure: Error) => void)[] = [];
  updateAgent.mockImplementation(() => new Promise((_, reject) => answers.push(reject)));
  fireEvent.click(screen.getByText('monday'));
  fireEvent.click(screen.getByText('store'));
  const close = screen.getByLabelText('Close (Esc)');
  const soon = () => act(() => vi.advanceTimersByTimeAsync(1000));
  fireEvent.click(close);
  // The question doesn't appear at once, since most of its purpose would be lost on a save that
  // ends quickly. It is there after the 1000 ms that `soon` lets pass.
  expect(screen.queryByRole('alertdialog')).toBeNull();
  await soon();
  fireEvent.click(screen.getByRole('button', { name: 'Wait' }));
  expect(screen.getByText('store')).toBeTruthy();
  // “Wait” only dismissed the question, so closing again starts the same delay and asks once more.
  fireEvent.click(close);
  await soon();
  fireEvent.click(screen.getByRole('button', { name: 'Leave anyway' }));
  expect(getState().agentCol).toBeNull();
  // `findByText` polls with timers and would hang on the fake clock.
  vi.useRealTimers();
  // The column and its own toast provider are gone, so the late failure needs a host outside it.
  render(<ToastHost />);
  await act(async () => answers[0]!(new Error('No room')));
  expect(await screen.findByText('Saving failed: No room')).toBeTruthy();
});

test('a runtime that the organisation must confirm first is reported if the column has closed', async () => {
  let refuse = (_: Error) => {};
  updateAgent.mockReturnValue(new Promise((_, reject) => (refuse = reject)));
  render(<ToastHost />);
  fireEvent.click(screen.getByText('one'));
  fireEvent.click(screen.getByLabelText('Close (Esc)'));
  // In an open column this code leads to the organisation's confirmation dialog. With the column
  // closed there is no place to ask, so the failure is reported as text.
  await act(async () => refuse(new ApiError(409, 'Not confirmed', '', {}, { code: 'runtime_ack_required' })));
  expect(await screen.findByText('Saving failed: Not confirmed')).toBeTruthy();
});

test('Escape in a filled field outside the column or in a search field doesn’t close the column', () => {
  const elsewhere = document.body.appendChild(document.createElement('input'));
  elsewhere.value = 'half a message';
  const search = screen.getByRole('region').appendChild(document.createElement('input'));
  search.value = 'order';
  // Marks a field that uses Escape itself, to clear its text. It lies inside the column, where
  // being filled isn't what protects it.
  search.dataset.escape = 'clears';
  pressEscape(elsewhere);
  pressEscape(search);
  expect(screen.getByText('one')).toBeTruthy();
  // The same field no longer holds Escape back once it is empty, which shows that its text made
  // the difference.
  elsewhere.value = '';
  pressEscape(elsewhere);
  expect(screen.queryByText('one')).toBeNull();
  elsewhere.remove();
});

test('the column of a deleted agent closes', async () => {
  // `useAgent` still returns the last known agent after this, so it is the check for a missing
  // agent that closes the column.
  setState({ agents: [] });
  await waitFor(() => expect(getState().agentCol).toBeNull());
});

// Each row lists the buttons to press in order. Leaving needs “Discard” as well, while `drop`
// alone is enough, because the column checks again whenever the form reports its state.
test.each([
  ['leaves', ['Back to Schedules', 'Discard']],
  ['removes their edits', ['drop']],
])('a deleted agent’s column with unsaved edits stays open until the person %s', async (_, presses) => {
  fireEvent.click(screen.getByText('monday'));
  const field = screen.getByDisplayValue('about monday');
  await act(async () => removeAgentLocally('nora'));
  expect(field.isConnected).toBe(true);
  for (const name of presses) fireEvent.click(await screen.findByRole('button', { name }));
  await waitFor(() => expect(getState().agentCol).toBeNull());
});

test('a page that is opened again starts without its old edits', async () => {
  fireEvent.click(screen.getByText('monday'));
  fireEvent.change(screen.getByDisplayValue('about monday'), { target: { value: 'half a thought' } });
  // Asks for the form again without an item. The new request resets the item key, hence “about
  // null” rather than “about monday” or the typed text.
  openAgentPage('nora', 'schedule');
  fireEvent.click(await screen.findByRole('button', { name: 'Discard' }));
  expect(await screen.findByDisplayValue('about null')).toBeTruthy();
});
