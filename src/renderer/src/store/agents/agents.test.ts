/*
 * Drives the agent actions against stubbed service calls and checks which agents the store holds
 * after a failed, refused or late answer. Each test fills the state first, then acts, then
 * compares. A failed toggle starts its reload without awaiting it, so those tests poll the state
 * instead of reading it once.
 */
import { expect, test } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { handleLiveEvent } from '@/store/live/live-events';
import { channel, ME } from '@/store/testing/service';
import { openWorkspace } from '@/store/testing/workspace';
import { getState, setState } from '../state';
import { updateAgentFields } from './agent-fields';
import { reloadAgents, removeAgent, toggleAgentActive } from './agents';

const nora = { id: 'nora', os_access: 'off', is_active: false, status: { state: 'idle' } } as Agent;

test('an agent shows its stored permissions even if the response to the change was lost', async () => {
  let stored = nora;
  openWorkspace({
    updateAgent: async (_: string, fields: object) => {
      stored = { ...stored, ...fields };
      throw new ApiError(0, 'timeout');
    },
    listAgents: async () => [stored],
  });
  setState({ agents: [nora] });
  await expect(updateAgentFields('nora', { os_access: 'control' })).rejects.toThrow('timeout');
  await expect.poll(() => getState().agents[0]?.os_access).toBe('control');
  await expect(toggleAgentActive('nora', true)).rejects.toThrow('timeout');
  // The failed toggle first puts back `is_active: false`. The value turns true when the reload
  // brings the record that the stub stored before it threw.
  await expect.poll(() => getState().agents[0]?.is_active).toBe(true);
});

test('deleting an agent succeeds if the service no longer has it', async () => {
  openWorkspace({
    deleteAgent: async () => {
      // `throwUnlessGone` lets this 404 pass, so `removeAgent` goes on to remove the agent
      // locally.
      throw new ApiError(404, 'Not Found');
    },
  });
  setState({ agents: [nora] });
  await removeAgent('nora');
  expect(getState().agents).toEqual([]);
});

test('an agent is shown as active if the service refuses to switch it off and on again', async () => {
  const on = { ...nora, is_active: true };
  openWorkspace({
    updateAgent: async () => {
      throw new ApiError(403, 'No');
    },
    listAgents: async () => [on],
  });
  setState({ agents: [on] });
  // Both calls start before either fails. The first remembers true, but the second remembers
  // false, which the first had just set and the service refused. Rolling back to false would be
  // wrong, so the reload has to settle it.
  await Promise.allSettled([toggleAgentActive('nora', false), toggleAgentActive('nora', true)]);
  await expect.poll(() => getState().agents[0]?.is_active).toBe(true);
});

test('reloading the agents keeps the changes that arrived during the request', async () => {
  const on = { ...nora, is_active: true };
  const off = { ...on, is_active: false };
  let answer = (_agents: Agent[]) => {};
  openWorkspace(
    {
      listAgents: () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
    },
    { agents: [{ ...on, id: 'switched' }] },
  );
  // The request is sent synchronously, so `answer` is already the promise's resolver and the
  // events below arrive while the load is pending.
  const reloaded = reloadAgents();
  for (const is_active of [false, true]) {
    handleLiveEvent({ type: 'agent.updated', data: { agent_id: 'switched', is_active } });
  }
  handleLiveEvent({ type: 'agent.updated', data: { agent_id: 'nora', is_active: false } });
  handleLiveEvent({ type: 'agent.created', data: { ...on, id: 'brief' } });
  for (const agent_id of ['brief', 'mats']) handleLiveEvent({ type: 'agent.deleted', data: { agent_id } });
  answer([
    { ...off, id: 'switched' },
    on,
    { ...on, id: 'brief' },
    { ...on, id: 'mats' },
    { ...on, id: 'otto' },
  ]);
  await reloaded;
  // The changes are replayed over the answer: `switched` ends active although the answer has it
  // off, `nora` is off although the store didn't know it yet, and `brief` and `mats` stay deleted.
  // `otto` had no event and comes straight from the answer.
  expect(getState().agents.map(({ id, is_active, status }) => [id, is_active, status.state])).toEqual([
    ['switched', true, 'idle'],
    ['nora', false, 'sleeping'],
    ['otto', true, 'idle'],
  ]);
});

test('an agent’s conversation stays open if the reloaded list of agents lacks the agent', async () => {
  const members = [
    { type: 'user' as const, id: ME },
    { type: 'agent' as const, id: 'nora' },
  ];
  const talk = channel('talk', { kind: 'dm', members });
  openWorkspace(
    { listAgents: async () => [] },
    { agents: [nora], channels: [channel('general'), talk], activeChannelId: 'talk' },
  );
  // A load replaces the list of agents and leaves channels alone, unlike `removeAgentLocally`.
  await reloadAgents();
  expect(getState()).toMatchObject({ activeChannelId: 'talk', channels: [{ id: 'general' }, { members }] });
});
