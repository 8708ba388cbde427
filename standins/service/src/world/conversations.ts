/*
 * Carries out what happens to messages and tells the connected clients about it. `say` stores a
 * message, sends it to the channel, moves the author's read mark and then notifies people. Changes
 * and deletions go through `update`, which alters the stored object in place and sends it again.
 * Read marks live in `reads`, and counts are computed from them after each change, so the mark has
 * to be set before an event is built.
 */
import type { Attachment, Channel, MessageAuthor, MessageMeta } from '@/lib/records/messages';
import type { Live } from '../live';
import { mentionsIn } from './mentions';
import type { ChannelRow, Message } from './types';
import { isQuiet, type ReadState } from './unread';
import type { World } from './world';

export interface NewMessage {
  channel: ChannelRow;
  author: MessageAuthor;
  content: string;
  threadRootId?: string | null;
  attachments?: Attachment[];
  meta?: MessageMeta | null;
}

/**
 * Turns Markdown into one line for a notification: "**Hi**", a line break and "# you" become "Hi
 * you".
 */
const plain = (text: string) =>
  text
    .replace(/[*_`#>]/g, '')
    .replace(/\s+/g, ' ')
    .trim();

/** Adds, changes and deletes messages, marks them as read, and notifies the people concerned. */
export class Conversations {
  /** Whether personal details in a text are replaced before agents receive it. */
  isPseudonymised: (org: string | null, text: string) => boolean = () => false;

  constructor(
    private readonly world: World,
    private readonly live: Live,
    readonly reads: ReadState,
  ) {}

  /** Returns a channel with the person's own unread count. */
  view(channel: ChannelRow, userId: string): Channel {
    // Takes out the two ownership fields, so that they don't reach clients with the channel.
    const { org_id: _org, owner_id: _owner, ...rest } = channel;
    return { ...rest, unread_count: this.reads.unread(userId, channel.id, null) };
  }

  /**
   * The message is stored before any event goes out, so whatever looks it up afterwards finds it.
   * `threadRootId` is null for a message outside a thread.
   */
  say({ channel, author, content, threadRootId = null, attachments, meta }: NewMessage): Message {
    const message: Message = {
      id: this.world.messageId(),
      channel_id: channel.id,
      thread_root_id: threadRootId,
      author,
      content,
      created_at: this.world.now(),
      edited_at: null,
      mentions: mentionsIn(this.world, channel, content),
      attachments: attachments ?? [],
      reply_count: 0,
      meta:
        author.type !== 'system' && this.isPseudonymised(channel.org_id, content)
          ? { ...meta, pseudo: true }
          : (meta ?? null),
    };
    // Links uploaded files to the message that now contains them. Attachments without a stored
    // file are skipped.
    for (const attachment of message.attachments ?? []) {
      const file = this.world.files.get(attachment.id);
      if (file) file.message_id = message.id;
    }
    this.world.insert(message);
    this.live.toChannel(channel, 'message.created', message);
    // A person who writes counts as having read the earlier messages, on all their devices.
    if (author.type === 'user' && author.id) {
      // Uses the message's own time, so the mark reaches exactly as far as this message. In a
      // thread, only the thread's mark moves.
      this.readChanged(author.id, channel, threadRootId, message.created_at);
    }
    const root = threadRootId ? this.world.messageById.get(threadRootId) : undefined;
    if (root) this.live.toChannel(channel, 'message.updated', root);
    this.notify(channel, message);
    return message;
  }

  /** Adds an event of the service itself to a conversation. Clients turn `meta` into a text. */
  note(channel: ChannelRow, threadRootId: string | null | undefined, meta: MessageMeta): Message {
    return this.say({ channel, threadRootId, author: this.world.author(null), content: '', meta });
  }

  /**
   * Changes the stored message itself, so everyone who holds the object sees the new values. If
   * its channel no longer exists, the change is kept but no event is sent.
   */
  update(message: Message, change: Partial<Message>) {
    Object.assign(message, change);
    const channel = this.world.channels.get(message.channel_id);
    if (channel) this.live.toChannel(channel, 'message.updated', message);
    return message;
  }

  /**
   * Merges only the top level: a nested value in `change` replaces the old one as a whole.
   */
  updateMeta(message: Message, change: MessageMeta) {
    return this.update(message, { meta: { ...message.meta, ...change } });
  }

  /** Deletes a message's contents. The empty message keeps its place in the conversation. */
  remove(message: Message) {
    // Only `kind` survives from the old `meta`, so a deleted message can still be told apart by
    // its kind.
    const kind = message.meta?.kind;
    for (const attachment of message.attachments ?? []) this.world.files.delete(attachment.id);
    return this.update(message, {
      deleted: true,
      content: '',
      attachments: [],
      meta: { ...(kind ? { kind } : {}), deleted: true },
    });
  }

  /**
   * Sends two events: `read.changed` with the new counts, and `notify.clear` for notifications of
   * this conversation. A null `root` means the channel outside its threads.
   */
  markRead(userId: string, channel: ChannelRow, root: string | null) {
    this.readChanged(userId, channel, root, this.world.now());
    const badge = this.reads.badge(userId);
    this.live.toUser(userId, 'notify.clear', { channel_id: channel.id, thread_root_id: root, badge });
    return badge;
  }

  /**
   * Sets the mark first, because both counts below depend on it. The event calls the total
   * `badge`, while the returned object calls it `unread_conversations`.
   */
  readChanged(userId: string, channel: ChannelRow, root: string | null, lastReadAt: string) {
    this.reads.setRead(userId, channel.id, root, lastReadAt);
    const change = {
      channel_id: channel.id,
      thread_root_id: root,
      unread_count: this.reads.unread(userId, channel.id, root),
      last_read_at: lastReadAt,
      org_id: channel.org_id ?? '',
    };
    const badge = this.reads.badge(userId);
    this.live.toUser(userId, 'read.changed', { ...change, badge });
    return { ...change, unread_conversations: badge };
  }

  /**
   * Returns why a message concerns a person, or null if it doesn't. The first match wins, so a
   * mention in a direct message counts as "mention", not "dm". A plain channel message outside a
   * thread concerns nobody.
   */
  private reason(userId: string, channel: ChannelRow, message: Message) {
    const kind = message.meta?.kind;
    if (kind === 'os_approval' || message.meta?.question) return 'decision';
    if (message.mentions?.includes(userId)) return 'mention';
    if (channel.kind === 'dm') return 'dm';
    if (!message.thread_root_id) return null;
    const root = this.world.messageById.get(message.thread_root_id);
    if (root?.author.id === userId) return 'reply';
    // Leaves out the new message, so that taking part is judged by the rest of the thread.
    const thread = (this.world.messages.get(channel.id) ?? []).filter(
      (entry) => entry.thread_root_id === message.thread_root_id && entry.id !== message.id,
    );
    return root && this.reads.takesPart(userId, channel, root, thread) ? 'thread' : null;
  }

  private notify(channel: ChannelRow, message: Message) {
    if (isQuiet(message)) return;
    // The service itself writes approval requests, but the notification names the agent that asks.
    const author =
      this.world.agents.get(message.author.id ?? String(message.meta?.agent_id)) ?? message.author;
    // A set, because a person with several subscribed connections must be handled only once.
    const listeners = new Set(
      [...this.live.connections].filter((one) => one.notifies).map((one) => one.userId),
    );
    for (const userId of listeners) {
      // Nobody is notified of their own message, or of one in a channel that they can't see.
      if (message.author.id === userId || !this.world.canSee(userId, channel)) continue;
      const root = message.thread_root_id ?? null;
      const reason = this.reason(userId, channel, message);
      // A person who has this very conversation open needs no notification.
      if (!reason || this.live.isLooking(userId, channel.id, root)) continue;
      const payload = {
        reason,
        message_id: message.id,
        channel_id: channel.id,
        thread_root_id: root,
        org_id: channel.org_id,
        org_name: channel.org_id ? this.world.orgs.get(channel.org_id)?.name : null,
        channel: this.view(channel, userId),
        author: { id: author.id, name: author.name },
        text: plain(message.content),
        attachments: message.attachments?.length ?? 0,
        mail_draft: message.meta?.mail_draft ?? null,
        badge: this.reads.badge(userId),
      };
      // The filter keeps the notification away from the person's connections that didn't ask for
      // any.
      this.live.toUser(userId, 'notify.message', payload, (one) => one.notifies);
    }
  }
}
