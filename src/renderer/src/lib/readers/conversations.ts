/*
 * Checks how much of its context an agent uses; an amount that isn't a number becomes null, so it
 * isn't mistaken for 0.
 */
import type { ContextUsage } from '@/lib/records/conversations';
import { exactly, id, orNull, record, time } from './reader';

const amount = orNull(exactly('number'));

export const readContextUsage = record<ContextUsage>(
  { agent_id: id, context_tokens: amount },
  {
    context_window: amount,
    percent: amount,
    reset_at: orNull(time),
    compress_at: amount,
    last_run_at: orNull(time),
  },
);
