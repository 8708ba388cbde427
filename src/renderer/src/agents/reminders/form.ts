import type { Reminder, ReminderBody } from '@/lib/api/reminders';
import type { TextKey } from '@/lib/texts/translate';
import { REMINDER_KEEP_PLACE } from './place';
import './texts';

const REMINDER_NOTE_MAX = 1000;
const YEAR_MS = 365 * 86_400_000;

export interface ReminderForm {
  /** An ISO time; empty if the input is invalid. */
  fireAt: string;
  note: string;
  place: string;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Formats a time as the value of a `datetime-local` input; empty if it is invalid. */
export function toLocalDateTimeInput(iso: string): string {
  const time = new Date(iso);
  if (Number.isNaN(time.getTime())) return '';
  // While a year is being typed it is still short: "2", "20" …
  const year = String(time.getFullYear()).padStart(4, '0');
  const date = [year, twoDigits(time.getMonth() + 1), twoDigits(time.getDate())].join('-');
  return `${date}T${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}

export function toIsoTime(local: string): string {
  const time = new Date(local);
  return Number.isNaN(time.getTime()) ? '' : time.toISOString();
}

function tomorrowAtNine(now: Date): string {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 9).toISOString();
}

export const reminderFormInit = (
  reminder: Reminder | null,
  place: string,
  now = new Date(),
): ReminderForm => ({
  fireAt: reminder ? (reminder.fire_at ?? '') : tomorrowAtNine(now),
  note: reminder?.note ?? '',
  place,
});

type ReminderProblem = TextKey &
  `reminders.edit.${'timeMissing' | 'past' | 'tooFar' | 'noteMissing' | 'noteTooLong'}`;

/** Returns the first problem that prevents saving a reminder, or null. */
export function validateReminder({ fireAt, note }: ReminderForm, now = Date.now()): ReminderProblem | null {
  const time = Date.parse(fireAt);
  if (Number.isNaN(time)) return 'reminders.edit.timeMissing';
  if (time <= now) return 'reminders.edit.past';
  if (time > now + YEAR_MS) return 'reminders.edit.tooFar';
  const { length } = note.trim();
  if (length === 0) return 'reminders.edit.noteMissing';
  return length > REMINDER_NOTE_MAX ? 'reminders.edit.noteTooLong' : null;
}

const minuteOf = (iso: string | null | undefined) => Math.floor(Date.parse(iso ?? '') / 60_000);

/**
 * Returns all fields of a new reminder, or only the changed fields of an existing one. A time that differs only in its
 * seconds counts as unchanged, because the input doesn't show them.
 */
export function reminderPatch(
  { fireAt, note, place }: ReminderForm,
  reminder: Reminder | null,
  initialPlace: string,
): Partial<ReminderBody> {
  const time = Number.isNaN(Date.parse(fireAt)) ? {} : { fire_at: new Date(fireAt).toISOString() };
  const words = { note: note.trim() };
  if (!reminder) return { ...time, ...words, place: place || 'dm' };
  return {
    ...(minuteOf(fireAt) !== minuteOf(reminder.fire_at) && time),
    ...(words.note !== reminder.note.trim() && words),
    ...(place !== initialPlace && place !== REMINDER_KEEP_PLACE && { place }),
  };
}
