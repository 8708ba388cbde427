import { serviceNow } from '@shared/service-clock';
import { currentLang, translate } from '@/lib/texts/translate';

export type DateInput = string | number | Date | null | undefined;

export const uiLocale = (): string => (currentLang() === 'en' ? 'en-GB' : 'de-DE');

function dateOf(input: DateInput): Date | null {
  if (input === null || input === undefined || input === '') return null;
  // A day without a time is the same day everywhere, but would be read as midnight in London.
  const isDay = typeof input === 'string' && /^\d{4}-\d\d-\d\d$/.test(input);
  const date = new Date(isDay ? `${input}T00:00` : input);
  return Number.isNaN(date.getTime()) ? null : date;
}

// Making a formatter costs far more than using it, and lists ask for hundreds. Each would keep the time zone in which
// it was made, also on a journey: they all write UTC, and get the local time as if it were that.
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

/** Whole calendar days from `from` to `date`, by the local calendar, so clock changes don't matter. */
export function daysBetween(from: Date, date: Date): number {
  const day = (d: Date) => Date.UTC(d.getFullYear(), d.getMonth(), d.getDate());
  return Math.round((day(date) - day(from)) / 86_400_000);
}

export function formatClock(input: DateInput): string {
  const date = dateOf(input);
  return date ? clock(date) : '';
}

/** Equal for two times of the same local day; nothing else about it has a meaning. */
export function dayKey(input: DateInput): string {
  const date = dateOf(input);
  return date ? `${date.getFullYear()}-${date.getMonth()}-${date.getDate()}` : '';
}

/** The heading of a day's messages. */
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

/** A day near enough to need no year. */
export const formatWeekdayDate = (date: Date): string =>
  form(date, { weekday: 'short', day: 'numeric', month: 'short' });

/** A time ahead, such as a reminder's. */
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

/** As short as a list allows: clock, "yesterday", weekday, date. */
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

/** Always equally long, for columns. */
export function formatShortDateTime(input: DateInput): string {
  const date = dateOf(input);
  const two = '2-digit' as const;
  return date ? form(date, { day: two, month: two, hour: two, minute: two }) : '';
}

/** The year only where it isn't this one. */
export function formatDate(input: DateInput): string {
  const date = dateOf(input);
  const year = date?.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return date ? form(date, { day: 'numeric', month: 'short', year }) : '';
}

/** A day by its name and date, with the year where it is another one. */
export function formatLongDay(input: DateInput): string {
  const date = dateOf(input);
  if (!date) return '';
  const year = date.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return form(date, { weekday: 'long', day: 'numeric', month: 'short', year });
}

/** Always by its date, today too. */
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

/** Modules write their English dates in the American way. */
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

/** The heading of a month. */
export function formatMonth(input: DateInput): string {
  const date = dateOf(input);
  const year = date?.getFullYear() === new Date().getFullYear() ? undefined : ('numeric' as const);
  return date ? form(date, { month: 'long', year }) : '';
}
