/*
 * Turns cron expressions into short phrases in the current language. Fixed presets are looked up
 * first, then the five fields are matched against a few simple patterns, from steps to daily and
 * weekly times.
 */
import { currentLang, type TextKey, translate } from '@/lib/texts/translate';
import './texts';

const PRESETS: Record<string, TextKey> = {
  '*/15 * * * *': 'cron.every15',
  '*/30 * * * *': 'cron.every30',
  '0 * * * *': 'cron.hourly',
  '0 8 * * *': 'cron.daily8',
  '0 9 * * 1-5': 'cron.weekdays9',
  '0 8 * * 1': 'cron.monday8',
};

/**
 * Sunday comes first because the cron weekday, 0 to 6, is used as the index.
 */
const WEEKDAYS = {
  de: ['Sonntags', 'Montags', 'Dienstags', 'Mittwochs', 'Donnerstags', 'Freitags', 'Samstags'],
  en: ['Sundays', 'Mondays', 'Tuesdays', 'Wednesdays', 'Thursdays', 'Fridays', 'Saturdays'],
};

const isNumber = (field: string) => /^\d+$/.test(field);

/** Describes a schedule in a few words. Expressions without a description are returned unchanged. */
export function cronText(expression: string): string {
  const preset = PRESETS[expression.trim()];
  if (preset) return translate(preset);
  const fields = expression.trim().split(/\s+/);
  if (fields.length !== 5) return expression;
  const [minute, hour, day, month, weekday] = fields as [string, string, string, string, string];
  if (day !== '*' || month !== '*') return expression;

  const step = (field: string) => /^\*\/(\d+)$/.exec(field)?.[1];
  if (weekday === '*' && hour === '*' && step(minute)) return translate('cron.everyN', { n: step(minute)! });
  if (!isNumber(minute)) return expression;
  if (weekday === '*' && step(hour)) return translate('cron.everyNh', { n: step(hour)! });
  if (!isNumber(hour)) return expression;

  const german = currentLang() === 'de';
  const clock = `${hour.padStart(2, '0')}:${minute.padStart(2, '0')}`;
  // German drops full hours, so "07:00" becomes "07" but "07:30" stays.
  const time = german ? clock.replace(/:00$/, '') : clock;
  if (weekday === '*') return translate('cron.dailyAt', { time });
  if (weekday === '1-5') return translate('cron.weekdaysAt', { time });
  // Lists, ranges other than 1-5 and 7 for Sunday have no phrase.
  if (!/^[0-6]$/.test(weekday)) return expression;
  return translate('cron.weeklyAt', { day: WEEKDAYS[german ? 'de' : 'en'][Number(weekday)]!, time });
}
