import type { Mailbox } from '@/lib/api/mailboxes';
import type { Agent } from '@/lib/records/agents';
import type { Attachment, Channel, Message } from '@/lib/records/messages';
import type { OrgRole } from '@/lib/records/people';
import type { RunInfo, RunStep } from '@/lib/records/runs';

export type Lang = 'de' | 'en';

export interface User {
  id: string;
  email: string;
  password: string;
  firstName: string;
  lastName: string;
  handle: string;
  gender: string | null;
  timezone: string | null;
  emailVerified: boolean;
  /** The time since which sign-in needs a second factor. Null if it needs none. */
  secondFactorSince: string | null;
  recoveryCodes: Set<string>;
  passkeys: Passkey[];
  exports: AccountExport[];
  currentOrg: string | null;
  settings: Record<string, unknown>;
}

interface AccountExport {
  id: string;
  status: 'pending' | 'running' | 'ready';
  created_at: string;
  expires_at: string;
  size_bytes: number;
  download_url: string;
}

interface Passkey {
  id: string;
  name: string;
  createdAt: string;
  lastUsedAt: string | null;
}

export interface OrgRow {
  id: string;
  name: string;
  slug: string;
  avatar_url: string | null;
  lang: Lang;
  members: Map<string, OrgRole>;
  /** The person who has allowed agents to use external runtimes, and when. */
  runtimeAck?: { userId: string; at: string };
}

/** The context of a record: an organisation, or its owner's personal context. */
export interface Home {
  org_id: string | null;
  owner_id: string;
}

export type AgentRow = Agent & Home & { lang: Lang };
export type ChannelRow = Omit<Channel, 'unread_count'> & Home;
export type RunRow = RunInfo & { steps: RunStep[]; dismissed?: boolean; prompt_id?: string };

export type MailboxRow = Omit<Mailbox, 'has_password' | 'test'> & { password: string };

export interface FileRow {
  record: Attachment;
  channel_id: string;
  owner_id: string;
  bytes: Uint8Array;
  /** Null until a message with this file is sent. */
  message_id: string | null;
}

export interface Invitation {
  id: string;
  org_id: string;
  email: string;
  invited_by: string;
  role: OrgRole;
  status: 'pending' | 'expired' | 'revoked' | 'accepted';
  expires_at: string;
}

export type { Attachment, Message, RunStep };
