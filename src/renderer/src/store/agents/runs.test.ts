import { loadedRunErrors } from 'bolm-ui/runs/run-errors';
import { expect, test, vi } from 'vitest';
import type { ActivityItem } from '@/lib/api/agents';
import { ApiError } from '@/lib/api/api-error';
import type { RunStep } from '@/lib/records/runs';
import { AGENT, at } from '@/store/testing/service';
import { message, openWorkspace, run } from '@/store/testing/workspace';
import { counters, getState, setState } from '../state';
import { catchUpActivity, loadActivity } from './activity';
import { addRunStep, loadChainedRuns, loadFullSteps, pruneRunInfo, staleRunIds } from './run-steps';
import { applyRunUpdate, refreshRuns } from './run-updates';
import { dismissRunErrorItem, loadRunErrors, openRunPanel, restartRun, showRunInfo } from './runs';

const step = (runId: string, seq: number, time = seq): RunStep => ({
  run_id: runId,
  seq,
  at: at(time),
  agent_id: AGENT,
  channel_id: 'general',
  thread_root_id: null,
});

const seqs = (runId: string) => getState().steps[runId]?.map((entry) => entry.seq);

test('steps that arrive out of order or twice are sorted and stored once', () => {
  openWorkspace();
  for (const seq of [2, 5, 3, 5, 1]) addRunStep(step('r', seq));
  expect(seqs('r')).toEqual([1, 2, 3, 5]);
});

test('the steps of a 61st run replace those of the least recent one, which can be loaded again', async () => {
  let asked = 0;
  openWorkspace({
    getRunSteps: async () => {
      asked++;
      return [step('r0', 1, 0)];
    },
  });
  for (let i = 0; i < 60; i++) addRunStep(step(`r${i}`, 1, i));
  await loadFullSteps('r0');
  await loadFullSteps('r0');
  expect(asked).toBe(1);
  addRunStep(step('r60', 1, 60));
  expect(seqs('r0')).toBeUndefined();
  await loadFullSteps('r0');
  expect(asked).toBe(2);
  expect(seqs('r0')).toEqual([1]);
});

test('newer runs don’t replace the steps that the open panel shows', () => {
  const items = [0, 1].map((hop) =>
    message({ author: { type: 'agent', id: AGENT }, meta: { run_id: `r${hop}`, chain_id: 'c', hop } }),
  );
  const lists = { general: { items, loading: false, hasMore: false, error: null } };
  openWorkspace({}, { lists, runPanelId: 'r0' });
  for (let i = 0; i < 70; i++) addRunStep(step(`r${i}`, 1, i));
  expect(['r0', 'r1', 'r2'].map(seqs)).toEqual([[1], [1], undefined]);
});

test('beyond 120 runs, only the newest 60 and those with loaded steps are kept', () => {
  const runs = Array.from({ length: 121 }, (_, i) => run(`r${i}`, { started_at: at(i) }));
  const all = Object.fromEntries(runs.map((entry) => [entry.run_id, entry]));
  const { r0, ...rest } = all;
  expect(pruneRunInfo(rest, {})).toBe(rest);
  expect(Object.keys(pruneRunInfo(all, { r0: [] })).sort()).toEqual(
    ['r0', ...runs.slice(61).map((entry) => entry.run_id)].sort(),
  );
  expect(r0).toBeDefined();
});

test('if the steps of a chained run can’t be loaded, they are taken from its message', async () => {
  const stepAt = (seq: number) => ({ seq, at: at(seq) });
  const meta = (id: string, hop: number) => ({
    run_id: id,
    chain_id: 'c',
    hop,
    steps: [stepAt(1), stepAt(4)],
  });
  const items = [0, 1, 2].map((hop) =>
    message({ author: { type: 'agent', id: AGENT }, meta: meta(`hop${hop}`, hop) }),
  );
  openWorkspace(
    {
      getRunSteps: async () => {
        throw new ApiError(500, 'down');
      },
    },
    { lists: { general: { items, loading: false, hasMore: false, error: null } } },
  );
  await loadChainedRuns('hop0');
  expect(getState().fullSteps).toEqual({ hop1: 'error' });
  expect(getState().steps.hop1).toEqual([step('hop1', 1), step('hop1', 4)]);
  expect(getState().runInfo.hop1).toMatchObject({
    status: 'completed',
    source: 'message',
    started_at: at(1),
    finished_at: at(4),
  });
});

test('a quiet run is checked again, sooner if its agent is idle, but not too often', () => {
  const refreshes = new Map<string, number>();
  const trace = (runId: string, agentId: string, lastActivityAt: number, endedAt?: number) => ({
    runId,
    agentId,
    lastActivityAt,
    endedAt,
  });
  const traces = [
    trace('idle', 'a', 95_000),
    trace('busy', 'b', 95_000),
    trace('stuck', 'b', 60_000),
    trace('over', 'a', 0, 1),
    trace('new', 'a', Number.NaN),
  ];
  const ask = (now: number) => staleRunIds(traces, new Set(['b']), now, refreshes);
  expect(ask(100_000)).toEqual(['idle', 'stuck']);
  expect(ask(109_999)).toEqual([]);
  expect(ask(110_000)).toEqual(['idle', 'stuck']);
});

test('a run opened from the activity page leads back there, and opening it again closes it', () => {
  openWorkspace();
  showRunInfo(run('r-1'), { fromCol: AGENT });
  expect(getState()).toMatchObject({ runPanelId: 'r-1', panelBack: [{ kind: 'activity', id: AGENT }] });
  setState({ panelBack: [] });
  openRunPanel('r-1');
  expect(getState().runPanelId).toBeNull();
});

// Activity

const listed = (id: string, fields: Partial<ActivityItem> = {}): ActivityItem => ({
  run_id: id,
  status: 'completed',
  started_at: at(1),
  ...fields,
});

test('reloading the activity keeps live runs that the response lacks, and no ended run runs again', async () => {
  let answer: ActivityItem[] = [listed('old', { status: 'running' })];
  let meanwhile = () => {};
  openWorkspace({
    listActivity: async () => {
      meanwhile();
      return answer;
    },
  });
  await loadActivity(AGENT);
  applyRunUpdate(run('live', { started_at: at(9) }));
  applyRunUpdate(run('over', { started_at: at(8), status: 'completed' }));
  answer = [listed('new', { status: 'running', started_at: at(5) }), listed('old')];
  meanwhile = () => applyRunUpdate(run('new', { started_at: at(5), status: 'failed' }));
  await loadActivity(AGENT);
  const items = getState().activity[AGENT]?.items.map((entry) => `${entry.run_id} ${entry.status}`);
  expect(items).toEqual(['live running', 'new failed', 'old completed']);
});

test('the next page starts after the last run, and a run that no longer matches the filter is removed', async () => {
  const readable = Array.from({ length: 29 }, (_, i) =>
    listed(`r${i}`, { status: 'failed', started_at: at(90 - i) }),
  );
  const full = Object.assign(readable, { dropped: 1 });
  const asked: unknown[] = [];
  openWorkspace({
    listActivity: async (_agent, options) => {
      asked.push([options?.before, options?.beforeId, options?.kind]);
      return asked.length === 1 ? full : [listed('stopped', { status: 'failed', error: 'Stopped' })];
    },
  });
  for (const more of [true, false, true, true]) await loadActivity(AGENT, more, 'failed');
  expect(asked).toEqual([
    [undefined, undefined, 'failed'],
    [at(62), 'r28', 'failed'],
  ]);
  const page = () => getState().activity[`${AGENT}:failed`]!;
  expect(page()).toMatchObject({ hasMore: false, loading: false });
  applyRunUpdate(run('r3', { agent_id: '', status: 'completed' }));
  expect(page().items).toHaveLength(28);
});

test('runs missed during a disconnect are added on top; if there were too many, the list is reloaded', async () => {
  let answer = Array.from({ length: 30 }, (_, i) => listed(`r${i}`, { started_at: at(100 - i) }));
  openWorkspace({ listActivity: async (_agent, options) => (options?.before ? [listed('older')] : answer) });
  await loadActivity(AGENT);
  await loadActivity(AGENT, true);
  const ends = () => {
    const { items } = getState().activity[AGENT]!;
    return [items[0]?.run_id, items.at(-1)?.run_id, items.length];
  };
  answer = [listed('missed', { started_at: at(101) }), ...answer.slice(0, 29)];
  await catchUpActivity(AGENT, null);
  expect(ends()).toEqual(['missed', 'older', 32]);
  answer = [listed('much later', { started_at: at(500) })];
  await catchUpActivity(AGENT, null);
  expect(ends()).toEqual(['much later', 'much later', 1]);
});

test('a history that is still empty after a disconnect is requested only once', async () => {
  let asked = 0;
  openWorkspace({
    listActivity: async () => {
      asked += 1;
      return [];
    },
  });
  await loadActivity(AGENT);
  await catchUpActivity(AGENT, null);
  expect(asked).toBe(2);
});

test('a response for the previous context is ignored', async () => {
  openWorkspace({
    getRuns: async () => {
      counters.loadGeneration++;
      return [run('r-1')];
    },
  });
  await refreshRuns(['r-1']);
  expect(getState().runInfo).toEqual({});
});

// Failed runs

const item = (id: string) => ({ run_id: id, agent_id: AGENT, failed_at: at(1) });

test('a failed run of a deleted agent can be dismissed', async () => {
  openWorkspace(
    { dismissRunError: () => Promise.reject(new ApiError(404, 'Not found')) },
    { runErrors: loadedRunErrors({ errors: [item('a')], total: 1 }) },
  );
  await dismissRunErrorItem(item('a'));
  expect(getState().runErrors.items).toEqual([]);
});

test.each([
  ['', async () => {}],
  [' although the response got lost', () => Promise.reject(new ApiError(0, 'lost'))],
])('a run that was restarted%s no longer counts as failed', async (_, retryRun) => {
  vi.useFakeTimers();
  openWorkspace(
    { retryRun, listRunErrors: async () => ({ errors: [], total: 0 }) },
    { runErrors: loadedRunErrors({ errors: [item('a')], total: 1 }) },
  );
  await restartRun('a').catch(() => {});
  await vi.advanceTimersByTimeAsync(1000);
  expect(getState().runErrors.total).toBe(0);
  vi.useRealTimers();
});

test('if dismissing a failed run fails, only that run is shown again', async () => {
  let fail = () => {};
  openWorkspace(
    {
      dismissRunError: (id) =>
        id === 'b'
          ? new Promise((_, reject) => (fail = () => reject(new ApiError(500, 'down'))))
          : Promise.resolve(),
    },
    { runErrors: loadedRunErrors({ errors: ['a', 'b', 'c'].map(item), total: 3 }) },
  );
  const failing = dismissRunErrorItem(item('b'));
  await dismissRunErrorItem(item('a'));
  fail();
  await expect(failing).rejects.toThrow('down');
  expect(
    getState()
      .runErrors.items.map((entry) => entry.run_id)
      .sort(),
  ).toEqual(['b', 'c']);
  expect(getState().runErrors.total).toBe(2);
});

test('failed runs count as loaded if the service doesn’t support them, but not if the request fails', async () => {
  let status = 500;
  openWorkspace({
    listRunErrors: async () => {
      throw new ApiError(status, 'no');
    },
  });
  await loadRunErrors();
  expect(getState().runErrors.loaded).toBe(false);
  status = 404;
  await loadRunErrors();
  expect(getState().runErrors).toMatchObject({ loaded: true, missing: true, items: [] });
});
