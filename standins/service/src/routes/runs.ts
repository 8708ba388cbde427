/*
 * Shows the runs of a person's agents and lets them look at the steps, retry a run or dismiss its
 * error. Routes for one run go through `runOf`, while the two lists filter all runs by the agents
 * that belong to the person in the current organisation. A failed run counts as an error until its
 * `dismissed` flag is set.
 */
import { z } from 'zod';
import { runInfo } from '../agents/run';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { get, post, type Route } from '../http/route';
import type { RunRow } from '../world/types';

function runOf(call: Call): RunRow {
  const run = call.world.runs.get(call.param('run'));
  if (!run) throw notFound('Run not found');
  // The result is dropped. The lookup stands here so that it can stop the request if it fails for
  // this person and agent.
  call.world.agent(run.agent_id, call.user.id);
  return run;
}

function errorItem(call: Call, run: RunRow) {
  const channel = call.world.channels.get(run.channel_id ?? '');
  const message = call.world.messageById.get(run.prompt_id ?? '');
  // A run outside a thread, or one whose thread root can't be found, uses its prompt message as
  // the root.
  const root = call.world.messageById.get(run.thread_root_id ?? '') ?? message;
  return {
    run_id: run.run_id,
    agent_id: run.agent_id,
    source: run.source,
    error: run.error,
    failed_at: run.finished_at,
    channel_id: run.channel_id,
    channel: channel ? call.service.talk.view(channel, call.user.id) : null,
    message_id: message?.id,
    message_thread_root_id: message?.thread_root_id ?? null,
    thread_root_id: run.thread_root_id,
    root,
  };
}

export const runRoutes: Route[] = [
  get('/bolm/runs', (call) => {
    const { ids, live } = call.query(z.object({ ids: z.string().optional(), live: z.string().optional() }));
    // The two filters add up: `ids=a,b&live=1` gives runs a and b plus every running one. With
    // neither, the list is empty.
    const wanted = new Set(ids?.split(',') ?? []);
    const mine = new Set(call.world.agentsOf(call.user.id, call.org).map((agent) => agent.id));
    return {
      runs: [...call.world.runs.values()]
        .filter((run) => mine.has(run.agent_id))
        .filter((run) => wanted.has(run.run_id) || (live === '1' && run.status === 'running'))
        .map(runInfo),
    };
  }),
  get('/bolm/runs/:run/steps', (call) => runOf(call).steps),
  post('/bolm/runs/:run/retry', (call) => call.service.agents.retry(runOf(call))),
  post('/bolm/runs/:run/dismiss', (call) => {
    const run = runOf(call);
    // The flag is set before the event goes out, so a client that reloads the errors on receiving
    // it no longer gets this run.
    run.dismissed = true;
    call.service.live.toUser(call.user.id, 'run_errors.changed', { run_id: run.run_id });
  }),
  get('/bolm/run-errors', (call) => {
    const mine = new Set(call.world.agentsOf(call.user.id, call.org).map((agent) => agent.id));
    const errors = [...call.world.runs.values()]
      .filter((run) => run.status === 'failed' && !run.dismissed && mine.has(run.agent_id))
      .map((run) => errorItem(call, run));
    return { errors, total: errors.length };
  }),
];
