import { cronFields } from './model';

/** Returns whether a text looks like a cron expression. The page doesn't save any other text. */
export const isCronExpression = (cron: string): boolean =>
  cronFields(cron)?.every((field) => /^[\d*/,-]+$/.test(field)) ?? false;

interface CronField {
  /** Whether the field is `*`. */
  any: boolean;
  has: (value: number) => boolean;
}

/** Returns null for an invalid field. For a weekday, both 0 and 7 are Sunday. */
function parseCronField(field: string, low: number, high: number, weekday = false): CronField | null {
  const values = new Set<number>();
  for (const item of field.split(',')) {
    const parts = /^(\*|\d+)(?:-(\d+))?(?:\/(\d+))?$/.exec(item);
    if (!parts) return null;
    const [, start, end, every] = parts;
    const step = Number(every ?? 1);
    const first = start === '*' ? low : Number(start);
    const last = start === '*' || (!end && every) ? high : Number(end ?? start);
    if (step < 1 || first < low || last < first || last > (weekday ? 7 : high)) return null;
    for (let value = first; value <= last; value += step) values.add(weekday ? value % 7 : value);
  }
  return { any: field === '*', has: (value) => values.has(value) };
}

/** How far to search for the next run: about two years. */
const DAYS_AHEAD = 732;

const upTo = (count: number, from = 0) => Array.from({ length: count - from }, (_, index) => from + index);

/** Returns when a cron expression next matches by this computer's clock; null if it is invalid or never matches. */
export function nextCronRun(cron: string, from = new Date()): Date | null {
  const fields = cronFields(cron);
  if (!fields) return null;
  const minute = parseCronField(fields[0], 0, 59);
  const hour = parseCronField(fields[1], 0, 23);
  const dom = parseCronField(fields[2], 1, 31);
  const month = parseCronField(fields[3], 1, 12);
  const weekday = parseCronField(fields[4], 0, 6, true);
  if (!minute || !hour || !dom || !month || !weekday) return null;

  const isDay = (day: Date) => {
    if (!month.has(day.getMonth() + 1)) return false;
    const byDate = dom.has(day.getDate());
    const byWeekday = weekday.has(day.getDay());
    // If a day of the month and a weekday are given, one match is enough: `13 * 5` means the 13th and every Friday.
    return dom.any || weekday.any ? byDate && byWeekday : byDate || byWeekday;
  };

  const start = new Date(from);
  start.setSeconds(0, 0);
  start.setMinutes(start.getMinutes() + 1);
  for (let ahead = 0; ahead < DAYS_AHEAD; ahead++) {
    const day = new Date(start.getFullYear(), start.getMonth(), start.getDate() + ahead);
    if (!isDay(day)) continue;
    const firstHour = ahead === 0 ? start.getHours() : 0;
    for (const h of upTo(24, firstHour).filter(hour.has)) {
      const firstMinute = ahead === 0 && h === firstHour ? start.getMinutes() : 0;
      for (const m of upTo(60, firstMinute).filter(minute.has)) {
        const time = new Date(day.getFullYear(), day.getMonth(), day.getDate(), h, m);
        // Skip a time that doesn't exist because the clocks go forward that night.
        if (time.getHours() === h && time > from) return time;
      }
    }
  }
  return null;
}
