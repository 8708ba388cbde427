// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { AgentPatch } from '@/lib/api/agents';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Agent, AgentDetail } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { openAgentPage } from '@/store/panels';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { AgentColumnHost } from '../column/agent-column-host';
// Import the lazy pages in advance, so that the column shows them sooner.
import './schedules-page';
import './schedule-page';

afterEach(cleanup);

const agent = { id: 'nora', name: 'Nora', slug: 'nora', is_active: true, status: { state: 'idle' } };
const config = { cron: '0 8 * * *', timezone: 'UTC', prompt: 'Greet' };

/**
 * The state is reset and the page chosen before rendering, so that no test sees the agent of an
 * earlier one. The page also lists reminders, hence the default answer for them, which `api` can
 * replace.
 */
function openSchedules(api: object): void {
  setLanguage('en');
  setApi({ listReminders: async () => [], ...api } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, agents: [agent as Agent] });
  openAgentPage('nora', 'schedules');
  render(<AgentColumnHost />);
}

/**
 * Finds the row by the English summary of `config.cron`, so it works only after `openSchedules`
 * has set the language.
 */
const openSchedule = async () => fireEvent.click(await screen.findByText('Every day at 8:00'));

/** Clicks "Save" after enough time to read a message. An earlier click is ignored. */
function saveAfterReading(): void {
  // The clock is moved five seconds ahead for this one click and restored at once, so that nothing
  // later is measured with the wrong time.
  const later = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 5000);
  fireEvent.click(screen.getByText('Save'));
  later.mockRestore();
}

test('a schedule that can’t be switched off without a connection is shown as on again', async () => {
  const record = { ...agent, triggers: [{ id: '1', type: 'schedule', config, is_active: true }] };
  let fail = () => {};
  // `getAgent` looks up this variable on each call, so the test can change the answer while the
  // page is open.
  let answer = (): Promise<unknown> => Promise.resolve(record);
  openSchedules({ getAgent: () => answer() as Promise<AgentDetail> });
  const isOn = () => screen.getByRole('switch').getAttribute('aria-checked');
  await screen.findByRole('switch');

  answer = () =>
    new Promise((_, reject) => {
      // `fail` does nothing until a request has been made, so the click has to come first. The
      // open request holds the save, which makes the state in between visible.
      fail = () => reject(new ApiError(0, ''));
    });
  fireEvent.click(screen.getByRole('switch'));
  expect(isOn()).toBe('false');
  // Set before the save fails, so that the reload after it fails as well. The switch can then only
  // return to on because the page restores it itself.
  answer = () => Promise.reject(new ApiError(0, ''));
  await act(async () => fail());
  await waitFor(() => expect(isOn()).toBe('true'));
});

test('the list shows only the beginning of a very long task', async () => {
  const long = { ...config, prompt: 'x'.repeat(20_000) };
  const triggers = [{ id: '1', type: 'schedule', config: long, is_active: true }];
  openSchedules({ getAgent: async () => ({ ...agent, triggers }) });
  // An active schedule shows its task without the word for a pause in front, so the text starts
  // with the first `x`.
  expect((await screen.findByText(/^xxx/)).textContent).toBe(`${'x'.repeat(5_000)}…`);
});

test('a task that a colleague has changed is only overwritten after a warning', async () => {
  let triggers = [{ id: '1', type: 'schedule', config, is_active: true }];
  const updateAgent = vi.fn(async (_id: string, patch: AgentPatch) => {
    // Keeps what was saved, so that the next `getAgent` returns it as the service would.
    triggers = patch.triggers as typeof triggers;
    return agent;
  });
  openSchedules({ updateAgent, getAgent: async () => ({ ...agent, triggers }) });
  await openSchedule();
  // The page must already show the old text when the colleague's version arrives, or there would
  // be no conflict.
  const rewrite = async (before: string, after: string) => {
    fireEvent.change(await screen.findByDisplayValue(before), { target: { value: 'Greet kindly' } });
    // The id changes too, as it does with a real save. The page therefore has to recognize the
    // schedule by something else.
    triggers = [{ ...triggers[0]!, id: after, config: { ...config, prompt: after } }];
    fireEvent.click(screen.getByText('Save'));
    expect(await screen.findByText(/^Changed elsewhere/)).toBeTruthy();
    expect(updateAgent).not.toHaveBeenCalled();
  };
  await rewrite('Greet', 'Greet in rhyme');
  fireEvent.click(screen.getByText('Discard'));
  expect(screen.queryByText(/^Changed elsewhere/)).toBeNull();
  // The field now holds the colleague's first text, which shows that discarding falls back to the
  // reloaded version and not to the one first opened.
  await rewrite('Greet in rhyme', 'Greet loudly');
  // The second click of a double click is ignored, since the person can't have read the warning yet.
  await act(async () => void fireEvent.click(screen.getByText('Save')));
  expect(updateAgent).not.toHaveBeenCalled();
  saveAfterReading();
  // The list has exactly one entry, so the schedule was replaced and not added a second time.
  await waitFor(() => expect(triggers.map((each) => each.config.prompt)).toEqual(['Greet kindly']));
});

test.each([
  ['a person', {}],
  ['the agent itself', { created_by: 'agent' }],
])(
  'a schedule of %s that a colleague has deleted is only saved again after a warning',
  async (_whose, by) => {
    // Schedules made by the agent are stored differently from the person's, so both kinds are
    // tested. The variable is what the service holds at the moment.
    let triggers: object[] = [{ id: '1', type: 'schedule', config, is_active: true, ...by }];
    openSchedules({
      updateAgent: async (_id: string, patch: AgentPatch) => {
        triggers = patch.triggers!;
        return agent;
      },
      getAgent: async () => ({ ...agent, triggers }),
    });
    await openSchedule();
    fireEvent.change(await screen.findByDisplayValue('Greet'), { target: { value: 'Greet kindly' } });
    triggers = [];
    fireEvent.click(screen.getByText('Save'));
    await screen.findByText(/^This schedule no longer exists/);
    // The first click only warns: the list is still as empty as the colleague left it.
    expect(triggers).toEqual([]);
    saveAfterReading();
    const back = { config: { ...config, prompt: 'Greet kindly' }, is_active: true };
    // `toMatchObject` also checks the length of the list, so the schedule comes back once. Its id
    // isn't compared.
    await waitFor(() => expect(triggers).toMatchObject([back]));
  },
);
