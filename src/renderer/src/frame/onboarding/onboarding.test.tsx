// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { setLanguage } from '@/lib/texts/translate';
import { openColumnForm } from '@/store/place/column-form';
import { preventAutoFocus } from '@/store/place/focus';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { OnboardingCard } from './onboarding-card';
import { changeOnboarding, onboardingStorageKey } from './onboarding-state';
import {
  companyMailDomain,
  nextOnboardingStep,
  onboardingActive,
  parseOnboardingState,
  previousOnboardingStep,
} from './steps';

// Providers are matched by their name up to the dot, so "web.de" is private while "webwerk.de" is
// a company. "sky.com" is matched as a whole, which leaves "sky.example" a company. Upper case is
// lowered first, and an address without an @ gives an empty string.
test.each([
  ['karla@Lampenhaus.example', 'lampenhaus.example'],
  ['karla@gmail.com', ''],
  ['karla@web.de', ''],
  ['karla@webwerk.de', 'webwerk.de'],
  ['karla@sky.com', ''],
  ['karla@sky.example', 'sky.example'],
  ['karla', ''],
])('the address %s suggests the company "%s"', (email, company) => {
  expect(companyMailDomain(email)).toBe(company);
});

// "mail" lists three modules and "own" lists none, so the step after "cat" differs between them.
test('a task without modules skips the module step forwards and backwards', () => {
  expect(nextOnboardingStep({ step: 'cat', task: 'mail' })).toBe('module');
  expect(nextOnboardingStep({ step: 'cat', task: 'own' })).toBe('first');
  expect(previousOnboardingStep({ step: 'first', task: 'own' })).toBe('cat');
  expect(nextOnboardingStep({ step: 'first', task: 'own' })).toBe('done');
});

test('the onboarding begins only without agents, and never again once it is done', () => {
  // Text that isn't JSON and a step that isn't text both parse to null, so the number of agents
  // decides in these two cases.
  expect(onboardingActive(parseOnboardingState('not json'), 0)).toBe(true);
  expect(onboardingActive(parseOnboardingState('{"step":1}'), 2)).toBe(false);
  // A stored state outweighs the number of agents. Otherwise the onboarding would end as soon as
  // its own agent exists.
  expect(onboardingActive({ step: 'module' }, 2)).toBe(true);
  expect(onboardingActive({ step: 'done' }, 0)).toBe(false);
});

const createAgent = vi.fn();
const updateAgent = vi.fn(async () => ({}));
beforeEach(() => {
  setLanguage('en');
  createAgent.mockReset();
  setApi({ createAgent, listAgents: async () => [] } as unknown as ApiClient);
  const profile = { user: { id: 'karla', email: 'karla@web.de' } } as never;
  // The storage key is built from this user and context. The stored progress isn't cleared between
  // tests, so each test that renders the card uses its own pair of person and context.
  setState({ ...INITIAL_APP_STATE, phase: 'ready', loading: false, contextOrgId: 'org', profile });
});
afterEach(() => {
  cleanup();
  setApi(undefined);
});

test('going back and confirming again updates the agent instead of creating a second one', async () => {
  changeOnboarding(onboardingStorageKey('karla', 'org'), { step: 'cat', task: 'mail', name: 'Mila' });
  const made = { id: 'a1', status: { state: 'idle' } };
  // The first call finds no agent and later ones find `a1`, until an empty answer is queued
  // further down.
  const listAgents = vi.fn(async () => [made]).mockResolvedValueOnce([]);
  setApi({ createAgent, updateAgent, listAgents } as unknown as ApiClient);
  // The first creation fails and the following ones succeed.
  createAgent.mockRejectedValueOnce(new Error('refused')).mockResolvedValue(made);
  render(<OnboardingCard />);
  const create = async () => fireEvent.click(await screen.findByText('Create Mila'));
  await create();
  // The button is disabled while the request runs, and a click during that time would do nothing.
  // So the test waits for the failure to release it.
  await waitFor(() => expect((screen.getByText('Create Mila') as HTMLButtonElement).disabled).toBe(false));
  await create();
  await screen.findByText('Mila needs a module');
  fireEvent.click(screen.getByText('Back'));
  await create();
  await screen.findByText('Mila needs a module');
  // Nothing was edited before confirming again, so the existing agent needs no update.
  expect(updateAgent).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('Back'));
  fireEvent.change(await screen.findByLabelText('Name'), { target: { value: 'Fritz' } });
  fireEvent.click(screen.getByText('Create Fritz'));
  await screen.findByText('Fritz needs a module');
  const fritz = expect.objectContaining({ name: 'Fritz', slug: 'fritz' });
  expect(updateAgent).toHaveBeenCalledWith('a1', fritz, undefined);
  // The two calls are the refused one and its repetition. The renaming went through `updateAgent`.
  expect(createAgent).toHaveBeenCalledTimes(2);
  // If the agent has been deleted elsewhere in the meantime, a new one is created.
  fireEvent.click(screen.getByText('Back'));
  listAgents.mockResolvedValueOnce([]);
  fireEvent.click(await screen.findByText('Create Fritz'));
  await screen.findByText('Fritz needs a module');
  expect(createAgent).toHaveBeenCalledTimes(3);
});

test('an agent is found after a reload although the response to its creation got lost', async () => {
  const made: unknown[] = [];
  createAgent.mockImplementationOnce(async (agent) => {
    // Records the agent before throwing, as if the service had created it and the answer had got
    // lost. The copied fields let the second pass recognise it in the list.
    made.push({ id: 'a1', status: { state: 'idle' }, ...agent });
    throw new Error('lost');
  });
  setApi({ createAgent, listAgents: async () => made } as unknown as ApiClient);
  setState({ contextOrgId: 'nord' });
  changeOnboarding(onboardingStorageKey('karla', 'nord'), { step: 'cat', task: 'mail', name: 'Mila' });
  // The first pass loses the response. Unmounting and rendering again then stands for the reload,
  // and the second pass must reach the module step with the agent from the list.
  for (const last of [false, true]) {
    render(<OnboardingCard />);
    fireEvent.click(await screen.findByText('Create Mila'));
    if (last) await screen.findByText('Mila needs a module');
    else await waitFor(() => expect(made).toHaveLength(1));
    cleanup();
  }
  expect(createAgent).toHaveBeenCalledTimes(1);
});

test('after the place in which the person was writing has disappeared, only the second step takes the focus', () => {
  const profile = { user: { id: 'lena', email: 'lena@lampenhaus.example' } } as never;
  // Without an organisation the card begins with `OrgStep`. The company address preselects the
  // team, so a text field is there that would normally take the focus.
  setState({ contextOrgId: null, profile });
  preventAutoFocus();
  render(<OnboardingCard />);
  screen.getByRole('textbox', { name: 'Organization name' });
  expect(document.activeElement).toBe(document.body);
  fireEvent.click(screen.getByRole('radio', { name: /^For me/ }));
  // Choosing "me" involves no request, so the next step is already there after the click and the
  // test needn't wait.
  fireEvent.click(screen.getByText('Next'));
  expect(document.activeElement?.textContent).toContain('Inbox');
});

test('creating an organisation marks its question as answered in the personal context', async () => {
  // The new workspace can't load in this test, which logs errors. The organisation is created anyway.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Returns the id "new", which the last check uses to look for progress under the new
  // organisation's key.
  const createOrg = vi.fn(async () => ({ id: 'new', name: 'Lampenhaus' }));
  setApi({ createOrg, listOrgs: async () => [] } as unknown as ApiClient);
  setState({ contextOrgId: null });
  render(<OnboardingCard />);
  fireEvent.click(screen.getByRole('radio', { name: /^With my team/ }));
  fireEvent.change(screen.getByLabelText('Organization name'), { target: { value: 'Lampenhaus' } });
  // A form with unsaved edits may be open beside the onboarding.
  const ask = vi.fn<(go: () => void) => void>();
  // With unsaved edits in the form, `leaveColumnForm` hands its action to `ask` instead of running
  // it, so no organisation may be created yet.
  const end = openColumnForm({ hasEdits: () => true, ask });
  fireEvent.click(screen.getByText('Next'));
  expect(createOrg).not.toHaveBeenCalled();
  // Runs the action that was handed over, as if the person had agreed to leave the form.
  ask.mock.lastCall![0]();
  end();
  const personal = onboardingStorageKey('karla', null);
  await waitFor(() => expect(localStorage.getItem(personal)).toContain('"orgDone":true'));
  // The answer belongs to the context in which the question was asked, so the new organisation's
  // progress must stay untouched.
  expect(localStorage.getItem(onboardingStorageKey('karla', 'new'))).toBeNull();
});
