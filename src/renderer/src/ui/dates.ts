import { serviceNow } from '@shared/service-clock';
import { currentLang, translate } from '@/lib/texts/translate';

export type DateInput = string | number | Date | null | undefined;

export const uiLocale = (): string => (currentLang() === 'en' ? 'en-GB' : 'de-DE');

function dateOf(input: DateInput): Date | null {
  if (input === null || input === undefined || input === '') return null;
  // A date without a time means the same day everywhere, but would be parsed as midnight in UTC.
  const isDay = typeof input === 'string' && /^\d{4}-\d\d-\d\d$/.test(input);
  const date = new Date(isDay ? `${input}T00:00` : input);
  return Number.isNaN(date.getTime()) ? null : date;
}

// Cached, because creating a formatter is far slower than using it. A formatter also keeps the time zone in which it
// was created, even if the computer's changes. So all of them format UTC, and get the local time as if it were UTC.
const formatters = new Map<string, Intl.DateTimeFormat>();

function form(date: Date, options: Intl.DateTimeFormatOptions, locale = uiLocale()): string {
  const key = locale + JSON.stringify(options);
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(locale, { ...options, timeZone: 'UTC' });
    formatters.set(key, formatter);
  }
  return formatter.format(date.getTime() - date.getTimezoneOffset() * 60_000);
}

const clock = (date: Date) => form(date, { hour: '2-digit', minute: '2-digit' });

/** Returns the number of local calendar days from `from` to `date`, regardless of daylight saving time. */
export function daysBetween(from: Date, date: Date): number {
  const day = (d: Date) => Date.UTC(d.getFullYear(), d.getMonth(), d.getDate());
  return Math.round((day(date) - day(from)) / 86_400_000);
}

export function formatClock(input: DateInput): string {
  const date = dateOf(input);
  return date ? clock(date) : '';
}

/** Returns a key that is the same for all times of a local day. */
export function dayKey(input: DateInput): string {
  const date = dateOf(input);
  return date ? `${date.getFullYear()}-${date.getMonth()}-${date.getDate()}` : '';
}

/** Formats the heading above the messages of a day. */
export function formatDayHeading(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const days = daysBetween(new Date(), date);
  if (days === 0) return translate('chat.today');
  if (days === -1) return translate('chat.yesterday');
  return form(date, { weekday: 'long', day: 'numeric', month: 'long' });
}

export function formatRelative(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const minutes = Math.round((serviceNow() - date.getTime()) / 60_000);
  if (minutes < 1) return translate('time.now');
  if (minutes < 60) return translate('time.min', { n: minutes });
  const hours = Math.round(minutes / 60);
  if (hours < 24) return translate('time.h', { n: hours });
  return `${form(date, { day: 'numeric', month: 'short' })}, ${clock(date)}`;
}

/** Formats a day that is near enough to need no year. */
export const formatWeekdayDate = (date: Date): string =>
  form(date, { weekday: 'short', day: 'numeric', month: 'short' });

/** Formats a time in the future, such as that of a reminder. */
export function formatWhen(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const now = new Date();
  const days = daysBetween(now, date);
  if (days === 0) return `${translate('chat.today')}, ${clock(date)}`;
  if (days === 1) return `${translate('reminders.tomorrow')}, ${clock(date)}`;
  const year = date.getFullYear() === now.getFullYear() ? undefined : ('numeric' as const);
  return `${form(date, { weekday: 'short', day: 'numeric', month: 'short', year })}, ${clock(date)}`;
}

export function formatDayTime(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const days = daysBetween(new Date(), date);
  let day = formatWeekdayDate(date);
  if (days === 0) day = translate('chat.today');
  if (days === -1) day = translate('chat.yesterday');
  return `${day}, ${clock(date)}`;
}

const numericDay = (date: Date) => form(date, { day: 'numeric', month: 'numeric' });

/** Formats a time briefly for lists: as the clock time if it is today, else as "yesterday", a weekday or a date. */
export function formatListTime(
  input: DateInput,
  compare: DateInput = Date.now(),
  older: (date: Date) => string = numericDay,
): string {
  const date = dateOf(input);
  const now = dateOf(compare);
  if (!date || !now) return '';
  const days = daysBetween(now, date);
  if (days === 0) return clock(date);
  if (days === -1) return translate('chat.yesterday').toLowerCase();
  const ago = now.getTime() - date.getTime();
  if (ago < 6 * 24 * 3_600_000) return form(date, { weekday: 'short' }).replace('.', '');
  return older(date);
}

/** Formats a date and time that always have the same length, for columns. */
export function formatShortDateTime(input: DateInput): string {
  const date = dateOf(input);
  const two = '2-digit' as const;
  return date ? form(date, { day: two, month: two, hour: two, minute: two }) : '';
}

/** Includes the year only if it isn't the current one. */
export function formatDate(input: DateInput): string {
  const date = dateOf(input);
  const year = date?.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return date ? form(date, { day: 'numeric', month: 'short', year }) : '';
}

/** Formats a weekday and date. Includes the year only if it isn't the current one. */
export function formatLongDay(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const year = date.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return form(date, { weekday: 'long', day: 'numeric', month: 'short', year });
}

/** Formats a date and time. Unlike `formatDayTime`, never says "today" or "yesterday". */
export function formatDayTimeLong(input: DateInput): string {
  const date = dateOf(input);
  const time = { hour: '2-digit', minute: '2-digit' } as const;
  return date ? form(date, { weekday: 'short', day: 'numeric', month: 'short', ...time }) : '';
}

export function formatDateTime(input: DateInput): string {
  const date = dateOf(input);
  return date ? form(date, { dateStyle: 'medium', timeStyle: 'medium' }) : '';
}

export function formatDayMonth(input: DateInput): string {
  const date = dateOf(input);
  return date ? form(date, { day: 'numeric', month: 'short' }) : '';
}

export function formatDayLongMonth(input: DateInput): string {
  const date = dateOf(input);
  return date ? form(date, { day: 'numeric', month: 'long' }) : '';
}

export function formatNumericDate(input: DateInput): string {
  const date = dateOf(input);
  return date ? form(date, { day: 'numeric', month: 'numeric', year: 'numeric' }) : '';
}

export function formatShortYearDate(input: DateInput): string {
  const date = dateOf(input);
  return date ? form(date, { day: 'numeric', month: 'short', year: 'numeric' }) : '';
}

/** Formats a day and month. English dates have the American order, such as "Mar 4". */
export function formatShortDate(input: DateInput): string {
  const date = dateOf(input);
  const locale = currentLang() === 'de' ? 'de-DE' : 'en-US';
  return date ? form(date, { day: 'numeric', month: 'short' }, locale) : '';
}

export function formatLongDate(input: DateInput): string {
  if (input === null || input === undefined || input === '') return '—';
  const date = dateOf(input);
  return date ? form(date, { day: 'numeric', month: 'long', year: 'numeric' }) : '';
}

/** Formats a month for a heading. Includes the year only if it isn't the current one. */
export function formatMonth(input: DateInput): string {
  const date = dateOf(input);
  const year = date?.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return date ? form(date, { month: 'long', year }) : '';
}
