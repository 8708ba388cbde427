/*
 * Creates the record of an agent's run and appends numbered steps to it. The record is registered
 * in the world at once and then changed in place by the worker, so whoever holds it sees its
 * progress.
 */
import type { RunRow, RunStep } from '../world/types';
import type { World } from '../world/world';

interface RunStart {
  agentId: string;
  channelId: string | null;
  threadRootId: string | null;
  source?: string;
  /**
   * Fills both `message_id` and `prompt_id`. The worker later points `message_id` to the reply,
   * while `prompt_id` keeps the question for a retry.
   */
  promptId?: string;
  /**
   * Without one, the run starts a new chain under its own id.
   */
  chainId?: string;
  hop?: number;
  at?: string;
}

/** Returns a run as clients receive it. They request its steps separately. */
export function runInfo({ steps, dismissed: _dismissed, prompt_id: _prompt, ...info }: RunRow) {
  return { ...info, steps_count: steps.length };
}

export function startRun(world: World, start: RunStart): RunRow {
  const id = world.id('run');
  const run: RunRow = {
    run_id: id,
    agent_id: start.agentId,
    source: start.source ?? 'message',
    status: 'running',
    error: null,
    started_at: start.at ?? world.now(),
    finished_at: null,
    channel_id: start.channelId,
    thread_root_id: start.threadRootId,
    message_id: start.promptId ?? null,
    session_id: null,
    chain_id: start.chainId ?? id,
    hop: start.hop ?? 0,
    posted: [],
    steps: [],
    prompt_id: start.promptId,
  };
  world.runs.set(id, run);
  return run;
}

export function addStep(
  run: RunRow,
  at: string,
  content: { kind: string; [field: string]: unknown },
): RunStep {
  // Numbers start at 1 and follow the array's length, so steps may only be appended. `content` is
  // spread last, so its fields win over those of the same name.
  const step: RunStep = {
    run_id: run.run_id,
    seq: run.steps.length + 1,
    at,
    agent_id: run.agent_id,
    channel_id: run.channel_id ?? null,
    thread_root_id: run.thread_root_id ?? null,
    ...content,
  };
  run.steps.push(step);
  return step;
}
