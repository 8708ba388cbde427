/*
 * Builds the readers for runs, their steps and failed runs from the field readers in `./reader`.
 * The first group of each record holds the fields that its type requires, the second those that
 * may be missing.
 */
import type { FailedRun, RunInfo, RunStep } from '@/lib/records/runs';
import { readChannel, readMessage } from './messages';
import { exactly, id, list, number, orNull, record, text, time } from './reader';

const place = record<NonNullable<RunInfo['posted']>[number]>(
  {},
  { channel_id: orNull(id), message_id: id, thread_root_id: orNull(id) },
);

/**
 * An unusable `run_id` rejects the run, whereas a missing `agent_id` or `status` is filled in with
 * an empty text.
 */
export const readRun = record<RunInfo>(
  { run_id: id, agent_id: text, status: text },
  {
    source: text,
    error: orNull(text),
    started_at: time,
    finished_at: orNull(time),
    channel_id: orNull(id),
    thread_root_id: orNull(id),
    message_id: orNull(id),
    chain_id: orNull(id),
    hop: number,
    posted: list(place),
  },
);

/** A step has no id of its own. `run_id` and `seq` identify it. */
export const readRunStep = record<RunStep>(
  {
    run_id: id,
    seq: exactly('number'),
    at: time,
    agent_id: text,
    channel_id: orNull(id),
    thread_root_id: orNull(id),
  },
  { kind: text },
);

/**
 * The embedded channel and message go through their own readers, so they get the same repairs as
 * anywhere else.
 */
export const readRunError = record<FailedRun>(
  { run_id: id, agent_id: text, failed_at: time },
  {
    source: text,
    error: orNull(text),
    channel: orNull(readChannel),
    channel_id: orNull(id),
    message_id: orNull(id),
    message_thread_root_id: orNull(id),
    thread_root_id: orNull(id),
    root: orNull(readMessage),
  },
);
