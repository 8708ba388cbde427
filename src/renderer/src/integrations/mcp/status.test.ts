// @vitest-environment happy-dom
import type { McpLocalState } from '@shared/bolm-bridge';
import { expect, test } from 'vitest';
import type { McpServer, McpServerUse } from '@/lib/records/mcp-servers';
import { setLanguage } from '@/lib/texts/translate';
import { agentSelectionChanged, initialAgentSelection, mcpAgentsPayload } from './agents-choice';
import { localMcpErrorText, mcpApprovalOf, mcpServerStatus, toolAsksApproval } from './status';

/**
 * Without extra fields this is a server with no location, in state `ok` and used by one agent.
 * Each row therefore only names what differs from that.
 */
const server = (more: Partial<McpServer>): McpServer => ({
  id: 's',
  name: 'S',
  module_name: 'mcp:s',
  state: 'ok',
  agents_count: 1,
  ...more,
});
const entry = { id: 's', name: 'S', url: 'http://localhost:1', headerKeys: [], toolsCount: 1 };
/**
 * A state of `null` gives a computer without an entry for the server, which is a different case
 * from an entry in the state `idle`. The link id `me` matches the device in `here` but not the one
 * in `there`.
 */
const local = (state: string | null, lastError: string | null = null) =>
  ({ linkId: 'me', servers: state ? [{ ...entry, state, lastError }] : [] }) as unknown as McpLocalState;
const here = { location: 'local', device: { id: 'me', name: 'Mac', online: true } } as const;
const there = (online: boolean) => ({ location: 'local', device: { id: 'x', name: 'PC', online } }) as const;

// The rows also fix which problem wins. With `agents_count: 0`, a server that is turned off,
// missing here, offline or pending still shows that problem, and only a working one shows “No
// agent”. In the last row there are no agents to pick from, so the server counts as connected
// despite having none.
test.each([
  ['Connected', null, here, local('running')],
  ['No agent', 'agents', { ...here, agents_count: 0 }, local('running')],
  ['Not reachable', null, { ...here, agents_count: 0 }, { ...local('idle'), enabled: false }],
  ['Missing here', 'setup', { ...here, agents_count: 0 }, local(null)],
  ['Not reachable', 'recheck', here, local('error', 'unreachable')],
  ['Not reachable', 'recheck', here, local('error', 'timeout')],
  ['Sign-in missing', 'setup', here, local('error', 'auth_required')],
  ['Error', 'setup', here, local('error', 'not_mcp')],
  ['Connected', null, there(true), local('running')],
  ['Computer offline', null, { ...there(false), agents_count: 0 }, local('running')],
  ['Computer offline', null, { ...here, device: { ...here.device, online: false } }, undefined],
  ['Sign-in expired', 'reconnect', { state: 'auth_required' }, undefined],
  ['Sign-in missing', 'reconnect', { state: 'pending', agents_count: 0 }, undefined],
  ['Connected', null, { agents_count: 0, agents_available: 0 }, undefined],
])('a server has the status “%s” and the next step “%s”', (text, step, given, state) => {
  setLanguage('en');
  expect(mcpServerStatus(server(given), state)).toMatchObject({ text, step });
});

test('local servers ask before risky tools by default, online servers don’t', () => {
  // A local server without a mode gets `risky`, one without a location gets `never`, and a mode
  // set on the server wins over both defaults.
  const modes = [here, {}, { approval: 'always' as const }].map((given) => mcpApprovalOf(server(given)));
  expect(modes).toEqual(['risky', 'never', 'always']);
  const reads = { name: 'r', annotations: { readOnlyHint: true } };
  // The rows of the result are the modes, the columns the read-only tool and the tool without
  // annotations. A missing hint counts as risky, so `risky` asks for the second tool only.
  const asks = (['never', 'risky', 'always'] as const).map((mode) =>
    [reads, { name: 'w' }].map((tool) => toolAsksApproval(mode, tool)),
  );
  expect(asks).toEqual([
    [false, false],
    [false, true],
    [true, true],
  ]);
  // A code without a text of its own falls back to the one for `not_mcp`, with the address
  // shortened to host and port.
  expect(localMcpErrorText('brand_new', 'http://localhost:1/x')).toMatch(
    /^Something answers at localhost:1,/,
  );
});

test('agents that use a server are preselected, and saving keeps changes from other devices', () => {
  const agents = ['a', 'b', 'c'].map((id) => ({ id, name: id, enabled: id === 'b', is_active: true }));
  const none = agents.map((agent) => ({ ...agent, enabled: false }));
  const chosen = initialAgentSelection(agents, 'manage');
  expect([...chosen]).toEqual(['b']);
  // The same selection is no change, but the flag for changed tools is enough on its own.
  expect([agentSelectionChanged(agents, chosen, false), agentSelectionChanged(agents, chosen, true)]).toEqual(
    [false, true],
  );
  // Everything is preselected right after connecting, and also when no agent uses the server yet.
  for (const all of [initialAgentSelection(agents, 'afterConnect'), initialAgentSelection(none, 'manage')])
    expect([...all]).toEqual(['a', 'b', 'c']);

  const use = (fields = {}) => ({ server: server({}), agents, blocked_tools: ['y'], ...fields });
  const sent = (now: McpServerUse, picked: string[], blocked: string[] | null) =>
    mcpAgentsPayload(now, use(), new Set(picked), blocked && new Set(blocked));
  // `null` says that the tools weren't touched, so the payload leaves them out.
  expect(sent(use(), ['c', 'a'], null)).toEqual({ agent_ids: ['a', 'c'] });
  expect(sent(use(), ['b'], ['z', 'y'])).toEqual({ agent_ids: ['b'], blocked_tools: ['y', 'z'] });
  // In the meantime, another device has taken the server from agent b, given it to agent c and blocked the tool x.
  const later = use({
    agents: agents.map((one) => ({ ...one, enabled: one.id === 'c' })),
    blocked_tools: ['x'],
  });
  // Compared with the state first loaded (agent b, tool y), the person added a and z. Only these
  // additions are applied to the later state: b stays removed and y unblocked although both are
  // still selected, while c and x are kept.
  expect(sent(later, ['a', 'b'], ['y', 'z'])).toEqual({ agent_ids: ['a', 'c'], blocked_tools: ['x', 'z'] });
});
