/*
 * Turns the raw fields of a run into what the history shows: a status, a title, a kind, an error,
 * a duration and a step count. The same texts feed the search, so a person can find a run by the
 * words on the screen. Functions that have nothing to say return an empty text, which callers
 * filter out before joining. The day groups rely on the order in which the runs are passed.
 */
import { runErrorReason } from 'bolm-ui/runs/run-errors';
import { isFailedRun, isStoppedRun } from 'bolm-ui/runs/run-status';
import type { RunInfo } from '@/lib/records/runs';
import { currentLang, translate } from '@/lib/texts/translate';
import { runSourceLabel } from '@/triggers/run-source';
import { readTrigger, type Trigger } from '@/triggers/trigger';
import { dayKey, formatLongDay } from '@/ui/dates';

export type RunStatus = 'running' | 'failed' | 'completed' | 'silent' | 'stopped';

/**
 * The order of the checks decides: a stopped run can also have a failed status, and a silent
 * outcome counts only once the run is neither running nor failed.
 */
export function runDisplayStatus(run: RunInfo): RunStatus {
  if (isStoppedRun(run)) return 'stopped';
  if (isFailedRun(run)) return 'failed';
  if (run.status === 'running') return 'running';
  return run.outcome === 'silent' ? 'silent' : 'completed';
}

/**
 * The empty object lets callers destructure a run that has no readable trigger.
 */
const triggerOf = (run: RunInfo): Trigger => readTrigger(run.trigger) ?? {};

export function runTriggerTitle(run: RunInfo): string {
  const { title, event_label, module_display_name } = triggerOf(run);
  // `||` rather than `??`, so that an empty title also falls through to the next name.
  return title || event_label || module_display_name || runSourceLabel(run.source);
}

export function runKind(run: RunInfo): string {
  const { module_display_name, event_label } = triggerOf(run);
  return [module_display_name, event_label].filter(Boolean).join(' · ') || runSourceLabel(run.source);
}

export const runError = ({ error }: RunInfo): string => runErrorReason(error, currentLang());

/** Formats the duration of a run. Returns an empty text if it hasn't ended. */
export function runDuration({ started_at, finished_at }: RunInfo): string {
  // A missing time is parsed as an empty text, which gives NaN and makes the whole difference NaN.
  const ms = Date.parse(finished_at ?? '') - Date.parse(started_at ?? '');
  if (Number.isNaN(ms)) return '';
  // Rounding down keeps 59,900 ms at 59 s instead of 60 s, and the minimum turns 200 ms into 1 s.
  // From 60 s on, minutes are rounded: 90 s is 1.5 and becomes 2.
  const seconds = Math.max(1, Math.floor(ms / 1000));
  return seconds < 60
    ? translate('ac.sec', { n: seconds })
    : translate('ac.min', { n: Math.round(seconds / 60) });
}

export function runSteps({ steps_count: steps }: RunInfo): string {
  if (typeof steps !== 'number' || steps < 1) return '';
  return translate('ac.act.stepsN', { n: steps });
}

/** Returns whether a run matches `query`, which must be trimmed and in lower case. */
export function matchesSearch(run: RunInfo, query: string): boolean {
  const { module_display_name, event_label } = triggerOf(run);
  // The module and the event are listed besides the title, because the title hides them when the
  // trigger has one of its own.
  return [
    runTriggerTitle(run),
    module_display_name,
    event_label,
    runSourceLabel(run.source),
    run.error,
    runError(run),
  ].some((text) => text?.toLocaleLowerCase().includes(query));
}

function dayGroupLabel(time: string | undefined): string {
  const yesterday = new Date();
  // `setDate` rolls over month ends: on 1 March, day 0 is the last day of February.
  yesterday.setDate(yesterday.getDate() - 1);
  if (dayKey(time) === dayKey(Date.now())) return translate('ac.today');
  return dayKey(time) === dayKey(yesterday) ? translate('ac.yesterday') : formatLongDay(time);
}

/** Groups consecutive runs of the same day. */
export function groupByDay(runs: readonly RunInfo[]): { label: string; runs: RunInfo[] }[] {
  const groups: { label: string; runs: RunInfo[] }[] = [];
  for (const run of runs) {
    const label = dayGroupLabel(run.started_at);
    // Only the last group is compared, so the runs must be sorted by time. Otherwise a day would
    // appear as several groups with the same label.
    const last = groups.at(-1);
    if (last?.label === label) last.runs.push(run);
    else groups.push({ label, runs: [run] });
  }
  return groups;
}
