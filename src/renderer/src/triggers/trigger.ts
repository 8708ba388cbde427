/*
 * Turns the untyped trigger in a message's metadata into a checked object and into the texts of a
 * header. `readTrigger` comes first and keeps known fields only; `triggerKindLabel` and
 * `triggerParts` then work on its result. Mails and reminders take their own path in both, because
 * their titles carry a sender or a prefix.
 */
import type { MessageMeta } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { httpUrlOrNull } from '@/rich-text/links';
import { eventTypeLabel, moduleDisplayName } from './module-names';
import { runSourceLabel } from './run-source';
import { stripSchedulePrefix } from './schedule-prefix';

/** The event that started an agent's work, as stored in its messages and runs. */
export interface Trigger {
  kind?: string;
  source?: string;
  module_name?: string;
  module_display_name?: string;
  title?: string;
  event_label?: string;
  event_type?: string;
  url?: string;
  reminder_id?: string;
}

const FIELDS = [
  'kind',
  'source',
  'module_name',
  'module_display_name',
  'title',
  'event_label',
  'event_type',
  'url',
  'reminder_id',
] as const satisfies readonly (keyof Trigger)[];

/** Reads a stored trigger. Fields that contain no text are left out. */
export function readTrigger(value: unknown): Trigger | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  const record = value as Record<string, unknown>;
  const trigger: Trigger = {};
  for (const field of FIELDS) {
    const text = record[field];
    // An empty string is dropped like a wrong type, so a field that is present has text.
    if (typeof text === 'string' && text) trigger[field] = text;
  }
  return trigger;
}

/**
 * A kind or source alone isn't enough; without a title or a module, the message counts as having
 * no trigger.
 */
export function hasTriggerMeta(meta: MessageMeta | null | undefined): boolean {
  const trigger = readTrigger(meta?.trigger);
  return Boolean(trigger?.title || trigger?.module_name);
}

const SENDER_MAX = 90;

/** Splits the title of a mail, which the service writes as sender, colon and subject. */
function splitMailTitle({ title, source, module_name }: Trigger): {
  sender: string | null;
  subject: string;
} {
  const text = title?.trim() ?? '';
  const at = source === 'mail' || module_name === 'mail' ? text.indexOf(': ') : -1;
  // Position 0 would mean an empty sender, and -1 means no separator or no mail. A colon after
  // more than 90 characters is taken as part of the subject. "Anna: Re: Plan" is split at position
  // 4 into "Anna" and "Re: Plan", because only the first colon counts.
  if (at <= 0 || at > SENDER_MAX) return { sender: null, subject: text };
  return { sender: text.slice(0, at), subject: text.slice(at + 2) };
}

/**
 * Goes from the most specific name to the most general. `||` also passes over empty names, so the
 * label for an event is the last resort.
 */
export function triggerKindLabel(trigger: Trigger): string {
  if (trigger.kind === 'reminder') return translate('trigger.reminder');
  if (trigger.module_name === 'mail') return runSourceLabel('mail');
  return (
    trigger.module_display_name ||
    moduleDisplayName(trigger.module_name) ||
    runSourceLabel(trigger.source) ||
    runSourceLabel('module_event')
  );
}

interface TriggerParts {
  kind: string;
  title: string;
  extra: string;
  link: string | null;
}

export function triggerParts(trigger: Trigger): TriggerParts {
  const { sender, subject } = splitMailTitle(trigger);
  const reminder = trigger.kind === 'reminder';
  // A reminder has no event text, since `triggerKindLabel` already names it as a reminder.
  const event = reminder ? '' : trigger.event_label || eventTypeLabel(trigger.event_type);
  const text = reminder ? stripSchedulePrefix('reminder', trigger.title ?? '') : subject;
  // Only the last separator counts: "Report · Done · #12" gives the title "Report · Done" and the
  // extra "#12".
  const at = text.lastIndexOf(' · ');
  return {
    kind: sender ?? event,
    title: at > 0 ? text.slice(0, at) : text,
    extra: at > 0 ? text.slice(at + 3) : '',
    link: httpUrlOrNull(trigger.url),
  };
}
