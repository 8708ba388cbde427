// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { SetupAction } from '@/lib/records/setup';
import { setLanguage } from '@/lib/texts/translate';
import { setState } from '@/store/state';
import { setupActionFacts } from './card-facts';
import { setupActionDoneText, setupCardState } from './card-state';
import { setupSteps } from './checklist-steps';
import { runSetupAction } from './run-action';
import './texts';

/**
 * The handlers that `runSetupAction` calls, shared by the tests and reset before each one.
 */
const ops = {
  decide: vi.fn(),
  complete: vi.fn(),
  openFlow: vi.fn(),
  snapshot: vi.fn(),
  apply: vi.fn(),
};
/**
 * Builds a pending action that connects the mail module. The given fields replace whole values:
 * new `params` aren't merged with the default ones.
 */
const action = (fields: Partial<SetupAction>): SetupAction => ({
  kind: 'setup_action',
  type: 'connect_module',
  state: 'pending',
  params: { module: 'mail' },
  ...fields,
});
const run = (fields: Partial<SetupAction> = {}) => runSetupAction(ops, 'm1', action(fields), null);
/**
 * An answer that leaves the action pending, which means that accepting it wasn't enough and its
 * screen has to open.
 */
const pending = { action: { state: 'pending' } };

beforeEach(() => {
  setLanguage('en');
  // The reset also removes answers that a test has set. `decide` gets its own answer after the
  // loop, which would otherwise overwrite it with an empty object.
  for (const call of Object.values(ops)) call.mockReset().mockResolvedValue({});
  ops.decide.mockResolvedValue(pending);
});

// Three reasons to open no screen: the type is handled by the service although the answer says
// pending, the answer has null for `open`, or the action is already done.
test.each([
  ['the service does by itself', { type: 'create_agent' }, pending],
  ['needs no screen', {}, { ...pending, open: null }],
  ['is already done', {}, { action: { state: 'done' } }],
])('a setup step that %s opens no screen', async (_, fields, answer) => {
  ops.decide.mockResolvedValue(answer);
  expect(await run(fields)).toEqual({ kind: 'decided' });
  expect(ops.openFlow).not.toHaveBeenCalled();
});

test('a step with an unknown state opens its screen', async () => {
  // “queued” stands for a state that this code doesn't know. It must not pass for done, or the
  // person would never see the screen.
  ops.decide.mockResolvedValue({ action: { state: 'queued' } });
  await run();
  expect(ops.openFlow).toHaveBeenCalled();
});

test('closing a screen too early shows a hint, and doesn’t report the step as completed', async () => {
  // The status of the module becomes the last part of the hint's key. `sent` is false because the
  // local check failed before anything was reported.
  ops.snapshot.mockResolvedValue({ moduleStatus: 'not_activated' });
  expect(await run()).toEqual({ kind: 'not_done', hint: 'setupCard.notDone.not_activated', sent: false });
  expect(ops.openFlow).toHaveBeenCalledWith({ screen: 'module_connect', module: 'mail', org_id: null });
  expect(ops.complete).not.toHaveBeenCalled();
});

test('a step that can’t be checked here is checked by the service, which may refuse it', async () => {
  // Without a snapshot, nothing can be ruled out locally, so the step is reported and the service
  // decides. The first run is accepted by the default answer of `complete`; the second is refused
  // with 409.
  ops.snapshot.mockRejectedValue(new Error('offline'));
  expect(await run()).toEqual({ kind: 'decided' });
  const detail = { code: 'not_verified', status: 'agent_missing', action: { state: 'pending' } };
  ops.complete.mockRejectedValue(new ApiError(409, '', '', detail));
  expect(await run()).toEqual({ kind: 'not_done', hint: 'setupCard.notDone.agent_missing', sent: true });
  // The refusal carries the current action, which has to reach the card as well as the hint.
  expect(ops.apply).toHaveBeenLastCalledWith({ state: 'pending' });
});

test('a step isn’t completed after the person has switched to another organisation', async () => {
  // The switch happens while the screen is open. Afterwards, neither the check nor the report may
  // run, because both would concern the wrong organisation.
  ops.openFlow.mockImplementation(async () => setState({ contextOrgId: 'other' }));
  expect(await run()).toEqual({ kind: 'decided' });
  expect([ops.snapshot, ops.complete].map((call) => call.mock.calls.length)).toEqual([0, 0]);
});

test('a card for another person can’t be decided, and a replaced one says so', () => {
  expect(setupCardState(action({}), false)).toMatchObject({ kind: 'pending', actionable: false });
  // The state alone reads as dismissed; only the flag in the result tells that another action took
  // its place.
  const replaced = action({ state: 'dismissed', result: { replaced: true } });
  expect(setupCardState(replaced, true).status).toBe('setupCard.state.replaced');
});

test('a channel that was proposed with its # is reported without a second one', () => {
  const done = action({ type: 'create_channel', state: 'done', params: { name: '#fairs' } });
  expect(setupActionDoneText(done)?.name).toBe('fairs');
});

test('the facts on a card use display names, and leave out unknown changes', () => {
  // Upper case makes it visible that a module's name went through the lookup. Only “ida” is a
  // known agent.
  const names = {
    module: (id: string) => id.toUpperCase(),
    runtime: (id: string) => id,
    agent: (id: string) => (id === 'ida' ? 'Ida' : undefined),
  };
  const valuesOf = (fields: Partial<SetupAction>) =>
    setupActionFacts(action(fields), names).map(({ value }) => value);
  // The module occurs twice, in `modules` and in `events`, and gives two facts. The channels come
  // with and without a #, and each must end up with exactly one.
  const params = { modules: ['mail'], channels: ['post', '#fairs', 'shop'], events: [{ module: 'mail' }] };
  expect(valuesOf({ type: 'create_agent', params })).toEqual([
    'zavi',
    'MAIL',
    'MAIL',
    '#post, #fairs and #shop',
  ]);
  // The second change has an unknown `op` and must vanish without affecting the first. In the
  // params below, `agent_id` leads to nobody, so the name comes from `agent`.
  const changes = [{ op: 'block_tool', tool: 'send', module: 'mail' }, { op: 'newer' }];
  expect(valuesOf({ type: 'change_agent', params: { agent_id: 'gone', agent: 'ida', changes } })).toEqual([
    'Ida',
    'send (MAIL)',
  ]);
});

test('the steps of the checklist and their state depend on the workspace', () => {
  // Holds just a few fields, hence the cast. The guide alone doesn't complete the agent step, nor
  // does this one channel complete the channel step.
  const workspace = {
    agents: [{ kind: 'guide' }],
    channels: [{ kind: 'channel', name: 'Allgemein' }],
    humans: [{}],
    contextOrgId: null,
  } as unknown as Parameters<typeof setupSteps>[0];
  // The first unfinished step is “next” and a later one “open”. Without an organisation, there are
  // no steps for the team or privacy.
  expect(setupSteps(workspace, { module: true, privacy: null })).toEqual([
    { id: 'agent', state: 'next' },
    { id: 'module', state: 'done' },
    { id: 'channel', state: 'open' },
  ]);
  // A module lookup of null leaves its step out, while false for privacy keeps that step in the
  // list.
  const inOrg = setupSteps({ ...workspace, contextOrgId: 'org' }, { module: null, privacy: false });
  expect(inOrg.map(({ id }) => id)).toEqual(['agent', 'channel', 'team', 'privacy']);
});
