/**
 * A schedule as the editor's controls represent it. The service stores it as a cron expression.
 * Weekdays are numbered from 0, Sunday.
 */
export interface ScheduleModel {
  freq: 'daily' | 'weekdays' | 'weekly' | 'monthly' | 'interval';
  hour: number;
  minute: number;
  days: number[];
  /** Day of the month. */
  dom: number;
  every: number;
  unit: 'min' | 'hour';
}

export const DEFAULT_SCHEDULE_MODEL: Readonly<ScheduleModel> = {
  freq: 'daily',
  hour: 8,
  minute: 0,
  days: [1],
  dom: 1,
  every: 1,
  unit: 'hour',
};

const SCHEDULE_INTERVAL_MINUTES = [5, 10, 15, 20, 30];
/** Only divisors of 24, because cron starts counting again at midnight. */
const SCHEDULE_INTERVAL_HOURS = [1, 2, 3, 4, 6, 8, 12];

export const WEEKDAY_ORDER = [1, 2, 3, 4, 5, 6, 0];
const WORKDAYS = [1, 2, 3, 4, 5];

export const intervalsOf = (unit: ScheduleModel['unit']): number[] =>
  unit === 'min' ? SCHEDULE_INTERVAL_MINUTES : SCHEDULE_INTERVAL_HOURS;

export const sameDays = (some: number[], others: number[]): boolean =>
  some.length === others.length && others.every((day) => some.includes(day));

const sorted = (days: Iterable<number>): number[] => [...new Set(days)].sort((a, b) => a - b);

/** Splits a cron expression into its five fields; null if it has more or fewer. */
export function cronFields(cron: string): [string, string, string, string, string] | null {
  const fields = cron.trim().split(/\s+/);
  return fields.length === 5 ? (fields as [string, string, string, string, string]) : null;
}

function parseCronNumber(field: string, low: number, high: number): number | null {
  const value = /^\d{1,2}$/.test(field) ? Number(field) : -1;
  return value >= low && value <= high ? value : null;
}

/** Parses weekdays such as "1-3,5". Both 0 and 7 are Sunday. */
function parseWeekdayList(field: string): number[] | null {
  const days: number[] = [];
  for (const item of field.split(',')) {
    const [, first, last = first] = /^([0-7])(?:-([0-7]))?$/.exec(item) ?? [];
    if (!first || last! < first) return null;
    for (let day = Number(first); day <= Number(last); day++) days.push(day % 7);
  }
  return sorted(days);
}

function parseInterval(unit: ScheduleModel['unit'], every: number): ScheduleModel | null {
  if (!intervalsOf(unit).includes(every)) return null;
  return { ...DEFAULT_SCHEDULE_MODEL, freq: 'interval', unit, every };
}

const stepOf = (field: string): string | undefined => /^\*\/(\d+)$/.exec(field)?.[1];

/** Returns null for a cron expression that the editor's controls can't represent. */
export function parseScheduleCron(cron: string): ScheduleModel | null {
  const fields = cronFields(cron);
  if (!fields) return null;
  const [minutes, hours, dom, month, weekdays] = fields;
  if (month !== '*') return null;
  const everyDay = dom === '*' && weekdays === '*';

  const minuteStep = stepOf(minutes);
  if (minuteStep && hours === '*' && everyDay) return parseInterval('min', Number(minuteStep));
  const minute = parseCronNumber(minutes, 0, 59);
  if (minute === null) return null;
  const hourStep = hours === '*' ? '1' : stepOf(hours);
  if (hourStep && everyDay) return minute === 0 ? parseInterval('hour', Number(hourStep)) : null;
  const hour = parseCronNumber(hours, 0, 23);
  if (hour === null) return null;

  const model: ScheduleModel = { ...DEFAULT_SCHEDULE_MODEL, hour, minute };
  if (everyDay) return model;
  if (dom === '*') {
    const days = parseWeekdayList(weekdays);
    if (!days) return null;
    if (days.length === 7) return model;
    return { ...model, freq: sameDays(days, WORKDAYS) ? 'weekdays' : 'weekly', days };
  }
  const day = parseCronNumber(dom, 1, 31);
  return day === null || weekdays !== '*' ? null : { ...model, freq: 'monthly', dom: day };
}

/** Formats weekdays for cron. Three or more consecutive days become a range, as in "1-3,5". */
function compressWeekdays(days: number[]): string {
  const runs: number[][] = [];
  for (const day of sorted(days.map((each) => ((each % 7) + 7) % 7))) {
    const run = runs.at(-1);
    if (run?.at(-1) === day - 1) run.push(day);
    else runs.push([day]);
  }
  return runs.map((run) => (run.length > 2 ? `${run[0]}-${run.at(-1)}` : run.join())).join();
}

const within = (value: number, low: number, high: number) => Math.min(high, Math.max(low, Math.round(value)));

export function buildScheduleCron({ freq, hour, minute, days, dom, every, unit }: ScheduleModel): string {
  const time = `${within(minute, 0, 59)} ${within(hour, 0, 23)}`;
  if (freq === 'daily') return `${time} * * *`;
  if (freq === 'weekdays') return `${time} * * 1-5`;
  if (freq === 'monthly') return `${time} ${within(dom, 1, 31)} * *`;
  if (freq === 'weekly') {
    const list = compressWeekdays(days.length ? days : [1]);
    return `${time} * * ${list === '0-6' ? '*' : list}`;
  }
  if (unit === 'min') return `*/${every} * * * *`;
  return every <= 1 ? '0 * * * *' : `0 */${every} * * *`;
}

function switchFrequency(model: ScheduleModel, freq: ScheduleModel['freq']): ScheduleModel {
  if (freq === 'interval' && !intervalsOf(model.unit).includes(model.every)) {
    return { ...model, freq, unit: 'hour', every: 1 };
  }
  if (freq === 'weekly' && model.freq === 'weekdays') return { ...model, freq, days: WORKDAYS };
  if (freq === 'weekly' && model.days.length === 0) return { ...model, freq, days: [1] };
  return { ...model, freq };
}

/**
 * Changes the frequency. If it becomes weekly and the chosen days equal another frequency, such as Monday to Friday,
 * only Monday is chosen.
 */
export function chooseFrequency(model: ScheduleModel, freq: ScheduleModel['freq']): ScheduleModel {
  const next = switchFrequency(model, freq);
  if (freq !== 'weekly' || parseScheduleCron(buildScheduleCron(next))?.freq === 'weekly') return next;
  return { ...next, days: [1] };
}

/** Adds or removes a weekday. The last one can't be removed. */
export function toggleWeekday(model: ScheduleModel, day: number): ScheduleModel {
  if (!model.days.includes(day)) return { ...model, days: sorted([...model.days, day]) };
  if (model.days.length === 1) return model;
  return { ...model, days: model.days.filter((each) => each !== day) };
}

export function switchIntervalUnit(model: ScheduleModel, unit: ScheduleModel['unit']): ScheduleModel {
  return unit === model.unit ? model : { ...model, unit, every: unit === 'min' ? 15 : 1 };
}

export const scheduleHasTime = ({ freq }: ScheduleModel): boolean => freq !== 'interval';
