import type { TraceStep } from 'bolm-ui/runs/trace';

/** The service's records as the page keeps them. Field names are the wire's own. */

export type OrgRole = 'owner' | 'admin' | 'member';

export interface Profile {
  user: {
    id: string;
    email: string;
    firstName?: string | null;
    lastName?: string | null;
    avatarUrl?: string | null;
  };
  current_org?: { id: string; name: string; role?: OrgRole } | null;
  current_org_id?: string | null;
}

export interface Org {
  id: string;
  name: string;
  slug: string;
  role: OrgRole;
  can_manage?: boolean;
  avatar_url?: string | null;
}

/** An organisation as its own settings show it. */
export interface OrgDetail {
  id: string;
  name: string;
  /** Set when it was created. */
  slug: string;
  avatar_url?: string | null;
}

export interface OrgMember {
  user_id: string;
  email: string;
  first_name?: string | null;
  last_name?: string | null;
  role: OrgRole;
  avatar_url?: string | null;
  joined_at?: string | null;
}

export interface OrgInvitation {
  id: string;
  email: string;
  role: OrgRole;
  status: string;
  expires_at?: string | null;
}

/** The data processing agreement between an organisation and the service. */
export interface OrgDpa {
  /** The newest one; not in force before `effective_from`. */
  version: string;
  in_force: boolean;
  effective_from?: string | null;
  changelog?: { de?: string; en?: string } | null;
  /** The one that holds for this organisation now. */
  applies_version: string;
  since?: string | null;
  url: string;
  /** Where a signed copy can be asked for. */
  signed_copy_email: string;
}

export interface Human {
  user_id: string;
  name: string;
  handle?: string | null;
  gender?: string | null;
  timezone?: string | null;
  avatar_url?: string | null;
  /** Set by the page, never by the service. */
  is_me?: boolean;
}

export type AgentState = 'idle' | 'working' | 'waiting' | 'error' | 'sleeping';

export interface AgentStatus {
  state: AgentState;
  current_activity?: string | null;
  current_run_id?: string | null;
  updated_at?: string;
  claim?: unknown;
  waiting_for?: unknown;
  queued?: unknown;
}

export type AgentRuntime = 'zavi' | 'claude_code' | 'codex';

export interface AgentTrigger {
  /** Some services give their triggers none. */
  id?: string;
  type: string;
  module_name?: string | null;
  event_type?: string | null;
  config?: Record<string, unknown>;
  is_active: boolean;
  /** "agent" when the agent set it up itself. */
  created_by?: string | null;
  active?: boolean;
  name?: string | null;
  channel_id?: string | null;
}

export interface AgentMailbox {
  id: string;
  address: string;
  display_name?: string | null;
  state?: string;
  last_error?: string | null;
  send_mode?: string;
}

export interface Agent {
  id: string;
  name: string;
  slug: string;
  kind?: string;
  job?: string | null;
  instructions?: string | null;
  is_active: boolean;
  suspended_reason?: string | null;
  setup_done?: boolean;
  status: AgentStatus;
  runtime?: AgentRuntime;
  model?: string | null;
  icon?: string | null;
  avatar_color?: string | null;
  voice?: string | null;
  voice_effective?: string | null;
  os_access?: 'off' | 'view' | 'control';
  /** Null: the device that was used last. */
  os_device_id?: string | null;
  /** It may have its own screen. Absent where the service knows no screens. */
  desktop_access?: boolean;
  /** Areas of the person's devices, such as the calendar. */
  device_access?: string[];
  /** It has the workshop: an environment of its own with a shell, files and the web. */
  environment_access?: boolean;
  runtime_model_label?: string | null;
  runtime_model_note?: string | null;
  triggers?: AgentTrigger[];
  mailbox?: AgentMailbox | null;
  mailboxes?: AgentMailbox[];
  owner_id?: string | null;
}

/** What only the request for one agent tells. */
export interface AgentDetail extends Agent {
  description?: string | null;
  when_to_use?: string | null;
  self_edit?: boolean;
  color?: string | null;
}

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

/** The trace builder reads what a step holds. */
export type RunStep = TraceStep;

export interface RunInfo {
  run_id: string;
  agent_id: string;
  source?: string;
  status: string;
  error?: string | null;
  started_at?: string;
  finished_at?: string | null;
  channel_id?: string | null;
  thread_root_id?: string | null;
  message_id?: string | null;
  chain_id?: string | null;
  hop?: number;
  posted?: { channel_id?: string | null }[];
  [field: string]: unknown;
}

/** How several agents agreed on who answers a message. */
export interface Situation {
  message_id: string;
  updated_at: string;
  [field: string]: unknown;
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

export interface ModuleLook {
  icon?: string | null;
  color?: string | null;
  category?: string | null;
}

export interface McpTool {
  name: string;
  title?: string;
  description?: string;
  inputSchema?: Record<string, unknown>;
  annotations?: Record<string, unknown>;
}

export type McpApproval = 'never' | 'risky' | 'always';
export type McpAuth = 'oauth' | 'header' | 'none';

export interface McpServer {
  id: string;
  name: string;
  /** Remote servers only; this computer keeps the address of a local one. */
  url?: string;
  description?: string | null;
  icon?: string | null;
  /** Begins with `mcp:`; stands for the server wherever modules are shown. */
  module_name: string;
  location?: 'local' | 'remote';
  /** The computer that serves a local server. */
  device?: { id: string; name: string; online: boolean } | null;
  state: 'ok' | 'auth_required' | 'pending' | 'error' | (string & {});
  last_error?: string | null;
  last_checked_at?: string | null;
  auth_type?: McpAuth;
  header_name?: string | null;
  approval?: McpApproval;
  tools?: McpTool[];
  tools_count?: number;
  agents?: { id: string; name: string }[];
  agents_count?: number;
  agents_available?: number;
}

/** An outside account that agents may think with. */
export interface RuntimeStatus {
  state:
    | 'not_connected'
    | 'starting'
    | 'awaiting_login'
    | 'awaiting_code'
    | 'connected'
    | 'error'
    | (string & {});
  error?: string | null;
  auth_url?: string | null;
  login?: { user_code: string; verification_url: string; expires_in: number } | null;
  account?: { email?: string | null; subscription?: string | null } | null;
  pseudonymization?: string | null;
}

export type BoardState = 'waiting' | 'working' | 'done';

/** One thing that a matter waits for from the person. */
export interface BoardNeed {
  id: string;
  agent_id: string | null;
  text: string | null;
  message_id: string | null;
}

interface BoardPlace {
  kind: 'event' | 'thread' | (string & {});
  channel_id: string | null;
  channel_kind?: Channel['kind'];
  channel_name?: string | null;
  thread_root_id?: string | null;
  message_id?: string | null;
  event_session_id?: string | null;
  event_module?: string | null;
}

export interface BoardCard {
  /** Begins with `need:` when it stands for an open need without a card of its own. */
  id: string;
  title: string;
  summary?: string | null;
  /** One point per line. */
  detail?: string | null;
  /** What is shown; `stored_state` is what the service recorded. */
  state: BoardState;
  stored_state?: BoardState | null;
  running?: boolean;
  stale?: boolean;
  updated_at?: string | null;
  updated_by?: string | null;
  agent_ids: string[];
  needs: BoardNeed[];
  place: BoardPlace;
  merged?: { id: string; title: string }[];
  last_message_at?: string | null;
}

interface StationMessage {
  id: string;
  author_type: string;
  author_id: string | null;
  author_name: string | null;
  content: string;
  created_at: string | null;
}

/** One place that a matter passed through. */
export interface BoardStation {
  id: string;
  channel_id: string;
  channel_kind: Channel['kind'];
  channel_name: string | null;
  thread_root_id: string | null;
  first_message_id: string;
  last_message_id: string;
  agent_ids: string[];
  last_author: { type: string; id: string | null; name: string | null };
  last_text: string;
  last_at: string | null;
  count: number;
  messages: StationMessage[];
}

type SetupActionType =
  | 'create_org'
  | 'create_agent'
  | 'create_channel'
  | 'change_agent'
  | 'enable_privacy'
  | 'connect_module'
  | 'connect_mailbox'
  | 'connect_runtime';

/** The client-side screen that a setup step opens. */
export interface SetupFlow {
  screen: string;
  org_id?: string | null;
  module?: string;
  agent_id?: string;
  runtime?: string;
}

export interface SetupAction {
  kind: 'setup_action';
  id?: string;
  type: SetupActionType | string;
  state: 'pending' | 'running' | 'done' | 'dismissed' | 'failed' | string;
  side?: 'server' | 'client';
  editable?: string[];
  params?: Record<string, unknown>;
  result?: Record<string, unknown> | null;
  error?: { code?: string; message?: string } | null;
  open?: SetupFlow | null;
  decided_at?: string | null;
  completed_at?: string | null;
  opened_at?: string | null;
  title?: string;
  body?: string;
  org_id?: string | null;
  user_id?: string | null;
}
