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
  /** Some versions of the service send triggers without an id. */
  id?: string;
  type: string;
  module_name?: string | null;
  event_type?: string | null;
  config?: Record<string, unknown> | null;
  is_active: boolean;
  /** "agent" if the agent created the trigger itself. */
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
  /** Null stands for the device that was used last. */
  os_device_id?: string | null;
  /** Whether the agent may have its own screen. Missing if the service doesn't support screens. */
  desktop_access?: boolean;
  /** The parts of the person's devices that the agent may use, such as the calendar. */
  device_access?: string[];
  /** Whether the agent has the workshop: its own environment with a shell, files and web access. */
  environment_access?: boolean;
  runtime_model_label?: string | null;
  runtime_model_note?: string | null;
  triggers?: AgentTrigger[];
  mailbox?: AgentMailbox | null;
  mailboxes?: AgentMailbox[];
  owner_id?: string | null;
}

/** An agent with the fields that are missing from the list of agents. */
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
