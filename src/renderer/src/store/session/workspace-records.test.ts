// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import type { McpServer } from '@/lib/records/mcp-servers';
import type { Org } from '@/lib/records/people';
import { getStopRequests } from '@/lib/stop-requests';
import { reloadAgents, requestAgentStop, toggleAgentActive } from '@/store/agents/agents';
import { loadMcpServers, upsertMcpServer } from '@/store/agents/mcp-servers';
import { loadModuleRegistry, registerModuleNames } from '@/store/agents/modules';
import { loadCodexStatus } from '@/store/agents/runtimes';
import { handleLiveEvent } from '@/store/live/live-events';
import { AGENT } from '@/store/testing/service';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { counters, getState } from '../state';
import { createOrganization, switchContext } from './orgs';

/**
 * Rejects like a request that the service answers with an error.
 */
const down = async () => {
  throw new ApiError(500, 'down');
};

test('reloading the agents doesn’t undo live events that arrive during the request', async () => {
  let answer = (_agents: Agent[]) => {};
  const working = { status: { state: 'working' } } as const;
  openWorkspace(
    { listAgents: () => new Promise((resolve) => (answer = resolve)) },
    { agents: [agent(AGENT, working), agent('gone'), agent('same')] },
  );
  const reload = reloadAgents();
  handleLiveEvent({ type: 'agent.status', data: { agent_id: AGENT, state: 'idle' } });
  handleLiveEvent({ type: 'agent.deleted', data: { agent_id: 'gone' } });
  handleLiveEvent({ type: 'agent.created', data: agent('new') });
  // The response was put together before the events, so it still lists `gone`, shows the first
  // agent as working and lacks `new`.
  answer([agent(AGENT, { ...working, job: 'Post' }), agent('gone'), agent('same', { is_active: false })]);
  await reload;
  // Response and events are merged. The first agent takes its job from the response but stays idle
  // as the event said, `gone` stays deleted, and `new` is kept although the response lacks it. No
  // event concerned `same`, so the response applies: it is inactive and shown as sleeping.
  expect(getState().agents.map(({ id, job, status }) => [id, job, status.state])).toEqual([
    [AGENT, 'Post', 'idle'],
    ['same', undefined, 'sleeping'],
    ['new', undefined, 'idle'],
  ]);
});

test('if switching off or stopping an agent fails, the agent is shown as before', async () => {
  // The list can't be loaded either, so the earlier state has to be restored from what the page
  // itself remembers.
  openWorkspace({ updateAgent: down, stopAgent: down, listAgents: down }, { agents: [agent(AGENT)] });
  const toggle = toggleAgentActive(AGENT, false);
  // Checked before the request is awaited: the change is shown at once and taken back only when
  // the request fails.
  expect(getState().agents[0]).toMatchObject({ is_active: false, status: { state: 'sleeping' } });
  await expect(toggle).rejects.toThrow('down');
  expect(getState().agents[0]).toMatchObject({ is_active: true, status: { state: 'idle' } });
  const stop = requestAgentStop(AGENT);
  expect(getStopRequests().has(AGENT)).toBe(true);
  await expect(stop).rejects.toThrow('down');
  expect(getStopRequests().has(AGENT)).toBe(false);
});

const org = (fields: Partial<Org>): Org => ({
  id: 'org',
  name: 'AB',
  slug: 'ab-org',
  role: 'owner',
  ...fields,
});

test('an organisation with a taken slug gets another one, and counts as created if later steps fail', async () => {
  const slugs: string[] = [];
  openWorkspace({
    createOrg: async ({ name, slug }) => {
      slugs.push(slug);
      // The first two slugs are refused and the third is accepted.
      if (slugs.length < 3) throw new ApiError(409, 'taken');
      return org({ name, slug });
    },
    updateOrg: down,
    listOrgs: down,
    switchOrg: down,
    // Throws during the call instead of returning a rejected promise. Even then the switch has to
    // end, with `switchingTo` reset and the error kept in `loadError`.
    getProfile: () => {
      throw new Error('broken');
    },
  });
  // The name is sent without the surrounding spaces. Logo, list and switch all fail afterwards,
  // but the organisation exists, so the call must not reject and tempt the person to create it
  // again.
  await expect(createOrganization(' AB ', 'https://logo')).resolves.toMatchObject({ id: 'org', name: 'AB' });
  expect(slugs).toEqual(['ab-org', expect.stringMatching(/^ab-org-[a-z0-9]{4}$/), expect.any(String)]);
  expect(new Set(slugs).size).toBe(3);
  expect(getState()).toMatchObject({ switchingTo: null, loadError: { message: 'broken' } });
});

test('creating an organisation is repeated only if the slug is taken, and at most three times', async () => {
  // A taken slug leads to four requests, the first and three repeats. With any other error, here
  // 500, another slug wouldn't help, so the first failure is passed on.
  for (const [status, tries] of [
    [500, 1],
    [409, 4],
  ] as const) {
    const createOrg = vi.fn(async () => {
      throw new ApiError(status, 'no');
    });
    openWorkspace({ createOrg, listOrgs: async () => [] });
    await expect(createOrganization('Ärzte')).rejects.toMatchObject({ status });
    expect(createOrg).toHaveBeenCalledTimes(tries);
  }
});

test('a retry doesn’t create a second organisation if only the response was lost', async () => {
  const orgs: Org[] = [];
  const createOrg = vi.fn(async ({ name, slug }: { name: string; slug: string }) => {
    // The organisation is stored before the request fails, as when the connection breaks after the
    // service has done its work.
    orgs.push({ id: 'new', name, slug, role: 'owner' });
    throw new ApiError(0, 'lost');
  });
  openWorkspace({ createOrg, listOrgs: async () => orgs, switchOrg: async () => {}, getProfile: down });
  await expect(createOrganization('Lampenhaus')).rejects.toMatchObject({ status: 0 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The second attempt can learn the id `new` only from `listOrgs`. It returns that organisation
  // instead of sending `createOrg` again.
  expect(await createOrganization('Lampenhaus')).toMatchObject({ id: 'new' });
  expect(createOrg).toHaveBeenCalledOnce();
});

test('switching to the current context, or during another switch, does nothing', async () => {
  const getProfile = vi.fn(down);
  const lists = { listOrgs: down, listAgents: down, listChannels: down, listHumans: down };
  const accounts = { claudeStatus: down, codexStatus: down };
  const offline = { getProfile, ...lists, ...accounts, connect: () => () => {} };
  openWorkspace({ ...offline, switchOrg: async () => {} }, { contextOrgId: 'a' });
  await switchContext('a');
  expect(getProfile).not.toHaveBeenCalled();
  // Not awaited, so that the switch to `b` is still under way when `c` is requested. `switchingTo`
  // is set before the first wait and is what the second call can go by.
  const first = switchContext('b');
  expect(getState().switchingTo).toBe('b');
  await switchContext('c');
  await first;
  // One profile request in all: the switch to `b` made it, while those to `a` and `c` made none.
  expect(getProfile).toHaveBeenCalledOnce();
  expect(getState().switchingTo).toBeNull();
});

const server = (id: string, name: string): McpServer => ({
  id,
  name,
  module_name: `mcp:${id}`,
  icon: `${id}.png`,
  state: 'ok',
});

test('own modules override names of the registry but not its icons, and MCP servers add theirs', async () => {
  const registry = [
    { id: 'mail', name: 'Mail', icon: 'm', color: '#fff' },
    { id: 'cal', name: 'Calendar' },
    { id: 'crm', name: 'Customers', category: 'sales' },
  ];
  openWorkspace({ listModules: async () => registry, listMcpServers: async () => [server('s', 'Wiki')] });
  // Registered before the registry is loaded, the other two after it. The result must not depend
  // on this order.
  registerModuleNames([{ module_name: 'cal', display_name: 'Kalender', icon: 'k', category: 'time' }]);
  await loadModuleRegistry();
  registerModuleNames([
    { module_name: 'mail', display_name: 'Post', icon: 'x', category: 'post' },
    { module_name: 'crm', display_name: 'Kunden', icon: 'c', category: 'post' },
  ]);
  expect(await loadMcpServers()).toBeUndefined();
  upsertMcpServer(server('t', 'Archiv'));
  upsertMcpServer(server('s', 'Ablage'));
  // Icons are merged field by field. The registry has an icon for `mail`, so `x` is not used. It
  // has only a category for `crm`, so `sales` stays and the icon `c` is added. It has neither for
  // `cal`, so both come from the module itself.
  expect(getState()).toMatchObject({
    moduleNames: { mail: 'Post', cal: 'Kalender', crm: 'Kunden', 'mcp:s': 'Ablage', 'mcp:t': 'Archiv' },
    moduleIcons: {
      mail: { icon: 'm', color: '#fff' },
      cal: { icon: 'k', category: 'time' },
      crm: { icon: 'c', category: 'sales' },
      'mcp:s': { icon: 's.png' },
    },
    mcpServers: [{ name: 'Ablage' }, { name: 'Archiv' }],
  });
});

test('the registry of modules is loaded again after another sign-in', async () => {
  const listModules = vi.fn(async () => [{ id: 'mail', name: 'Mail' }]);
  for (const _signIn of [1, 2]) {
    openWorkspace({ listModules });
    await loadModuleRegistry();
    await loadModuleRegistry();
    expect(getState().moduleNames).toEqual({ mail: 'Mail' });
  }
  // Four loads but two requests: within one sign-in the second load uses the registry that is
  // already there.
  expect(listModules).toHaveBeenCalledTimes(2);
});

test('a failed request for MCP servers leaves an empty list, and a late runtime status is ignored', async () => {
  let status = 404;
  openWorkspace({
    listMcpServers: down,
    codexStatus: async () => {
      throw new ApiError(status, 'no');
    },
  });
  // The error is returned, not thrown. A successful load returns undefined.
  expect(await loadMcpServers()).toMatchObject({ status: 500 });
  expect(getState().mcpServers).toEqual([]);
  await loadCodexStatus();
  expect(getState().codex).toEqual({ state: 'error', error: '__missing__' });
  status = 500;
  const late = loadCodexStatus();
  // Raising the generation stands for the end of the session during the request. Without that
  // check, the 500 would replace the error noted for the 404.
  counters.loadGeneration++;
  await late;
  expect(getState().codex?.error).toBe('__missing__');
});
