/*
 * Checks the text and order of the activity lines with pure functions, without rendering anything.
 * Small builders make runs and a view, allLines sends them through runGroups and activityLines,
 * and lines turns the result into short strings to compare. The times count from the fixed NOW, so
 * no case depends on the real clock. The expected texts are German because the view's language is.
 */
import type { RunTrace, TraceItem } from 'bolm-ui/runs/trace';
import { expect, test } from 'vitest';
import { queuedText } from '@/runs/queued-text';
import {
  type ActivityView,
  activityLines,
  elapsedText,
  FAILED_RUN_LINGER_MS,
  runGroups,
} from './activity-model';
import { activeCoordination } from './coordination';
import { activityWords } from './thinking-verb';

const NOW = 1_000_000;
const place = { channelId: 'c', threadRootId: null, dmAgentId: null };

/**
 * The agent's id defaults to the run's id, so two runs belong to one agent only if a test says so.
 * The letter's code sets the start apart: run a starts at 940097, run b one millisecond later.
 */
const run = (runId: string, fields: Partial<RunTrace> = {}): RunTrace => ({
  runId,
  agentId: runId,
  channelId: 'c',
  threadRootId: null,
  startedAt: NOW - 60_000 + runId.charCodeAt(0),
  ok: true,
  stopped: false,
  phase: 'thinking',
  items: [],
  info: null,
  trigger: null,
  ...fields,
});

function allLines(runs: RunTrace[], coordination: ActivityView['coordination'] = [], now = NOW) {
  // Names are the ids in capitals, so an expected A stands for agent a. No agent has a reason for
  // queueing.
  const view: ActivityView = {
    runs: new Map(runs.map((one) => [one.runId, one])),
    coordination,
    nameOf: (id) => id.toUpperCase(),
    queuedOf: () => null,
    language: 'de',
  };
  return activityLines(runGroups(view, place, now), view);
}

/**
 * Writes a line as name, sentence and task count, for example "A denkt nach +2". A count of 0 is
 * left out.
 */
const lines = (...given: Parameters<typeof allLines>) =>
  allLines(...given).map(
    ({ run: { agentId }, sentence, tasks }) =>
      `${agentId.toUpperCase()} ${sentence}${tasks ? ` +${tasks}` : ''}`,
  );

test('a chain of one agent’s runs is one line; a run that waits for another agent names it', () => {
  const own = { agentId: 'a' };
  expect(
    lines([run('a'), run('b', { parentRunId: 'a', ...own }), run('c', { parentRunId: 'b', ...own })]),
  ).toEqual(['A denkt nach · A denkt nach +2']);
  // Without the shared agentId, run b belongs to agent b, so the parent's line names the agent it
  // waits for.
  expect(lines([run('a'), run('b', { parentRunId: 'a' })])).toEqual(['A wartet auf B', 'B denkt nach']);
  // The parent runs in another channel, so it gets no line here, but its child still does.
  expect(lines([run('a', { channelId: 'other' }), run('b', { parentRunId: 'a' })])).toEqual(['B denkt nach']);
});

test('a failed or stopped run stays visible for a moment, and at most four groups are shown', () => {
  const failed = [run('a', { ok: false, endedAt: NOW })];
  expect(lines(failed)).toEqual(['A ist auf einen Fehler gestoßen']);
  // The limit itself is already too late: after exactly FAILED_RUN_LINGER_MS the line is gone.
  expect(lines(failed, [], NOW + FAILED_RUN_LINGER_MS)).toEqual([]);
  expect(lines([run('a', { stopped: true, endedAt: NOW })])).toEqual(['A angehalten']);
  expect(lines([run('a', { endedAt: NOW })])).toEqual([]);
  expect(lines(['a', 'b', 'c', 'd', 'e'].map((id) => run(id)))).toHaveLength(4);
});

test('an agreement between agents decides which line comes first and what it says', () => {
  const situation = (id: string, updated_at: string, agents: object[]) => ({
    message_id: id,
    channel_id: 'c',
    updated_at,
    agents,
  });
  const agents = [
    { agent_id: 'a', state: 'waiting', waiting_for: 'b' },
    { agent_id: 'b', state: 'running', claim: true },
    { agent_id: 'd', state: 'done' },
  ];
  // Situation 2 is newer but has a single agent, so it doesn't count as an agreement and situation
  // 1 is used. Agent d is done and drops out, and b's claim (rank 0) sorts before a's waiting
  // (rank 1).
  const active = activeCoordination(
    { 1: situation('1', '1', agents), 2: situation('2', '2', [{ agent_id: 'x' }]) },
    'c',
  );
  expect(lines([run('b'), run('c')], active)).toEqual(['B übernimmt · A wartet auf B', 'C denkt nach']);
  expect(queuedText('capacity')).toBe('wartet auf freien Platz');
});

test('an agent’s line names one activity at a time', () => {
  const tool = { type: 'tool', tool: 'search', title: 'Verlauf', startedAt: NOW } as TraceItem;
  const busy = run('a', { phase: 'working', items: [tool] });
  const first = (runs: RunTrace[], coordination?: ActivityView['coordination']) =>
    activityWords(allLines(runs, coordination)[0]!, 0, 'de');
  expect(first([busy])).toBe('Sucht… Verlauf');
  expect(first([busy, run('b', { parentRunId: 'a', startedAt: NOW + 1 })])).toBe('Wartet auf B');
  const waiting = { agent_id: 'b', state: 'waiting', waiting_for: 'a' };
  const agreed = [{ agent_id: 'a', claim: true }, waiting];
  // The same tool is still running, but the claim replaces it in the line, and so does the wait
  // for b above.
  expect(first([busy], agreed)).toBe('Übernimmt · B wartet auf A');
  expect(lines([busy, run('b')], agreed)[1]).toBe('B wartet');
});

test('the verb of a thinking agent changes with time and differs between agents', () => {
  const at = (ms: number, agentId = 'a') =>
    activityWords({ run: run(agentId), sentence: 'denkt nach' }, ms, 'de');
  // The verb changes every 4000 ms. The code of "a" is 97, and 97 % 7 = 6 gives "Werkelt"; one
  // step later 98 % 7 = 0 gives "Grübelt", which is also what "b" starts with.
  expect(at(0)).toBe(at(3999));
  expect(at(0)).not.toBe(at(4000));
  expect(at(0)).not.toBe(at(0, 'b'));
  // Seconds are cut off, not rounded, and a start that lies after the current time gives 0 instead
  // of a negative time.
  expect([elapsedText(0, 42_900), elapsedText(0, 65_000), elapsedText(9, 0)]).toEqual([
    '42 s',
    '1:05',
    '0 s',
  ]);
});
