/*
 * Checks which agents the island lists, in what order and with which mood, from agents and traces
 * around a fixed time.
 */
import type { RunTrace } from 'bolm-ui/runs/trace';
import { expect, test } from 'vitest';
import { agent } from '@/store/testing/workspace';
import { islandAgents } from './island-agents';

const now = 100_000;
/**
 * The phase follows from `endedAt` unless a case sets it, so that a trace with an end counts as
 * ended.
 */
const trace = (runId: string, agentId: string, more: Partial<RunTrace> = {}): [string, RunTrace] => [
  runId,
  {
    runId,
    agentId,
    channelId: 'c',
    threadRootId: null,
    startedAt: 1,
    ok: true,
    stopped: false,
    phase: more.endedAt === undefined ? 'working' : 'ended',
    items: [],
    info: null,
    trigger: null,
    ...more,
  },
];
const waiting = (id: string, waiting_for: string | null) =>
  agent(id, { status: { state: 'waiting', current_activity: 'Fragt nach', waiting_for } });

test('each agent that is working, waiting for the person or just done is listed once', () => {
  const agents = [
    waiting('asks', null),
    waiting('coordinates', '*'),
    ...['busy', 'new', 'failed', 'stopped', 'late'].map((id) => agent(id)),
  ];
  // `busy` has an ended and an active run, and the active one wins. `failed` ended exactly 6000 ms
  // ago and still counts, whereas `late` is 1 ms over the limit.
  const traces = new Map([
    trace('1', 'busy', { endedAt: now - 1000 }),
    trace('2', 'busy'),
    trace('3', 'new', { phase: 'starting' }),
    trace('4', 'failed', { endedAt: now - 6000, ok: false }),
    trace('5', 'stopped', { endedAt: now, ok: false, stopped: true }),
    trace('6', 'late', { endedAt: now - 6001 }),
    trace('7', 'in another organisation'),
  ]);
  const list = islandAgents(agents, traces, 'o', now, 'de');
  expect(list.map(({ id, mood }) => `${id} ${mood}`)).toEqual([
    'busy working',
    'new thinking',
    'asks waiting',
    'failed error',
    'stopped done',
  ]);
  // `asks` has no run, hence no channel to open.
  expect(list[2]).toMatchObject({ line: 'Fragt nach', channelId: null, orgId: 'o' });
});
