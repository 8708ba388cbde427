export interface ChannelMember {
  type: 'user' | 'agent';
  id: string;
}

export interface Channel {
  id: string;
  kind: 'channel' | 'dm';
  name: string;
  topic: string | null;
  members: ChannelMember[];
  /** The number of unread messages, without replies in threads. */
  unread_count: number;
  last_message_at?: string;
}

export interface Attachment {
  id: string;
  name: string;
  /** An absolute address, or a path on the service, which `resolveAssetUrl` makes absolute. */
  url: string;
  /** A large version of a picture. */
  display_url?: string | null;
  /** A small version of a picture. */
  thumbnail_url?: string | null;
  mime?: string | null;
  size?: number;
  kind?: string;
  width?: number | null;
  height?: number | null;
  /** Whether the service replaced personal details in the file. */
  pseudonymization?: boolean;
  /** The local address of a picture that is still being uploaded. Never sent to the service. */
  preview_url?: string;
}

export type AuthorType = 'user' | 'agent' | 'system';

/** The data of a message apart from its text. `kind` selects special forms of messages, which add their own fields. */
export interface MessageMeta {
  kind?: string;
  deleted?: boolean;
  run_id?: string;
  chain_id?: string;
  hop?: number;
  topic_label?: string;
  [field: string]: unknown;
}

export interface MessageAuthor {
  type: AuthorType;
  id: string | null;
  name?: string | null;
}

export interface Message {
  id: string;
  channel_id: string;
  thread_root_id?: string | null;
  author: MessageAuthor;
  content: string;
  created_at: string;
  edited_at?: string | null;
  /** The ids of the mentioned people and agents. */
  mentions?: string[];
  attachments?: Attachment[];
  reply_count?: number;
  /** The ids of the agents that replied in the message's thread. */
  reply_agents?: string[];
  deleted?: boolean;
  meta?: MessageMeta | null;
}

export interface LabelInfo {
  label: string;
  count: number;
  threads?: number;
  last_at?: string;
}

export interface ThreadItem {
  root: Message;
  last_reply: Message | null;
  last_reply_at: string | null;
  reply_count: number;
  unread_count: number;
  last_read_at: string | null;
  channel: Pick<Channel, 'id'> & Partial<Channel>;
}

export interface ReadChange {
  channel_id: string;
  thread_root_id?: string | null;
  unread_count: number;
  last_read_at?: string;
  /** Empty or null for the personal context. */
  org_id?: string | null;
  badge?: number;
}
