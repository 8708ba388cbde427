/*
 * Checks what the overlay is told about agents and in which context an agent is stopped. The tests
 * write the state and call `syncOverlayAgents` by hand, then read the calls that the fake bridge
 * or service client received.
 */
import type { BolmBridge } from '@shared/bolm-bridge';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { setApi, setBridge, setState } from '../state';
import type { AppState } from '../types';
import { requestAgentStop } from './agents';
import { forgetOverlayAgents, syncOverlayAgents } from './overlay-agents';

afterEach(() => {
  // The last list sent and the agents' contexts live in module variables, so they would leak into
  // the next test.
  forgetOverlayAgents();
  setBridge(undefined);
});

const agent = { id: 'a', name: 'Ada', slug: 'ada', is_active: true, status: { state: 'idle' } } as Agent;

test('the list of agents is sent again if an agent is renamed, but not if its status changes', () => {
  const sent: string[] = [];
  setBridge({
    overlay: { setAgents: ([first]: { name: string }[]) => sent.push(first!.name) },
  } as unknown as BolmBridge);
  // Every round stores a new array, so the comparison of the written list decides: it omits the
  // status, and the second round sends nothing.
  for (const change of [{}, { status: { state: 'working' } as const }, { name: 'Ida' }]) {
    setState({ agents: [{ ...agent, ...change }] });
    syncOverlayAgents();
  }
  expect(sent).toEqual(['Ada', 'Ida']);
});

// In the first case, the empty list overwrites no recorded context, so `o-1` remains. In the
// second, the array is unchanged, but the new context alone triggers another pass that replaces
// null with `o-1`.
test.each<[string, ...Partial<AppState>[]]>([
  [
    'even if the person has switched to another one',
    { contextOrgId: 'o-1', agents: [agent] },
    { contextOrgId: null, agents: [] },
  ],
  [
    'even if the current one becomes known only later',
    { contextOrgId: null, agents: [agent] },
    { contextOrgId: 'o-1' },
  ],
])('an agent is stopped in its own organisation, %s', async (_when, ...changes) => {
  const stopAgent = vi.fn();
  setApi({ stopAgent } as unknown as ApiClient);
  // Without an overlay, the sync would return before it records any context.
  setBridge({ overlay: { setAgents() {}, run() {} } } as unknown as BolmBridge);
  for (const change of changes) {
    setState(change);
    syncOverlayAgents();
  }
  await requestAgentStop('a');
  expect(stopAgent).toHaveBeenCalledExactlyOnceWith('a', 'o-1');
});

test.each([
  ['the service refuses', 409, ['stopping', 'stop-refused']],
  ['there is no response', 0, ['stopping']],
])('this computer stops an agent before the service has responded: %s', async (_, status, told) => {
  const run = vi.fn();
  setBridge({ overlay: { run } } as unknown as BolmBridge);
  setState({ agents: [{ ...agent, status: { state: 'working', current_run_id: 'r' } }] });
  const heard = () => run.mock.calls.map(([event]) => event);
  const stopAgent = async () => {
    // Checked inside the request to prove the order. If it fails, the rejection below no longer
    // says `failed`.
    expect(heard()).toEqual([{ agentId: 'a', runId: 'r', status: 'stopping' }]);
    throw new ApiError(status, 'failed');
  };
  setApi({ stopAgent } as unknown as ApiClient);
  await expect(requestAgentStop('a')).rejects.toThrow('failed');
  expect(heard().map((event) => event.status)).toEqual(told);
});
