import type { MessageMeta } from '@/store/records';

const PREFIXES = {
  schedule: ['Zeitplan: ', 'Schedule: '],
  reminder: ['Erinnerung: ', 'Reminder: '],
};

/** The service writes the kind of the note in front of its text; the page shows it on its own. */
export function stripSchedulePrefix(
  kind: 'schedule' | 'reminder',
  text: string,
  meta?: MessageMeta | null,
): string {
  const channel = meta?.not_member_of;
  const word = kind === 'schedule' ? 'Schedule' : 'Reminder';
  const long =
    typeof channel === 'string' && channel
      ? [`${word} (meant for #${channel}, but no longer a member there): `]
      : [];
  const prefix = [...long, ...PREFIXES[kind]].find((start) => text.startsWith(start)) ?? '';
  return text.slice(prefix.length).trim();
}
