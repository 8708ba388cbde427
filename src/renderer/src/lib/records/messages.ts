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
  /** Unread top-level messages; thread replies never count here. */
  unread_count: number;
  last_message_at?: string;
}

export interface Attachment {
  id: string;
  name: string;
  /** On the service; made absolute with `resolveAssetUrl`. */
  url: string;
  /** A large rendition of a picture, and a small one. */
  display_url?: string | null;
  thumbnail_url?: string | null;
  mime?: string | null;
  size?: number;
  kind?: string;
  width?: number | null;
  height?: number | null;
  /** The service hid recognised personal details in it. */
  pseudonymization?: boolean;
  /** A local picture of an upload that is still on its way; used unchanged and never sent. */
  preview_url?: string;
}

export type AuthorType = 'user' | 'agent' | 'system';

/** What a message carries beside its text. `kind` selects the special message forms; the rest is theirs. */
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
  /** User and agent ids. */
  mentions?: string[];
  attachments?: Attachment[];
  reply_count?: number;
  /** Agents that answered in its thread. */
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
  /** Empty or null is the personal context. */
  org_id?: string | null;
  badge?: number;
}
