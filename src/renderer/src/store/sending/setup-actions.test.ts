// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { SetupAction } from '@/lib/records/setup';
import { setupActionEffects } from '@/rules/setup-effects';
import { runSetupFollowUps } from '@/store/session/setup-follow-ups';
import { message, openWorkspace } from '@/store/testing/workspace';
import { getState, setState } from '../state';
import {
  dismissSetupAction,
  mergeSetupAction,
  patchSetupAction,
  setupActionComplete,
  setupActionEdits,
  setupActionFinished,
  setupActionSide,
} from './setup-actions';

/**
 * `fields` is spread last, so a test can replace the pending state. No `side` is set, so the type
 * alone decides who carries the action out.
 */
const action = (type: string, fields: Partial<SetupAction> = {}): SetupAction => ({
  kind: 'setup_action',
  type,
  state: 'pending',
  ...fields,
});

test('only fields that differ from the proposal are sent', () => {
  const proposal = action('create_agent', { params: { name: 'Ada', job: 'Post ' } });
  // Both sides are trimmed before the comparison, so ' Ada ' equals 'Ada' and 'Post' equals 'Post
  // '. `voice` isn't among the editable fields of `create_agent` and is dropped before it is
  // compared.
  expect(setupActionEdits(proposal, { name: ' Ada ', job: 'Post', voice: 'x' })).toBeNull();
  // `instructions` is missing from the proposal and counts as empty text, so 'Kurz' is a change.
  // `job` wasn't entered, so it is left out rather than sent as cleared.
  expect(setupActionEdits(proposal, { name: 'Eva', instructions: 'Kurz' })).toEqual({
    name: 'Eva',
    instructions: 'Kurz',
  });
  // A list on the action itself replaces the default one for its type, even if it is empty.
  expect(setupActionEdits(action('create_agent', { editable: [] }), { name: 'Eva' })).toBeNull();
});

// With nothing entered, the proposed name 'Ada' counts. Entered blanks don't fall back to it,
// because only null or undefined does. `connect_module` isn't a server-side type, so it needs no
// name.
test.each<[string, Record<string, string>, boolean]>([
  ['create_agent', {}, true],
  ['create_agent', { name: '  ' }, false],
  ['create_channel', { name: 'neu' }, true],
  ['connect_module', { name: '' }, true],
])('%s with %o can be accepted: %s', (type, entered, complete) => {
  expect(setupActionComplete(action(type, { params: { name: 'Ada' } }), entered)).toBe(complete);
});

test('the service or the page carries out an action, depending on its type, and it ends only once', () => {
  // 'toString' is inherited by plain objects. It would be found in the table of server-side types
  // if the lookup didn't check for own properties.
  expect(['create_org', 'connect_module', 'toString'].map((type) => setupActionSide(action(type)))).toEqual([
    'server',
    'client',
    'client',
  ]);
  const states = ['pending', 'done', 'dismissed'].map((state) => action('create_org', { state }));
  // Each row is a next state and each column a previous one. Only the step from pending to a final
  // state counts, so going from done to dismissed gives false.
  const finished = states.map((next) => states.map((previous) => setupActionFinished(previous, next)));
  expect(finished).toEqual([
    [false, false, false],
    [true, false, false],
    [true, false, false],
  ]);
  // In a patch, null is a value and overwrites the field, while undefined leaves it as it was.
  expect(mergeSetupAction(states[0]!, { open: null, title: undefined })).toEqual({
    ...states[0],
    open: null,
  });
});

test('the page switches to a new organisation, unless the service says otherwise', () => {
  const done = (result: Record<string, unknown>) =>
    setupActionEffects(null, action('create_org', { state: 'done', result }));
  const reload = { kind: 'reload_orgs' };
  expect(done({ org_id: 'o' })).toEqual([reload, { kind: 'switch_org', orgId: 'o' }]);
  expect(done({ org_id: 'o', switch_context: false })).toEqual([reload]);
  expect(done({})).toEqual([reload]);
  // The action had already ended before this update, so its effects must not run a second time.
  const same = action('create_agent', { state: 'done' });
  expect(setupActionEffects(same, same)).toEqual([]);
});

test('a switch of the organisation replaces the other reloads', async () => {
  const listAgents = vi.fn(async () => []);
  const listOrgs = vi.fn(async () => []);
  openWorkspace({ listAgents, listOrgs }, { contextOrgId: 'o' });
  await runSetupFollowUps([{ kind: 'reload_agents' }, { kind: 'switch_org', orgId: 'o' }]);
  expect([listAgents, listOrgs].map((load) => load.mock.calls.length)).toEqual([0, 1]);
  // Without a switch, the same effect does load the agents, so the zero above comes from the
  // switch.
  await runSetupFollowUps([{ kind: 'reload_agents' }]);
  expect(listAgents).toHaveBeenCalledOnce();
});

test('a refusal updates the card with the current state of the action', async () => {
  const apply = vi.fn();
  const refused = (code: string) =>
    dismissSetupAction(
      {
        apply,
        decide: async () => {
          throw new ApiError(409, 'Nein', '/x', { code, field: 'name', action: { state: 'done' } });
        },
      },
      'm',
    );
  expect(await refused('already_decided')).toEqual({ kind: 'decided' });
  // Other codes keep their details, so that the card can point to the field concerned.
  expect(await refused('invalid_params')).toEqual({
    kind: 'error',
    code: 'invalid_params',
    message: 'Nein',
    field: 'name',
    status: 409,
  });
  // The state in the error's details is applied before the code is examined, so this also happens
  // for `already_decided`.
  expect(apply).toHaveBeenCalledWith({ state: 'done' });
});

test('a late response that an action has begun doesn’t undo its end', () => {
  openWorkspace();
  const meta = { ...action('create_channel', { state: 'done' }) };
  const card = message({ author: { type: 'agent', id: 'zavi' }, meta });
  setState({ lists: { general: { items: [card] } as never } });
  // Reads the state anew each time, because a patch builds a new message and leaves `card`
  // unchanged.
  const shown = () => getState().lists.general!.items[0]!.meta?.state;
  // 'running' isn't final but 'done' is, so the whole patch is ignored.
  patchSetupAction('general', card.id, { state: 'running' });
  expect(shown()).toBe('done');
  // Only a step back to an unfinished state is blocked. One final state may still replace another.
  patchSetupAction('general', card.id, { state: 'failed' });
  expect(shown()).toBe('failed');
});
