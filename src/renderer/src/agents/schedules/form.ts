/*
 * Converts between a stored schedule and the flat values of its form, and decides whether those
 * can be saved and when they would run next. `scheduleForm` fills the gaps with defaults, and
 * `scheduleOf` builds the trigger from the result.
 */
import { buildScheduleCron, DEFAULT_SCHEDULE_MODEL } from './model';
import { isCronExpression, nextCronRun } from './next-run';
import { defaultTimeZone, type ScheduleTrigger, triggerConfig } from './triggers';

export interface ScheduleForm {
  cron: string;
  prompt: string;
  active: boolean;
  tz: string;
}

export function scheduleForm(schedule?: ScheduleTrigger): ScheduleForm {
  const config = schedule && triggerConfig(schedule);
  // An empty cron expression or time zone also gets the default, here "0 8 * * 1-5" for the cron
  // expression.
  return {
    cron: config?.cron || buildScheduleCron({ ...DEFAULT_SCHEDULE_MODEL, freq: 'weekdays' }),
    prompt: config?.prompt ?? '',
    active: schedule?.is_active ?? true,
    tz: config?.timezone || defaultTimeZone(),
  };
}

export const isSaveable = ({ cron, prompt }: ScheduleForm): boolean =>
  isCronExpression(cron) && prompt.trim() !== '';

/** Returns when a schedule runs next; null if it is paused, invalid or in another time zone than this computer. */
export const nextRunOf = ({ cron, active, tz }: ScheduleForm): Date | null =>
  active && tz === defaultTimeZone() && isCronExpression(cron) ? nextCronRun(cron) : null;

/**
 * The result carries no id, so whoever saves it must pass the old schedule along to replace it.
 */
export function scheduleOf(
  { cron, prompt, active, tz }: ScheduleForm,
  old?: ScheduleTrigger,
): ScheduleTrigger {
  // The form has no field for the channel, so it is carried over from `old`; without one, the key
  // is left out.
  const channel = old && triggerConfig(old).channel_id;
  return {
    type: 'schedule',
    module_name: null,
    event_type: null,
    config: {
      cron: cron.trim(),
      timezone: tz,
      prompt: prompt.trim(),
      ...(channel && { channel_id: channel }),
    },
    is_active: active,
  };
}
