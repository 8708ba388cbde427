import type { ChannelRow, Message } from './types';
import type { World } from './world';

const QUIET = new Set([
  'not_member',
  'member_added',
  'member_removed',
  'context_reset',
  'context_compacted',
  'context_overflow',
  'topic_started',
  'topic_closed',
  'setup_action',
]);

export const isQuiet = (message: Message) => QUIET.has(message.meta?.kind ?? '');

const place = (channelId: string, root: string | null) => `${channelId}:${root ?? ''}`;

const counts = (message: Message, userId: string) =>
  !message.deleted && !isQuiet(message) && message.author.id !== userId;

/** Stores what each person has read, and counts their unread messages. */
export class ReadState {
  constructor(private readonly world: World) {}

  lastRead(userId: string, channelId: string, root: string | null) {
    return this.world.reads.get(userId)?.get(place(channelId, root)) ?? '';
  }

  setRead(userId: string, channelId: string, root: string | null, at: string) {
    const mine = this.world.reads.get(userId) ?? new Map<string, string>();
    this.world.reads.set(userId, mine);
    mine.set(place(channelId, root), at);
  }

  unread(userId: string, channelId: string, root: string | null): number {
    const since = this.lastRead(userId, channelId, root);
    const list = this.world.messages.get(channelId) ?? [];
    let count = 0;
    for (let i = list.length - 1; i >= 0; i -= 1) {
      const message = list[i]!;
      if (message.created_at <= since) break;
      if ((message.thread_root_id ?? null) === root && counts(message, userId)) count += 1;
    }
    return count;
  }

  takesPart(userId: string, channel: ChannelRow, root: Message, replies: readonly Message[]) {
    return (
      channel.kind === 'dm' ||
      [root, ...replies].some((entry) => entry.author.id === userId || entry.mentions?.includes(userId))
    );
  }

  /** Returns the threads in one context in which a person takes part, latest activity first. */
  threads(userId: string, org: string | null) {
    const found = this.world.channelsOf(userId, org).flatMap((channel) => {
      const byRoot = new Map<string, Message[]>();
      for (const message of this.world.messages.get(channel.id) ?? []) {
        if (!message.thread_root_id || message.deleted) continue;
        byRoot.set(message.thread_root_id, [...(byRoot.get(message.thread_root_id) ?? []), message]);
      }
      return [...byRoot].flatMap(([rootId, replies]) => {
        const root = this.world.messageById.get(rootId);
        const last = replies.at(-1);
        if (!root || !last || !this.takesPart(userId, channel, root, replies)) return [];
        return [{ channel, root, replies, last, unread: this.unread(userId, channel.id, rootId) }];
      });
    });
    return found.sort((a, b) => (a.last.created_at < b.last.created_at ? 1 : -1));
  }

  /** Counts the conversations with unread messages in one context. */
  conversations(userId: string, org: string | null): number {
    const main = this.world.channelsOf(userId, org).filter((one) => this.unread(userId, one.id, null) > 0);
    return main.length + this.threads(userId, org).filter((thread) => thread.unread > 0).length;
  }

  contexts(userId: string): (string | null)[] {
    return [null, ...[...this.world.orgs.values()].filter((org) => org.members.has(userId)).map((o) => o.id)];
  }

  /** Returns the number on the app's icon: all conversations with unread messages, in all contexts. */
  badge(userId: string): number {
    return this.contexts(userId).reduce((sum, org) => sum + this.conversations(userId, org), 0);
  }
}
