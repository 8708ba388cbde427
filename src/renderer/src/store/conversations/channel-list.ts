import { isGeneralChannelName } from '@/lib/channel-names';
import type { Channel } from '@/lib/records/messages';
import { type Change, Journal } from '@/store/journal';

/** Named channels before direct messages; the general one first, the latest conversation first. */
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

/** The list with the record's fields laid over the one of the same id, or with the record at its end. */
export function upsertById<T extends { id: string }>(list: T[], record: T): T[] {
  const held = list.find((entry) => entry.id === record.id);
  if (!held) return [...list, record];
  const fields = Object.keys(record) as (keyof T)[];
  if (fields.every((field) => Object.is(held[field], record[field]))) return list;
  return list.map((entry) => (entry === held ? { ...held, ...record } : entry));
}

/** The list with these fields changed in the record of this id. */
export function patchById<T extends { id: string }>(
  list: T[],
  id: string,
  patch: (record: T) => Partial<T>,
): T[] {
  const held = list.find((entry) => entry.id === id);
  return held ? upsertById(list, { ...patch(held), id } as T) : list;
}

export const channelJournal = new Journal('channels');

/** Every change of the list goes through here, so that late answers can't undo it. */
export const changeChannels = (change: Change<Channel[]>): void => channelJournal.change(change);

export const changeChannel = (channelId: string, change: (channel: Channel) => Partial<Channel>): void =>
  changeChannels((channels) => patchById(channels, channelId, change));

/**
 * The newest message that a channel's unread count already includes. Its event may come after the answer that
 * counted it. A count that was told live includes all that came before, and nothing that comes later.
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

/** A message arrived live. */
export const countMessage = (channelId: string, createdAt: string, unread: boolean): void =>
  changeChannels((channels) => {
    const counts = unread && createdAt > (countedUpTo.get(channelId) ?? '');
    const changed = patchById(channels, channelId, ({ last_message_at: last = '', unread_count }) => ({
      last_message_at: createdAt > last ? createdAt : last,
      unread_count: unread_count + (counts ? 1 : 0),
    }));
    // Only direct messages are ordered by time.
    const direct = changed.some(({ id, kind }) => id === channelId && kind === 'dm');
    return direct && changed !== channels ? sortChannels(changed) : changed;
  });

/** Adds a channel, or lays the fields over it. */
export const putChannel = (channel: Channel): void =>
  changeChannels((channels) => {
    if (channel.unread_count !== undefined) countedUpTo.delete(channel.id);
    return sortChannels(upsertById(channels, channel));
  });
