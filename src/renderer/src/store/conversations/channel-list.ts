import { isGeneralChannelName } from '@/lib/channel-names';
import type { Channel } from '@/lib/records/messages';
import { type Change, Journal } from '@/store/journal';

/** Sorts the general channel first, then other channels by name, then direct conversations by their latest message. */
export function sortChannels(channels: Channel[]): Channel[] {
  return channels.toSorted((a, b) => {
    if (a.kind !== b.kind) return a.kind === 'channel' ? -1 : 1;
    if (a.kind === 'channel') {
      const general = Number(isGeneralChannelName(b.name)) - Number(isGeneralChannelName(a.name));
      return general || a.name.localeCompare(b.name);
    }
    const [first, second] = [a.last_message_at ?? '', b.last_message_at ?? ''];
    return first === second ? 0 : first > second ? -1 : 1;
  });
}

/** Merges the record into the one with the same id, or appends it. Returns the same list if nothing changes. */
export function upsertById<T extends { id: string }>(list: T[], record: T): T[] {
  const held = list.find((entry) => entry.id === record.id);
  if (!held) return [...list, record];
  const fields = Object.keys(record) as (keyof T)[];
  if (fields.every((field) => Object.is(held[field], record[field]))) return list;
  return list.map((entry) => (entry === held ? { ...held, ...record } : entry));
}

/** Changes fields of the record with this id. Returns the same list if nothing changes. */
export function patchById<T extends { id: string }>(
  list: T[],
  id: string,
  patch: (record: T) => Partial<T>,
): T[] {
  const held = list.find((entry) => entry.id === id);
  return held ? upsertById(list, { ...patch(held), id } as T) : list;
}

export const channelJournal = new Journal('channels');

/** All changes to the list must use this function, so that a late response can't undo them. */
export const changeChannels = (change: Change<Channel[]>): void => channelJournal.change(change);

export const changeChannel = (channelId: string, change: (channel: Channel) => Partial<Channel>): void =>
  changeChannels((channels) => patchById(channels, channelId, change));

/**
 * Channel id → time of the newest message that a loaded unread count includes. The live event of that message may
 * arrive later and must not count it again. Counts from live events need no entry, because they arrive in order.
 */
const countedUpTo = new Map<string, string>();

export function noteCounted(channels: readonly Channel[]): void {
  for (const { id, last_message_at: time } of channels) countedUpTo.set(id, time ?? '');
}

export function withUnread(channels: Channel[], channelId: string, count: number): Channel[] {
  countedUpTo.delete(channelId);
  return patchById(channels, channelId, () => ({ unread_count: count }));
}

export const setUnread = (channelId: string, count: number): void =>
  changeChannels((channels) => withUnread(channels, channelId, count));

/** Updates the channel's unread count and order after a message arrived live. */
export const countMessage = (channelId: string, createdAt: string, unread: boolean): void =>
  changeChannels((channels) => {
    const counts = unread && createdAt > (countedUpTo.get(channelId) ?? '');
    const changed = patchById(channels, channelId, ({ last_message_at: last = '', unread_count }) => ({
      last_message_at: createdAt > last ? createdAt : last,
      unread_count: unread_count + (counts ? 1 : 0),
    }));
    // Only direct conversations are sorted by time.
    const direct = changed.some(({ id, kind }) => id === channelId && kind === 'dm');
    return direct && changed !== channels ? sortChannels(changed) : changed;
  });

/** Adds a channel, or updates the given fields if the list already contains it. */
export const putChannel = (channel: Channel): void =>
  changeChannels((channels) => {
    if (channel.unread_count !== undefined) countedUpTo.delete(channel.id);
    return sortChannels(upsertById(channels, channel));
  });
