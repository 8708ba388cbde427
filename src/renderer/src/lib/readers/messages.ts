/*
 * Checks messages, their attachments and authors, and the channels, threads and labels that
 * contain or group them. Thread items reuse the readers of messages and channels, so the same
 * rules hold wherever a message turns up.
 */
import type {
  Attachment,
  Channel,
  ChannelMember,
  LabelInfo,
  Message,
  MessageAuthor,
  MessageMeta,
  ThreadItem,
} from '@/lib/records/messages';
import { fileName, flag, id, list, number, oneOf, or, orNull, record, text, time } from './reader';

export const readAttachment = record<Attachment>(
  { id, name: fileName, url: text },
  {
    display_url: orNull(text),
    thumbnail_url: orNull(text),
    mime: orNull(text),
    size: number,
    kind: text,
    width: orNull(number),
    height: orNull(number),
    pseudonymization: flag,
    preview_url: text,
  },
);

/**
 * `user` comes first, so an unknown type becomes a user and not the system.
 */
const readAuthor = record<MessageAuthor>(
  { type: oneOf('user', 'agent', 'system'), id: orNull(id) },
  { name: orNull(text) },
);

/** Replaces an invalid author. It must not be the system, whose messages are trusted and rendered differently. */
const UNKNOWN_PERSON: MessageAuthor = { type: 'user', id: null };

const readMeta = record<MessageMeta>(
  {},
  { kind: text, deleted: flag, run_id: text, chain_id: text, hop: number, topic_label: text },
);

/**
 * Without its own id or that of its channel, a message is dropped. An invalid `created_at` only
 * becomes an empty text.
 */
export const readMessage = record<Message>(
  { id, channel_id: id, author: or(readAuthor, UNKNOWN_PERSON), content: text, created_at: time },
  {
    thread_root_id: orNull(id),
    edited_at: orNull(time),
    mentions: list(id),
    attachments: list(readAttachment),
    reply_count: number,
    reply_agents: list(id),
    deleted: flag,
    meta: orNull(readMeta),
  },
);

const readMember = record<ChannelMember>({ type: oneOf('user', 'agent'), id }, {});

export const readChannel = record<Channel>(
  {
    id,
    kind: oneOf('channel', 'dm'),
    name: text,
    topic: orNull(text),
    members: list(readMember),
    unread_count: number,
  },
  { last_message_at: time },
);

/**
 * The channel may be incomplete: `partial` leaves missing members or counts out instead of filling
 * them in. It still needs an id, and without one the whole item is dropped, as it is without a
 * usable root message.
 */
export const readThreadItem = record<ThreadItem>(
  {
    root: readMessage,
    last_reply: orNull(readMessage),
    last_reply_at: orNull(time),
    reply_count: number,
    unread_count: number,
    last_read_at: orNull(time),
    channel: readChannel.partial,
  },
  {},
);

/**
 * The label itself serves as the id, so an entry with an empty label is dropped.
 */
export const readLabel = record<LabelInfo>({ label: id, count: number }, { threads: number, last_at: time });
