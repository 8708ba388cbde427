import { id, orNull, record, text, time } from '@/lib/readers/reader';
import { path } from './path';
import { shownListOf } from './responses';
import type { Transport } from './transport';

/** A reminder wakes an agent once, in the chosen conversation. */
export interface Reminder {
  id: string;
  fire_at?: string | null;
  note: string;
  /** "user" or "agent". */
  created_by: string;
  channel_id?: string | null;
  /** "channel", or anything else for a direct message. */
  channel_kind?: string;
  channel_name?: string | null;
  thread_root_id?: string | null;
}

export interface ReminderBody {
  fire_at: string;
  note: string;
  /** "dm" or the id of a channel. */
  place: string;
}

const readReminder = record<Reminder>(
  { id, note: text, created_by: text },
  {
    fire_at: orNull(time),
    channel_id: orNull(id),
    channel_kind: text,
    channel_name: orNull(text),
    thread_root_id: orNull(id),
  },
);

/** Reads the agent's updated list of reminders, which the service returns after every change. */
const remindersIn = (answer: unknown) => shownListOf(answer, 'reminders', readReminder);

export const reminderEndpoints = (api: Transport) => ({
  listReminders: async (agent: string) => remindersIn(await api.req('GET', path`/agents/${agent}/reminders`)),
  createReminder: async (agent: string, reminder: ReminderBody) =>
    remindersIn(await api.req('POST', path`/agents/${agent}/reminders`, reminder)),
  updateReminder: async (agent: string, reminder: string, patch: Partial<ReminderBody>) =>
    remindersIn(await api.req('PATCH', path`/agents/${agent}/reminders/${reminder}`, patch)),
  deleteReminder: async (agent: string, reminder: string): Promise<void> => {
    await api.req('DELETE', path`/agents/${agent}/reminders/${reminder}`);
  },
});
