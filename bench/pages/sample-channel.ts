import type { Channel, Message } from '@/lib/records/messages';
import { SAMPLES } from '@/rich-text/testing/samples';

export const channel: Channel = {
  id: 'c',
  kind: 'channel',
  name: 'bench',
  topic: null,
  members: [],
  unread_count: 0,
};

/** The empty list of unsent messages. Every render gets the same array, as from the store. */
export const NOTHING_PENDING: never[] = [];

/** Returns the nth message. `round` makes its text unique, so that no cache from an earlier round speeds it up. */
export const messageAt = (n: number, round = 0): Message => ({
  id: `${round}-${n}`,
  channel_id: 'c',
  author: { type: 'user', id: `u${n % 3}`, name: `Person ${n % 3}` },
  content: `${SAMPLES[n % SAMPLES.length]} ${round}.${n}`,
  created_at: new Date(1_750_000_000_000 + n * 400_000).toISOString(),
});
