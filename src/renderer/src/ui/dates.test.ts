// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import {
  formatClock,
  formatDayHeading,
  formatDayMonth,
  formatDayTime,
  formatDayTimeLong,
  formatListTime,
  formatLongDate,
  formatRelative,
  formatShortDate,
  formatWhen,
} from './dates';

/**
 * Months count from 0, so this is noon on Wednesday, 11 March 2026.
 */
const NOW = new Date(2026, 2, 11, 12, 0);
/**
 * Takes local date parts, so the expected texts hold in whichever time zone the tests run.
 */
const at = (...parts: [number, number, number, number, number]) => new Date(...parts).toISOString();

beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => vi.useRealTimers());

describe.each(['de', 'en'] as const)('in %s', (language) => {
  beforeEach(() => setLanguage(language));
  const german = language === 'de';

  // Several rows sit close to a limit. 89 minutes are 1.48 hours and round to 1, while 23 hours 40
  // minutes round to 24 and so give a date. For lists, 5 March 11:59 is one minute more than six
  // days ago, just too old for a weekday.
  it.each([
    [formatRelative, NOW.getTime() - 29_000, german ? 'gerade eben' : 'just now'],
    [formatRelative, NOW.getTime() + 600_000, german ? 'gerade eben' : 'just now'],
    [formatRelative, NOW.getTime() - 89 * 60_000, german ? 'vor 1 Std' : '1 h ago'],
    [formatRelative, at(2026, 2, 10, 12, 20), german ? '10. März, 12:20' : '10 Mar, 12:20'],
    [formatDayHeading, at(2026, 2, 10, 23, 59), german ? 'Gestern' : 'Yesterday'],
    [formatDayHeading, at(2026, 2, 9, 8, 0), german ? 'Montag, 9. März' : 'Monday 9 March'],
    [formatWhen, at(2026, 2, 12, 0, 5), german ? 'Morgen, 00:05' : 'Tomorrow, 00:05'],
    [formatWhen, at(2027, 0, 4, 9, 0), german ? 'Mo., 4. Jan. 2027, 09:00' : 'Mon, 4 Jan 2027, 09:00'],
    [formatDayTime, at(2025, 11, 24, 9, 0), german ? 'Mi., 24. Dez., 09:00' : 'Wed 24 Dec, 09:00'],
    [formatListTime, at(2026, 2, 10, 22, 0), german ? 'gestern' : 'yesterday'],
    [formatListTime, at(2026, 2, 8, 12, 0), german ? 'So' : 'Sun'],
    [formatListTime, at(2026, 2, 5, 11, 59), german ? '5.3.' : '05/03'],
    [formatDayMonth, at(2026, 2, 5, 9, 0), german ? '5. März' : '5 Mar'],
    [formatShortDate, at(2026, 2, 5, 9, 0), german ? '5. März' : 'Mar 5'],
    [formatLongDate, at(2025, 2, 5, 9, 0), german ? '5. März 2025' : '5 March 2025'],
    [formatLongDate, null, '—'],
    [formatClock, 'nonsense', ''],
  ] as const)('%o formats %s', (format, input, text) => {
    expect(format(input)).toBe(text);
  });
});

// Both calls use the same cached formatter, which was created under Berlin time, so New York's
// time must come from the date itself. The day without a time is checked in New York because
// midnight UTC would still be 9 March there. No language is set here: the texts are English
// because the last round above was.
it('shown times follow a change of the computer’s time zone', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  const time = '2026-03-10T23:30:00Z';
  expect(formatDayTimeLong(time)).toBe('Wed 11 Mar, 00:30');
  vi.stubEnv('TZ', 'America/New_York');
  expect(formatDayTimeLong(time)).toBe('Tue 10 Mar, 19:30');
  expect(formatLongDate('2026-03-10')).toBe('10 March 2026');
  vi.unstubAllEnvs();
});
