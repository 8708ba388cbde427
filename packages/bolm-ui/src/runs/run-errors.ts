import type { KitLanguage } from '../language';
import { isFailedRun } from './run-status';

/** A failed run that the person has neither restarted nor dismissed. `C` is a channel, `M` a message. */
export interface RunErrorItem<C = unknown, M = unknown> {
  run_id: string;
  agent_id: string;
  source?: string;
  error?: string | null;
  /** ISO time. */
  failed_at: string;
  channel?: C | null;
  channel_id?: string | null;
  message_id?: string | null;
  message_thread_root_id?: string | null;
  thread_root_id?: string | null;
  root?: M | null;
}

export interface RunErrorsState<C = unknown, M = unknown> {
  items: RunErrorItem<C, M>[];
  /** The number of all failed runs, of which the service lists only the newest. */
  total: number;
  loaded: boolean;
  /** The service doesn't offer this list. */
  missing: boolean;
}

export const emptyRunErrors: RunErrorsState<never, never> = {
  items: [],
  total: 0,
  loaded: false,
  missing: false,
};

export const loadedRunErrors = <C, M>(answer: {
  errors: RunErrorItem<C, M>[];
  total: number;
}): RunErrorsState<C, M> => ({
  items: answer.errors,
  total: Math.max(answer.total, answer.errors.length),
  loaded: true,
  missing: false,
});

function withoutRun<C, M>(state: RunErrorsState<C, M>, runId: string): RunErrorsState<C, M> {
  const items = state.items.filter((item) => item.run_id !== runId);
  return items.length === state.items.length ? state : { ...state, items, total: state.total - 1 };
}

/** Removes a restarted run from the list. If it fails again, the next load contains it. */
export const withoutRetriedRun = withoutRun;
export const withoutDismissedRun = withoutRun;

/** Returns whether the list is outdated: it lacks this failed run, or contains it although it hasn't failed. */
export const isRunErrorListOutdated = (
  run: { run_id: string; status?: string; error?: string | null },
  items: readonly { run_id: string }[],
): boolean => isFailedRun(run) !== items.some((item) => item.run_id === run.run_id);

export const countRunErrors = (state: RunErrorsState<unknown, unknown>): number => state.total;

/** Texts for the service's error codes. Any other error is shown as received. */
const REASONS: Record<string, readonly [de: string, en: string]> = {
  timeout: ['Es hat zu lange gedauert', 'It took too long'],
  'connection lost': ['Die Verbindung ist abgerissen', 'The connection was lost'],
};

export const runErrorReason = (error: string | null | undefined, language: KitLanguage): string =>
  error ? (REASONS[error.toLowerCase()]?.[language === 'de' ? 0 : 1] ?? error) : '';
