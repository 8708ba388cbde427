/*
 * Checks the lines that describe a single run and a chain of delegated runs, using minimal traces
 * and a fixed English wording.
 */
import type { RunTrace } from 'bolm-ui/runs/trace';
import { expect, it } from 'vitest';
import { runActivityLine, runChainStatusLine } from './run-lines';

/**
 * The run's id also serves as the agent's id, so `nameOf` turns run "b" into "B". A title adds one
 * tool step; without it there is no step to show.
 */
const trace = (runId: string, phase: RunTrace['phase'], title?: string): RunTrace => ({
  runId,
  agentId: runId,
  channelId: null,
  threadRootId: null,
  startedAt: 0,
  ok: true,
  stopped: false,
  phase,
  items: title ? [{ type: 'tool', id: 't', tool: 'x', title, module: null, startedAt: 0 } as never] : [],
  info: null,
  trigger: null,
});
const nameOf = (id: string) => id.toUpperCase();
const options = {
  nameOf,
  runs: new Map(),
  lang: 'en' as const,
  waitsFor: (name: string) => `waits for ${name}`,
};

it('shows the current step, or else what the run does', () => {
  expect(runActivityLine(trace('a', 'working', 'Reads the inbox'), new Map(), nameOf, 'en')).toBe(
    'Reads the inbox…',
  );
  expect(runActivityLine(trace('a', 'thinking'), new Map(), nameOf, 'en')).toBe('thinks');
});

it('names the agent that has the work now', () => {
  const lead = trace('a', 'waiting');
  // A waiting lead is described by `waitsFor`, while a thinking one is busy itself and keeps its
  // own sentence.
  expect(runChainStatusLine(lead, trace('b', 'thinking'), options)).toBe('waits for B · B thinks');
  expect(runChainStatusLine(trace('a', 'thinking'), trace('b', 'thinking'), options)).toBe(
    'thinks · B thinks',
  );
  // Passing the same run twice means that nothing is delegated, so the reason for queueing
  // replaces the whole line.
  expect(runChainStatusLine(lead, lead, { ...options, queued: 'in the queue' })).toBe('in the queue');
});
