/*
 * Turns schedules into sentences and labels in the page's language. A trigger's cron expression is
 * parsed into a model, and describeSchedule picks a sentence for it with the words and formats
 * from scheduleLocale. An expression that gives no model gets a general label instead, followed by
 * cronText's wording if it is valid. The title adds a foreign time zone to that summary, while the
 * label of the next run is built separately from a date.
 */
import { currentLang, type TextKey, translate } from '@/lib/texts/translate';
import { cronText } from '@/triggers/cron-text';
import { daysBetween, formatWeekdayDate } from '@/ui/dates';
import { parseScheduleCron, type ScheduleModel, sameDays, WEEKDAY_ORDER } from './model';
import { isCronExpression } from './next-run';
import { defaultTimeZone, type ScheduleTrigger, triggerConfig } from './triggers';
import '../column/texts';
import './texts';

export const SCHEDULE_FREQUENCIES: readonly { freq: ScheduleModel['freq']; label: TextKey }[] = [
  { freq: 'daily', label: 'ac.freq.daily' },
  { freq: 'weekdays', label: 'ac.freq.weekdays' },
  { freq: 'weekly', label: 'ac.freq.weekly' },
  { freq: 'monthly', label: 'ac.freq.monthly' },
  { freq: 'interval', label: 'ac.freq.interval' },
];

/** The weekdays from Sunday on: as a single day, as "every week on this day", and short for buttons. */
export const WEEKDAY_NAMES = {
  de: {
    one: ['Sonntag', 'Montag', 'Dienstag', 'Mittwoch', 'Donnerstag', 'Freitag', 'Samstag'],
    plural: ['sonntags', 'montags', 'dienstags', 'mittwochs', 'donnerstags', 'freitags', 'samstags'],
    short: ['So', 'Mo', 'Di', 'Mi', 'Do', 'Fr', 'Sa'],
  },
  en: {
    one: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
    plural: ['Sundays', 'Mondays', 'Tuesdays', 'Wednesdays', 'Thursdays', 'Fridays', 'Saturdays'],
    short: ['Su', 'Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa'],
  },
};

/**
 * Pads the minutes but not the hour: 8 and 5 give 8:05.
 */
const plainTime = (hour: number, minute: number) => `${hour}:${String(minute).padStart(2, '0')}`;

function englishOrdinal(n: number): string {
  // The last two digits decide first, because 11, 12 and 13 take "th" although they end in 1, 2
  // and 3. So 12 gives 12th, while 22 goes on to its last digit and gives 22nd.
  const tens = n % 100;
  const ending = tens > 10 && tens < 14 ? undefined : { 1: 'st', 2: 'nd', 3: 'rd' }[n % 10];
  return `${n}${ending ?? 'th'}`;
}

/** Returns the texts and formats for a sentence about a schedule, in the page's language. */
function scheduleLocale() {
  const german = currentLang() === 'de';
  const names = WEEKDAY_NAMES[currentLang()];
  return {
    t: translate,
    // Days are indexes into the name lists, so 0 is Sunday and the value must lie between 0 and 6.
    weekday: (day: number) => names.one[day]!,
    weekdayPlural: (day: number) => names.plural[day]!,
    time: (hour: number, minute: number) => `${plainTime(hour, minute)}${german ? ' Uhr' : ''}`,
    ordinal: (n: number) => (german ? `${n}.` : englishOrdinal(n)),
  };
}

/**
 * Needs at least one name. Three names A, B and C become "A, B and C", and a single name is
 * returned without the joining word.
 */
function listed(names: string[], and: string): string {
  const last = names.at(-1)!;
  return names.length > 1 ? `${names.slice(0, -1).join(', ')} ${and} ${last}` : last;
}

/**
 * The cases go from special to general, and their order matters: the last sentence would fit the
 * working week and the weekend too, but would list their days one by one.
 */
export function describeSchedule(model: ScheduleModel, locale = scheduleLocale()): string {
  const { t } = locale;
  const { freq, every: n } = model;
  const time = locale.time(model.hour, model.minute);
  if (freq === 'daily') return t('plan.say.daily', { time });
  if (freq === 'monthly') return t('plan.say.monthly', { day: locale.ordinal(model.dom), time });
  if (freq === 'interval') {
    if (model.unit === 'min') return t('plan.say.everyMin', { n });
    // An interval of one hour has a text of its own, without a number.
    return n <= 1 ? t('plan.say.everyHour') : t('plan.say.everyHours', { n });
  }
  // The order comes from WEEKDAY_ORDER, so the sentence doesn't depend on the order in which the
  // model holds its days.
  const days = WEEKDAY_ORDER.filter((day) => model.days.includes(day));
  // A weekly schedule from Monday to Friday reads the same as one with the frequency for weekdays.
  if (freq === 'weekdays' || sameDays(days, [1, 2, 3, 4, 5])) return t('plan.say.weekdays', { time });
  if (days.length === 1) return t('plan.say.weeklyOne', { day: locale.weekday(days[0]!), time });
  if (sameDays(days, [6, 0])) return t('plan.say.weekend', { time });
  const names = listed(days.map(locale.weekdayPlural), t('plan.say.and'));
  // The list opens the sentence, and the German names are lower case: "montags" has to become
  // "Montags".
  return t('plan.say.weeklyMany', { days: names.charAt(0).toUpperCase() + names.slice(1), time });
}

/** Describes a cron expression in words, even if the editor's controls can't represent it. */
export function scheduleSummary(cron: string): string {
  const model = parseScheduleCron(cron);
  if (model) return describeSchedule(model);
  const custom = translate('ac.sched.custom');
  // The expression is put into words only after it has passed the check; otherwise the general
  // label stands alone.
  return isCronExpression(cron) ? `${custom} · ${cronText(cron)}` : custom;
}

/** Describes when a schedule runs. Includes its time zone if it isn't this computer's. */
export function scheduleTitle(schedule: ScheduleTrigger): string {
  const { cron, timezone } = triggerConfig(schedule);
  const summary = scheduleSummary(cron);
  // A schedule without a stored zone gets no suffix, just like one in this computer's zone.
  return timezone && timezone !== defaultTimeZone() ? `${summary} · ${timezone}` : summary;
}

/** Returns the day and time of the next run, for use within a sentence. */
export function nextRunLabel(time: Date | null): string {
  if (!time) return '';
  // Counts calendar days for the wording: 0 is today, 1 is tomorrow, and other values show the
  // weekday and date.
  const days = daysBetween(new Date(), time);
  const day =
    days === 0 || days === 1
      ? translate(days ? 'ac.tomorrow' : 'ac.today').toLowerCase()
      : formatWeekdayDate(time);
  // The hours are in this computer's time zone, even if the schedule has another one. The German
  // "Uhr" isn't added here, unlike in the sentences above.
  return `${day}, ${plainTime(time.getHours(), time.getMinutes())}`;
}
