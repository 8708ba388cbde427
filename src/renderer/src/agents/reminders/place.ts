/*
 * Works out which places can be chosen for an agent's reminder and how they are worded. The
 * options are built from the channels, the agent and the reminder being edited, together with the
 * value to select first. A place that the regular options can't express, such as a thread, gets an
 * extra option that keeps it.
 */
import type { Reminder } from '@/lib/api/reminders';
import type { Channel } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';
import './texts';

/** The value of the option that leaves a reminder in its place. It is never sent. */
export const REMINDER_KEEP_PLACE = 'keep';

/**
 * `name` is set for the two channel kinds only.
 */
interface ReminderPlace {
  kind: 'channel' | 'thread' | 'dm' | 'dmThread';
  name?: string;
}

/**
 * `value` is what the form stores as its place: the word 'dm', a channel id, or the marker for
 * keeping the place. `kind` decides how the label is built.
 */
type PlaceOption =
  | { kind: 'dm'; value: 'dm' }
  | { kind: 'channel'; value: string; name: string }
  | { kind: 'keep'; value: typeof REMINDER_KEEP_PLACE; place: ReminderPlace };

/**
 * The channel kinds need a channel name. The thread id then separates a thread from the
 * conversation around it, for channels and direct messages alike.
 */
export function reminderPlace({ channel_kind, channel_name, thread_root_id }: Reminder): ReminderPlace {
  if (channel_kind === 'channel' && channel_name) {
    return { kind: thread_root_id ? 'thread' : 'channel', name: channel_name };
  }
  return { kind: thread_root_id ? 'dmThread' : 'dm' };
}

const PLACE_TEXTS: Record<ReminderPlace['kind'], TextKey> = {
  channel: 'reminders.place.channel',
  thread: 'reminders.place.thread',
  dm: 'reminders.place.dm',
  dmThread: 'reminders.place.dmThread',
};

export const reminderPlaceLabel = ({ kind, name = '' }: ReminderPlace): string =>
  translate(PLACE_TEXTS[kind], { name });

/**
 * A channel called "general" becomes "#general". After the two checks only the 'keep' kind is
 * left, so `option.place` is available.
 */
export function reminderOptionLabel(option: PlaceOption): string {
  if (option.kind === 'dm') return translate('reminders.edit.placeDm');
  if (option.kind === 'channel') return `#${option.name}`;
  return translate('reminders.edit.placeKeep', { place: reminderPlaceLabel(option.place) });
}

/**
 * The type is compared as well as the id, so a user with the same id doesn't count as the agent.
 */
const isIn = (channel: Channel, agentId: string) =>
  channel.members.some(({ type, id }) => type === 'agent' && id === agentId);

/**
 * Exactly one agent and one user: a direct message with this agent and two users fails on the
 * length.
 */
const isDirect = (channel: Channel, agentId: string) =>
  channel.kind === 'dm' &&
  channel.members.length === 2 &&
  isIn(channel, agentId) &&
  channel.members.some(({ type }) => type === 'user');

/** Returns the places in which a reminder can wake the agent, and the one that is selected at first. */
export function reminderPlaceOptions(
  channels: readonly Channel[],
  agentId: string,
  reminder: Reminder | null,
): { options: PlaceOption[]; initial: string } {
  // `filter` and `map` create new arrays, so `sort` doesn't reorder the caller's channels.
  const own = channels
    .filter((channel) => channel.kind === 'channel' && isIn(channel, agentId))
    .map(({ id, name }): PlaceOption & { kind: 'channel' } => ({
      kind: 'channel',
      value: id,
      name: name ?? '',
    }))
    .sort((a, b) => a.name.localeCompare(b.name));
  const options: PlaceOption[] = [{ kind: 'dm', value: 'dm' }, ...own];
  if (!reminder) return { options, initial: 'dm' };

  const { channel_id: at, channel_kind, thread_root_id } = reminder;
  // Only a reminder outside a thread can match a regular option. One in channel 'c1' starts on
  // 'c1' if the agent is still a member. One without a channel id, or in the direct chat with the
  // agent, starts on 'dm'. Everything else goes on to the 'keep' option.
  if (!thread_root_id) {
    if (channel_kind === 'channel') {
      if (own.some(({ value }) => value === at)) return { options, initial: at! };
    } else if (!at || channels.some((channel) => channel.id === at && isDirect(channel, agentId))) {
      return { options, initial: 'dm' };
    }
  }
  // Offer the reminder's current place even if no other reminder could use it, such as a channel the agent has left.
  const keep: PlaceOption = { kind: 'keep', value: REMINDER_KEEP_PLACE, place: reminderPlace(reminder) };
  // Since this value is also the initial one, saving without touching the place leaves the
  // reminder where it is.
  return { options: [keep, ...options], initial: REMINDER_KEEP_PLACE };
}
