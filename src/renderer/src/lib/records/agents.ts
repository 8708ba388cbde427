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
  config?: Record<string, unknown> | null;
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

export interface TemplateInstallAnswer {
  agent: Pick<Agent, 'id' | 'name'>;
  missing_modules?: { module_name: string; alternatives?: string[] }[];
}
