// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import {
  buildScheduleCron,
  chooseFrequency,
  DEFAULT_SCHEDULE_MODEL,
  parseScheduleCron,
  type ScheduleModel,
  switchIntervalUnit,
  toggleWeekday,
} from './model';
import { isCronExpression, nextCronRun } from './next-run';
import { nextRunLabel, scheduleSummary } from './words';
import '@/lib/texts/provide-all';

// Many tests expect German texts but some switch to English, and the last one stops the clock.
// Both would otherwise carry over to the next test.
afterEach(() => {
  setLanguage('de');
  vi.useRealTimers();
});

// Different spellings of the same days must give the same text: 7 is Sunday, the order of a list
// doesn't matter, and `0-7` is every day. Schedules beyond the simple controls are called a custom
// rule, followed by the interval or the expression. `every day` isn't an expression, so it isn't
// repeated.
test.each([
  ['0 8 * * *', 'Every day at 8:00', 'Jeden Tag um 8:00 Uhr'],
  ['0 9 * * 1,2,3,4,5', 'Every weekday at 9:00', 'Jeden Werktag um 9:00 Uhr'],
  ['05 9 * * 7', 'Every Sunday at 9:05', 'Jeden Sonntag um 9:05 Uhr'],
  ['0 9 * * 0,6', 'Weekends at 9:00', 'Am Wochenende um 9:00 Uhr'],
  ['0 9 * * 5,1,3', 'Mondays, Wednesdays and Fridays at 9:00', 'Montags, mittwochs und freitags um 9:00 Uhr'],
  ['0 9 * * 0-7', 'Every day at 9:00', 'Jeden Tag um 9:00 Uhr'],
  ['0 8 22 * *', 'Every month on the 22nd at 8:00', 'Jeden Monat am 22. um 8:00 Uhr'],
  ['0 8 12 * *', 'Every month on the 12th at 8:00', 'Jeden Monat am 12. um 8:00 Uhr'],
  ['*/15 * * * *', 'Every 15 minutes', 'Alle 15 Minuten'],
  ['0 * * * *', 'Every hour', 'Jede Stunde'],
  ['0 */2 * * *', 'Every 2 hours', 'Alle 2 Stunden'],
  ['30 */2 * * *', 'Custom rule · Every 2 h', 'Eigene Regel · Alle 2 Std'],
  ['*/7 * * * *', 'Custom rule · Every 7 min', 'Eigene Regel · Alle 7 Min'],
  ['0 8 1 * 1', 'Custom rule · 0 8 1 * 1', 'Eigene Regel · 0 8 1 * 1'],
  ['0 8 * * 5-1', 'Custom rule · 0 8 * * 5-1', 'Eigene Regel · 0 8 * * 5-1'],
  ['every day', 'Custom rule', 'Eigene Regel'],
])('%s is described as "%s"', (cron, english, german) => {
  expect(scheduleSummary(cron)).toBe(german);
  setLanguage('en');
  expect(scheduleSummary(cron)).toBe(english);
});

test('a schedule stays the same when it is converted to a cron expression and back', () => {
  const model = (change: Partial<ScheduleModel>) => ({ ...DEFAULT_SCHEDULE_MODEL, ...change });
  const models = [
    model({ hour: 23, minute: 59 }),
    model({ freq: 'weekdays', days: [1, 2, 3, 4, 5] }),
    model({ freq: 'weekly', days: [0, 1, 6] }),
    model({ freq: 'weekly', days: [1, 2, 3, 5] }),
    model({ freq: 'monthly', dom: 31 }),
    model({ freq: 'interval', every: 1 }),
    model({ freq: 'interval', every: 12 }),
    model({ freq: 'interval', every: 20, unit: 'min' }),
  ];
  // `toEqual` also compares the order of the days, so parsing has to return them in ascending
  // order.
  expect(models.map((each) => parseScheduleCron(buildScheduleCron(each)))).toEqual(models);
  // Three days in a row are joined to a range, and the single Friday follows after a comma.
  expect(buildScheduleCron(models[3]!)).toBe('0 8 * * 1-3,5');
});

test('changing the frequency, the weekdays or the unit always leads to a valid schedule', () => {
  const weekdays = parseScheduleCron('0 8 * * 1-5')!;
  // Only Monday is left of the five days. With all five, the expression would be parsed as
  // `weekdays` again and the choice of `weekly` would be lost.
  const certain = chooseFrequency(weekdays, 'weekly');
  expect(certain.days).toEqual([1]);
  // `toBe` checks that removing the last day returns the very same object.
  expect(toggleWeekday(certain, 1)).toBe(certain);
  const all = [2, 3, 4, 5].reduce(toggleWeekday, certain);
  expect(parseScheduleCron(buildScheduleCron(all))?.freq).toBe('weekdays');
  const hourly = chooseFrequency(certain, 'interval');
  expect(buildScheduleCron(hourly)).toBe('0 * * * *');
  expect(buildScheduleCron(switchIntervalUnit(hourly, 'min'))).toBe('*/15 * * * *');
});

// A match must lie after the given moment, so 8:00:00 leads to the next day. March 13, 2026 is a
// Friday; after it, the weekday alone matches on the 20th. `5/15` means the minutes 5, 20, 35 and
// 50, and 12:50 itself no longer counts. The leap day is 431 days ahead, within the 732 days
// searched.
test.each([
  ['0 8 * * *', '2026-03-10T08:00:00', '2026-03-11T08:00'],
  ['0 8 * * *', '2026-03-10T07:59:59', '2026-03-10T08:00'],
  ['0 8 13 * 5', '2026-03-07T12:00', '2026-03-13T08:00'],
  ['0 8 13 * 5', '2026-03-13T12:00', '2026-03-20T08:00'],
  ['0 8 * * 7', '2026-03-10T12:00', '2026-03-15T08:00'],
  ['5/15 * * * *', '2026-03-10T12:50', '2026-03-10T13:05'],
  ['0 0 29 2 *', '2026-12-25T12:00', '2028-02-29T00:00'],
])('the next run of %s after %s is at %s', (cron, from, next) => {
  expect(nextCronRun(cron, new Date(from))).toEqual(new Date(next));
});

test('a run is skipped in the night when the clocks go forward past its time', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  // On March 29 the clocks jump from 2:00 to 3:00, so a date built for 2:30 reports the hour 3 and
  // is passed over. The expected time has its own offset and doesn't depend on the zone.
  const next = nextCronRun('30 2 * * *', new Date('2026-03-28T12:00:00+01:00'));
  vi.unstubAllEnvs();
  expect(next).toEqual(new Date('2026-03-30T02:30:00+02:00'));
});

test('an invalid expression or one that never matches has no next run', () => {
  const never = ['0 0 30 2 *', '99 * * * *', '0 8 * *', '*/0 * * * *', '0 8 * * MON'];
  // The arrow function is needed, because `map` would otherwise pass the index as the start time.
  expect(never.map((cron) => nextCronRun(cron))).toEqual(never.map(() => null));
  // This check only looks at the number of fields and their characters. It therefore accepts
  // February 30, minute 99 and a step of 0, which have no next run.
  expect(never.map(isCronExpression)).toEqual([true, true, false, true, false]);
});

test('the next run is shown with its day and time', () => {
  // The times have no offset and so are local, which makes the labels the same in every time zone.
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00') });
  const label = (time: string) => nextRunLabel(new Date(time));
  expect(label('2026-03-10T18:05')).toBe('heute, 18:05');
  expect(label('2026-03-11T08:00')).toBe('morgen, 8:00');
  expect(label('2026-03-13T08:00')).toBe('Fr., 13. März, 8:00');
});
