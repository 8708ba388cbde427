/*
 * Checks when the overlay is sent the list of agents, and which organisation a stop request names.
 * The tests replace the bridge, change the store and call `syncOverlayAgents` themselves after
 * each change, so every step of a sequence is synced before the next one.
 */
import type { BolmBridge } from '@shared/bolm-bridge';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent } from '@/lib/records/agents';
import { requestAgentStop } from './agents';
import { forgetOverlayAgents, syncOverlayAgents } from './overlay-agents';
import { setApi, setBridge, setState } from './state';
import type { AppState } from './types';

afterEach(() => {
  forgetOverlayAgents();
  setBridge(undefined);
});

const agent = { id: 'a', name: 'Ada', slug: 'ada', is_active: true, status: { state: 'idle' } } as Agent;

test('the list goes out again when an agent is renamed, not when it reports what it does', () => {
  const sent: string[] = [];
  setBridge({
    overlay: { setAgents: ([first]: { name: string }[]) => sent.push(first!.name) },
  } as unknown as BolmBridge);
  // Three syncs lead to two sends: the first sends Ada, the new status sends nothing, and the new
  // name sends Ida.
  for (const change of [{}, { status: { state: 'working' } as const }, { name: 'Ida' }]) {
    setState({ agents: [{ ...agent, ...change }] });
    syncOverlayAgents();
  }
  expect(sent).toEqual(['Ada', 'Ida']);
});

test.each<[string, ...Partial<AppState>[]]>([
  [
    'wherever the person is by now',
    { contextOrgId: 'o-1', agents: [agent] },
    { contextOrgId: null, agents: [] },
  ],
  [
    'also when the service says late where the person is',
    { contextOrgId: null, agents: [agent] },
    { contextOrgId: 'o-1' },
  ],
])('an agent is stopped in its own organisation, %s', async (_when, ...changes) => {
  const stopAgent = vi.fn();
  setApi({ stopAgent } as unknown as ApiClient);
  setBridge({ overlay: { setAgents() {} } } as unknown as BolmBridge);
  // In the first case the agent is synced under `o-1` and then vanishes from the store. In the
  // second it is synced without an organisation, and only the context changes afterwards. Both
  // must end with `o-1`.
  for (const change of changes) {
    setState(change);
    syncOverlayAgents();
  }
  await requestAgentStop('a');
  expect(stopAgent).toHaveBeenCalledExactlyOnceWith('a', 'o-1');
});
