import type { BolmBridge } from '@shared/bolm-bridge';
import { afterEach, expect, test } from 'vitest';
import type { Agent } from '@/lib/records/agents';
import { forgetOverlayAgents, syncOverlayAgents } from './overlay-agents';
import { setBridge, setState } from './state';

afterEach(() => {
  forgetOverlayAgents();
  setBridge(undefined);
});

test('the list goes out again when an agent is renamed, not when it reports what it does', () => {
  const sent: string[] = [];
  setBridge({
    overlay: { setAgents: ([first]: { name: string }[]) => sent.push(first!.name) },
  } as unknown as BolmBridge);
  const agent = { id: 'a', name: 'Ada', slug: 'ada', is_active: true, status: { state: 'idle' } } as Agent;
  for (const change of [{}, { status: { state: 'working' } as const }, { name: 'Ida' }]) {
    setState({ agents: [{ ...agent, ...change }] });
    syncOverlayAgents();
  }
  expect(sent).toEqual(['Ada', 'Ida']);
});
