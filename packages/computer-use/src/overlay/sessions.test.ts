/*
 * Checks the session functions as pure steps from one state to the next, with the time passed in
 * as a number. Where nothing changes, the tests expect the very same object back, not just an
 * equal one.
 */
import { expect, test } from 'vitest';
import {
  type CapsuleState,
  EMPTY_STATE,
  endRun,
  markStopping,
  markStopResult,
  nextChangeAt,
  noteStep,
  prune,
  QUIET_MS,
  STALE_MS,
} from './sessions';

const step = (state: CapsuleState, agentId: string, now: number, runId: string | null = `${agentId}1`) =>
  noteStep(state, { agentId, name: agentId, runId, step: { kind: 'click' } }, now);
/**
 * Shared by several tests, which works only because the functions leave their input unchanged.
 */
const one = step(EMPTY_STATE, 'nora', 1000);

test('steps of one session add up, and the agent with the latest step comes first', () => {
  const quiet = noteStep(
    EMPTY_STATE,
    { agentId: 'nora', name: '', runId: null, step: { kind: 'type', target: '', keys: [] }, count: false },
    1000,
  );
  // A step with `count: false` opens a session without being counted. Without a name, a
  // placeholder is shown until a later step brings one.
  expect(quiet.sessions).toMatchObject([{ name: '…', steps: 0, runIds: [], step: { kind: 'type' } }]);
  // An empty target and an empty key list are left out.
  expect(quiet.sessions[0]?.step).toEqual({ kind: 'type' });
  const both = step(step(step(quiet, 'nora', 2000), 'ben', 3000), 'nora', 4000, 'nora2');
  expect(both.sessions).toMatchObject([
    { agentId: 'nora', name: 'nora', steps: 2, startedAt: 1000, lastAt: 4000, runIds: ['nora1', 'nora2'] },
    { agentId: 'ben', steps: 1 },
  ]);
});

test('a session ends with its own run, and the next step starts another one', () => {
  expect(endRun(one, 'nora', 'elsewhere', 2000)).toBe(one);
  const ended = endRun(one, 'nora', 'nora1', 2000);
  expect(ended.sessions[0]?.endsAt).toBe(6000);
  // Ending twice must not prolong the four seconds: `endsAt` stays 6000.
  expect(endRun(ended, 'nora', 'nora1', 3000)).toBe(ended);
  expect(step(ended, 'nora', 5000).sessions).toMatchObject([{ startedAt: 5000, steps: 1, endsAt: null }]);
  // A session that knows no run id can be ended by any run.
  expect(endRun(step(EMPTY_STATE, 'ben', 0, null), 'ben', 'any', 0).sessions[0]?.endsAt).toBe(4000);
});

test('a session shows whether its Stop worked', () => {
  const stopping = markStopping(one, 'nora');
  expect(markStopResult(stopping, 'nora', false, null, 2000).sessions).toMatchObject([
    { stopping: false, stopError: 'error', endsAt: null, stoppedAt: null },
  ]);
  // A successful Stop leaves the row for 2500 ms: 2000 + 2500 = 4500.
  expect(markStopResult(stopping, 'nora', true, null, 2000).sessions).toMatchObject([
    { stopping: false, stopError: null, endsAt: 4500, stoppedAt: 2000 },
  ]);
  const ending = endRun(one, 'nora', null, 0);
  // The Stop alone would give 5500, but the earlier end at 4000 is kept.
  expect(markStopResult(ending, 'nora', true, null, 3000).sessions[0]?.endsAt).toBe(4000);
});

test('agents without steps leave, busy ones later than others, and the last one resets the capsule', () => {
  const small: CapsuleState = { ...one, mode: 'minimized', listOpen: true };
  const busy = () => true;
  expect(prune(small, 1000 + QUIET_MS - 1)).toBe(small);
  // Being busy extends the limit from `QUIET_MS` to `STALE_MS`. Both limits are inclusive.
  expect(prune(small, 1000 + QUIET_MS, busy)).toBe(small);
  expect(prune(small, 1000 + QUIET_MS)).toEqual(EMPTY_STATE);
  expect(prune(small, 1000 + STALE_MS, busy)).toEqual(EMPTY_STATE);
  const both = step(small, 'ben', 5000);
  // While one session remains, the mode is kept; only the last one to leave resets it.
  expect(prune(both, 1000 + QUIET_MS)).toMatchObject({ mode: 'minimized', sessions: [{ agentId: 'ben' }] });
  expect([nextChangeAt(both), nextChangeAt(EMPTY_STATE)]).toEqual([1000 + QUIET_MS, null]);
});
