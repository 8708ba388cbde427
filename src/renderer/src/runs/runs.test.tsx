// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { KitProvider } from 'bolm-ui/provider';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { Message } from '@/lib/records/messages';
import type { RunStep } from '@/lib/records/runs';
import { setLanguage } from '@/lib/texts/translate';
import { addRunStep } from '@/store/agents/run-steps';
import { applyRunUpdate } from '@/store/agents/run-updates';
import { agent, message, openWorkspace, run } from '@/store/testing/workspace';
import { RunStepsPanel } from './run-steps-panel';
import { RunTraceProvider } from './run-trace-provider';
import { buildRunTraces, runChains } from './traces';
import { useAgentActivityLine, useAgentDoing } from './use-agent-activity-line';
import { traceOfMessage } from './use-message-trace';

/**
 * Read once, so that times made by `ago` in different places can be compared exactly.
 */
const now = Date.now();
const ago = (seconds: number) => new Date(now - seconds * 1000).toISOString();
/**
 * By default, a higher `seq` is also later: step 1 was 59 seconds ago and step 2 was 58 seconds
 * ago. `more` is spread last, so it can replace any field.
 */
const step = (run_id: string, seq: number, more: Partial<RunStep> = {}): RunStep => ({
  run_id,
  seq,
  at: ago(60 - seq),
  agent_id: 'a-1',
  channel_id: 'general',
  thread_root_id: null,
  kind: 'thought',
  text: `Schritt ${seq}`,
  ...more,
});

// The tests look for German texts, so the language must be set before the first render.
beforeAll(() => setLanguage('de'));
afterEach(cleanup);

/**
 * The provider is needed because the panel reads its traces from there. Without it, the context's
 * default is an empty map and no step would appear.
 */
const show = (runId: string) =>
  render(
    <KitProvider>
      <RunTraceProvider>
        <RunStepsPanel runId={runId} />
      </RunTraceProvider>
    </KitProvider>,
  );

const agents = [agent('a-1', { name: 'Scout' }), agent('a-2', { name: 'Bruno' })];

test('a live run loads its earlier steps once and receives the others as events', async () => {
  const getRunSteps = vi.fn(async () => [step('r', 1), step('r', 2)]);
  openWorkspace({ getRunSteps }, { agents, runInfo: { r: run('r', { started_at: ago(60) }) } });
  // Step 2 arrives before the panel opens. The first stored step then isn't number 1, which makes
  // the panel load the beginning.
  addRunStep(step('r', 2));
  show('r');
  await screen.findByText('Schritt 1');
  act(() => addRunStep(step('r', 3)));
  expect(screen.getByText('Schritt 3')).toBeTruthy();
  // The end of the run makes the panel call its loader again, yet no second request may follow.
  act(() => applyRunUpdate(run('r', { status: 'completed', started_at: ago(60), finished_at: ago(1) })));
  expect(getRunSteps).toHaveBeenCalledTimes(1);
});

test('steps that can’t be loaded show an error, and a retry loads them', async () => {
  const getRunSteps = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue([step('r', 1)]);
  // Without `runInfo` and steps there is no trace, so the error appears in the plain frame.
  openWorkspace({ getRunSteps }, { agents });
  show('r');
  await screen.findByRole('alert');
  // A failed load must not also claim that the run has no steps.
  expect(screen.queryByText('Keine Schritte')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Erneut versuchen' }));
  await screen.findByText('Schritt 1');
});

test('a run without steps says so', async () => {
  openWorkspace({ getRunSteps: async () => [] }, { agents });
  show('r');
  // Text is matched as a whole, so this finds the title of the empty state and not the sentence
  // below it.
  await screen.findByText('Keine Schritte');
});

test('an agent that took over is shown below the run that delegated to it', async () => {
  // The same chain with hops 0 and 1 makes `s` the continuation of `r`, although neither record
  // names the other.
  const chain = { chain_id: 'k', started_at: ago(60) };
  openWorkspace(
    { getRunSteps: async () => [] },
    {
      agents,
      runInfo: { r: run('r', { ...chain, hop: 0 }), s: run('s', { ...chain, hop: 1, agent_id: 'a-2' }) },
    },
  );
  addRunStep(step('s', 1, { agent_id: 'a-2', text: 'Ich übernehme' }));
  show('r');
  const next = screen.getByRole('region', { name: 'Bruno' });
  await waitFor(() => expect(next.textContent).toContain('Ich übernehme'));
});

test('if the steps of a later agent can’t be loaded, those in its message are shown', async () => {
  // Only the later run fails, so the panel's own run still loads normally.
  const getRunSteps = vi.fn(async (runId: string) => {
    if (runId === 's') throw new Error('gone');
    return [step('r', 1)];
  });
  // The null stands for an unusable entry, which must be skipped without losing the steps after
  // it.
  const steps = [null, { kind: 'thought', text: 'Erstens' }, { kind: 'thought', text: 'Zweitens' }];
  // The author follows from the hop: hop 0 is `a-1` and hop 1 is `a-2`, which is Bruno.
  const answer = (run_id: string, hop: number, steps?: unknown) =>
    message({ author: { type: 'agent', id: `a-${hop + 1}` }, meta: { run_id, chain_id: 'k', hop, steps } });
  const items = [answer('r', 0), answer('s', 1, steps)];
  openWorkspace(
    { getRunSteps },
    { agents, lists: { general: { items, loading: false, hasMore: false, error: null } } },
  );
  show('r');
  const next = await screen.findByRole('region', { name: 'Bruno' });
  await waitFor(() => expect(next.textContent).toMatch(/Erstens.*Zweitens/));
  // Waits in real time, so that a repeated request would have been counted by the next line. A
  // failed load must not be tried again by itself.
  await act(() => new Promise((done) => setTimeout(done, 50)));
  expect(getRunSteps.mock.calls.filter(([runId]) => runId === 's')).toHaveLength(1);
});

test.each([
  ['en', 'waits'],
  ['de', 'wartet'],
] as const)('for an agent that only waits, there is nothing to add to its state (%s)', (language, line) => {
  const waiting = agent('a-1', { status: { state: 'waiting', current_activity: null } });
  openWorkspace({}, { agents: [waiting], runInfo: { r: run('r', { started_at: ago(60) }) } });
  // The language stays set after the test. The `de` row runs last, which brings back the one from
  // `beforeAll`.
  setLanguage(language);
  // Both hooks run in one render, below the provider: the line names the state, while the second
  // has nothing to add and gives null.
  const lines = () => [useAgentActivityLine(waiting), useAgentDoing(waiting)];
  expect(renderHook(lines, { wrapper: RunTraceProvider }).result.current).toEqual([line, null]);
});

test('a run without new steps for five minutes has ended, unless its record says otherwise', () => {
  // 301 seconds is just past the limit of 300,000 ms in traces.ts, while the step of `live` is
  // only 59 seconds old.
  const steps = {
    old: [step('old', 1, { at: ago(301) })],
    failed: [step('failed', 1, { at: ago(301) })],
    live: [step('live', 1, { agent_id: 'a-2' })],
  };
  // `failed` has an end in its record, so it ends 200 seconds ago and not with its last step 301
  // seconds ago. `old` has none and ends with its last step.
  const runInfo = { old: run('old'), failed: run('failed', { status: 'failed', finished_at: ago(200) }) };
  // Both agents are waiting, but the runs of `a-1` have ended, so only `live` can get the waiting
  // phase.
  const traces = buildRunTraces(steps, runInfo, runChains({}, {}), now, ['a-1', 'a-2']);
  expect(traces.get('live')?.phase).toBe('waiting');
  expect([...traces.values()].map(({ runId, endedAt, ok }) => [runId, endedAt, ok])).toEqual([
    ['old', Date.parse(ago(301)), true],
    ['failed', Date.parse(ago(200)), false],
    ['live', undefined, true],
  ]);
});

test('the trace of a message includes later runs of its chain, but no earlier ones', () => {
  const said = (run_id: string, hop: number, steps?: unknown): Message =>
    message({ author: { type: 'agent', id: `a-${hop}` }, meta: { run_id, chain_id: 'k', hop, steps } });
  const steps = [{ kind: 'thought', text: 'x', at: ago(5) }];
  // Four hops of one chain, of which only the last message has no steps.
  const items = [said('r0', 0, steps), said('r1', 1, steps), said('r2', 2, steps), said('r3', 3)];
  const lists = { general: { items, loading: false, hasMore: false, error: null } };
  const { run: own, runs } = traceOfMessage(items[1] as Message, lists);
  expect(own?.agentId).toBe('a-1');
  // `r0` comes before the message's own run, and `r3` has no steps to build a trace from, so both
  // are left out.
  expect([...runs.keys()]).toEqual(['r1', 'r2']);
  expect(runs.get('r2')?.parentRunId).toBe('r1');
  // Without steps in the message there is no trace of its own, even though the chain has others.
  expect(traceOfMessage(items[3] as Message, lists).run).toBeNull();
});
