/*
 * Defines the records for runs, using the types of `bolm-ui` for steps and failed runs so that its
 * components can take them directly.
 */
import type { RunErrorItem } from 'bolm-ui/runs/run-errors';
import type { TraceStep } from 'bolm-ui/runs/trace';
import type { Channel, Message } from './messages';

export type RunStep = TraceStep;

export interface RunInfo {
  run_id: string;
  agent_id: string;
  source?: string;
  status: string;
  error?: string | null;
  started_at?: string;
  finished_at?: string | null;
  channel_id?: string | null;
  thread_root_id?: string | null;
  message_id?: string | null;
  chain_id?: string | null;
  hop?: number;
  posted?: { channel_id?: string | null; message_id?: string; thread_root_id?: string | null }[];
  /**
   * Lets further fields through as `unknown`, so their type must be checked before use.
   */
  [field: string]: unknown;
}

/** How several agents agreed on which of them answers a message. */
export interface Situation {
  message_id: string;
  updated_at: string;
  [field: string]: unknown;
}

/**
 * Fills the generic error item with this app's own channel and message types.
 */
export type FailedRun = RunErrorItem<Channel, Message>;
