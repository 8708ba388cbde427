/*
 * Knows the prefixes of schedule and reminder notes and removes one of them, so that the note's
 * own words remain.
 */
import { textOf } from 'bolm-ui/fields';
import type { MessageMeta } from '@/lib/records/messages';

export type ScheduleKind = 'schedule' | 'reminder';

/** The service writes these prefixes in German or English. */
export const SCHEDULE_PREFIXES: Record<ScheduleKind, readonly string[]> = {
  schedule: ['Zeitplan: ', 'Schedule: '],
  reminder: ['Erinnerung: ', 'Reminder: '],
};

export function stripSchedulePrefix(kind: ScheduleKind, text: string, meta?: MessageMeta | null): string {
  const channel = textOf(meta?.not_member_of);
  const word = kind === 'schedule' ? 'Schedule' : 'Reminder';
  const prefixes = [...SCHEDULE_PREFIXES[kind]];
  // This longer prefix contains the channel's name, so it can't be part of the fixed list. Without
  // a match, the text is only trimmed.
  if (channel) prefixes.unshift(`${word} (meant for #${channel}, but no longer a member there): `);
  const prefix = prefixes.find((start) => text.startsWith(start)) ?? '';
  return text.slice(prefix.length).trim();
}
