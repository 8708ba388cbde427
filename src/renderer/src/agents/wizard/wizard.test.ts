// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { setLanguage } from '@/lib/texts/translate';
import { getState, setApi, setState } from '@/store/state';
import {
  type Creation,
  createAgentFromWizard,
  deleteCreatedAgent,
  showNewAgent,
  switchOnModules,
} from './create-agent';
import { draftFrom, nameProblem, newAgentOf, WIZARD_DEFAULTS } from './draft';
import './texts';

/**
 * The level is set explicitly because optional settings are left out of the request otherwise. It
 * arrives as `os_access: 'view'`.
 */
const draft = { ...WIZARD_DEFAULTS, name: 'Support Bot', level: 'view' as const };
const setup = { actionId: 'm1', channelId: 'dm' };
const api = {
  createAgent: vi.fn(),
  updateAgent: vi.fn(),
  decideSetupAction: vi.fn(),
  getSetupAction: vi.fn(),
  getConnections: vi.fn(),
  updateConnections: vi.fn(),
  listAgents: vi.fn(),
  deleteAgent: vi.fn(),
};

beforeEach(() => {
  setLanguage('en');
  // The reset also drops rejections and queued answers of the previous test. Afterwards each call
  // resolves to an empty object, so a test only prepares the answers that matter to it.
  for (const call of Object.values(api)) call.mockReset().mockResolvedValue({});
  setApi(api as unknown as ApiClient);
});

/**
 * The code is given to the error and repeated in its body, where `more` can add the action that
 * was decided.
 */
const refusal = (code: string, more = {}) => new ApiError(409, code, '', { code, ...more });

test('a retry completes the agent that the failed attempt has created', async () => {
  const creation: Creation = {};
  // The error names an agent, so the attempt failed after the agent had come into being. The retry
  // has to learn this from `creation`, the one object that both calls share.
  const half = Object.assign(new ApiError(500, 'later'), { createdAgentId: 'a1' });
  api.createAgent.mockRejectedValueOnce(half);
  await expect(createAgentFromWizard(draft, creation, undefined)).rejects.toBe(half);
  expect(await createAgentFromWizard(draft, creation, undefined)).toBe('a1');
  expect(api.createAgent).toHaveBeenCalledTimes(1);
  // The second attempt updates a1 with the draft instead of creating an agent again, so edits made
  // between the attempts aren't lost.
  expect(api.updateAgent).toHaveBeenCalledWith('a1', expect.objectContaining({ os_access: 'view' }));
});

test('a retry finds the agent of an attempt whose response got lost, and creates no other', async () => {
  // This agent has the same name but existed before the attempt, so the retry must not mistake it
  // for the new one.
  setState({ agents: [{ id: 'old', name: 'Support Bot' } as Agent] });
  const creation: Creation = {};
  api.createAgent.mockRejectedValueOnce(new ApiError(0, 'lost'));
  await expect(createAgentFromWizard(draft, creation, undefined)).rejects.toThrow('lost');
  api.listAgents.mockResolvedValue(['old', 'made'].map((id) => ({ id, name: 'Support Bot' })));
  // Both listed agents are called Support Bot, and 'old' was known already, which leaves 'made'.
  // The draft has been renamed in the meantime, so the search has to use the name from the failed
  // attempt.
  expect(await createAgentFromWizard({ ...draft, name: 'Other' }, creation, undefined)).toBe('made');
  expect(api.createAgent).toHaveBeenCalledTimes(1);
});

test('discarding deletes the new agent, not one with its name in the organisation that is open now', async () => {
  setState({ agents: [], contextOrgId: 'here' });
  const creation: Creation = {};
  api.createAgent.mockRejectedValueOnce(new ApiError(0, 'lost'));
  await expect(createAgentFromWizard(draft, creation, undefined)).rejects.toThrow('lost');
  setState({ contextOrgId: 'elsewhere' });
  const ids: Record<string, string> = { here: 'made', elsewhere: 'theirs' };
  // The default is evaluated at each call. A listing that doesn't name the organisation would
  // therefore get 'theirs' after the switch, and the wrong agent would be deleted.
  api.listAgents.mockImplementation(async (org = getState().contextOrgId) => [
    { id: ids[org], name: 'Support Bot' },
  ]);
  await deleteCreatedAgent(creation);
  // Comparing the whole list of calls proves that there was a single deletion, and that it named
  // the organisation in which the creation began.
  expect(api.deleteAgent.mock.calls).toEqual([['made', 'here']]);
});

test('a retry uses the agent that the guide was still creating, and creates no other', async () => {
  const creation: Creation = {};
  // Accepting the suggestion only reports that it is running, so there is no agent id yet and the
  // attempt fails.
  api.decideSetupAction.mockResolvedValueOnce({ action: { state: 'running' } });
  await expect(createAgentFromWizard(draft, creation, setup)).rejects.toThrow('still creating the agent');
  // On the retry the decision is refused without an action in the body. The action is then
  // fetched, and its result supplies a2.
  api.decideSetupAction.mockRejectedValue(refusal('already_decided'));
  api.getSetupAction.mockResolvedValue({ action: { state: 'done', result: { agent_id: 'a2' } } });
  expect(await createAgentFromWizard(draft, creation, setup)).toBe('a2');
  expect(api.createAgent).not.toHaveBeenCalled();
});

test('a decided action isn’t requested again if the refusal already contains it', async () => {
  const action = { state: 'done', result: { agent_id: 'a3' } };
  // Here the refusal carries the finished action, so a3 can be read from it directly.
  api.decideSetupAction.mockRejectedValue(refusal('already_decided', { action }));
  expect(await createAgentFromWizard(draft, {}, setup)).toBe('a3');
  expect(api.getSetupAction).not.toHaveBeenCalled();
});

// In these three cases the suggestion can't yield an agent any more: it was dismissed for another,
// it failed, or it no longer exists. Each must lead to an ordinary creation instead of an error.
test.each([
  [
    'replaced by another',
    () => refusal('already_decided', { action: { state: 'dismissed', result: { replaced: true } } }),
  ],
  ['accepted but failed', () => refusal('already_decided', { action: { state: 'failed' } })],
  ['deleted', () => new ApiError(404, 'not_found')],
])('the agent is created without the guide if its suggestion was %s', async (_, gone) => {
  api.decideSetupAction.mockRejectedValue(gone());
  api.createAgent.mockResolvedValue({ id: 'a4' });
  expect(await createAgentFromWizard(draft, {}, setup)).toBe('a4');
  expect(api.createAgent).toHaveBeenCalledWith(expect.objectContaining({ name: 'Support Bot' }));
});

test('modules that can’t be enabled are returned', async () => {
  // The agent has connections for mail and shop but none for code, so code is the one reported
  // back.
  api.getConnections.mockResolvedValue({ modules: [{ module_name: 'mail' }, { module_name: 'shop' }] });
  expect(await switchOnModules('a', ['mail', 'code'])).toEqual(['code']);
  // If saving fails, the call doesn't throw. It returns the requested modules, which the wizard
  // can then name in a message.
  api.updateConnections.mockRejectedValue(new ApiError(500, ''));
  expect(await switchOnModules('a', ['mail'])).toEqual(['mail']);
});

test('an edited suggestion keeps the fields, events and blocked tools that the guide has set', async () => {
  const suggested = { name: 'Greta', runtime: 'codex', color: '#c8687f', modules: ['mail'] };
  expect(draftFrom(suggested)).toMatchObject(suggested);
  const mail = { module_name: 'mail', enabled: true, polling: [], tools: [{ name: 'send', blocked: true }] };
  const events = [{ event_type: 'new', subscribed: true }];
  // Shop starts out enabled and with a blocked tool, both copied from mail, so the test can show
  // that they are cleared.
  const shop = { ...mail, module_name: 'shop', events: [] };
  api.getConnections.mockResolvedValue({ modules: [{ ...mail, events }, shop] });
  // The last argument says that the agent stems from a suggestion of the guide; `useCreate` passes
  // true if there is a setup.
  await switchOnModules('a', ['mail'], true);
  // What is sent for a module that wasn't selected. Mail, which was, keeps its subscribed event
  // and its blocked tool, reduced to their names.
  const off = { enabled: false, events: [], polling: [], blocked_tools: [] };
  expect(api.updateConnections).toHaveBeenCalledWith('a', {
    modules: [
      { ...off, module_name: 'mail', enabled: true, events: ['new'], blocked_tools: ['send'] },
      { ...off, module_name: 'shop' },
    ],
  });
});

test('a new agent isn’t listed in another organisation that the person has switched to', async () => {
  // With the listing failing, the entry has to be built from the draft, hence the slug
  // 'support-bot' below.
  api.listAgents.mockRejectedValue(new ApiError(500, ''));
  setState({ agents: [], contextOrgId: 'other' });
  // The agent was created outside any organisation while 'other' is open, so the list stays empty.
  // The second call matches the open one.
  await showNewAgent('a', draft, null);
  expect(getState().agents).toEqual([]);
  await showNewAgent('a', draft, 'other');
  expect(getState().agents).toMatchObject([{ id: 'a', slug: 'support-bot' }]);
});

test('a name must have letters that a mention can contain, and must not be taken', () => {
  const agents = [{ id: 'a1', slug: 'Support-Bot' }] as Agent[];
  expect(nameProblem(' … ', agents)).toBe('empty');
  // The name becomes a slug and is compared regardless of case, so it collides with 'Support-Bot'.
  // Passing a1 exempts that agent from the comparison, which lets it keep its own name.
  expect(nameProblem('Support Bot', agents)).toBe('taken');
  expect(nameProblem('Support Bot', agents, 'a1')).toBeNull();
});

test('optional settings are only sent if the person has chosen them', () => {
  const plain = newAgentOf(draftFrom({ name: 'Ida' }));
  expect(plain).not.toHaveProperty('os_access');
  expect(plain).not.toHaveProperty('environment_access');
  expect(plain).not.toHaveProperty('triggers');
  const full = {
    ...draft,
    runtime: 'codex' as const,
    workshop: false,
    hasSchedule: true,
    freq: 'weekly' as const,
  };
  // An explicit false is sent, unlike a setting that was never chosen. The weekly schedule without
  // further choices becomes Mondays at 08:00, with a default prompt.
  expect(newAgentOf(full)).toMatchObject({
    environment_access: false,
    triggers: [{ type: 'schedule', config: { cron: '0 8 * * 1', prompt: 'Do your job.' } }],
  });
});
