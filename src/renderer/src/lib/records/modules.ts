export interface ModuleLook {
  icon?: string | null;
  color?: string | null;
  category?: string | null;
}

export interface ModuleField {
  key: string;
  label: string;
  description?: string;
  type: 'switch' | 'textarea' | (string & {});
  required?: boolean;
  secret?: boolean;
  /** A secret value is stored at the service. */
  has_value?: boolean;
  value?: boolean | string | null;
  placeholder?: string;
  file_accept?: string;
}

export interface ModuleCheck {
  ok: boolean;
  tool?: string;
  tools_count?: number;
  duration_ms?: number;
  checked_at: string;
  error?: string | null;
}

/** How the service reaches a module that lives on a person's computer. */
export interface ModuleLocalLink {
  /** Absent until the person has chosen one. */
  way?: 'desktop' | 'token';
  device_id?: string;
  device_name?: string;
  account?: string;
  vaults?: { id: string; title: string }[];
}

/** What a test run has used. */
export interface ModuleSecretProbe {
  field: 'password' | 'username' | 'totp';
  item_title: string;
  has_website: boolean;
}

export interface PrivacyNoticeInfo {
  available: boolean;
  /** Nobody may connect the module without a notice. */
  required?: boolean;
  /** The version that a person would accept now. */
  hash?: string | null;
  url?: string | null;
  provider?: { type: string; name: string } | null;
  /** The versions that were accepted; absent where the service doesn't tell. */
  accepted?: { user?: string | null; org?: string | null } | null;
}

export interface ModuleRecord {
  module_name: string;
  display_name: string;
  description: string;
  category?: string | null;
  icon?: string | null;
  auth: 'oauth' | 'credentials' | 'none';
  /** With `oauth`: the person may use an own token instead. */
  manual?: boolean;
  status: 'connected' | 'error' | 'not_connected' | 'not_activated' | (string & {});
  connected: boolean;
  source?: 'user' | 'org' | null;
  via?: string | null;
  org_active?: boolean;
  retired?: { message: string } | null;
  pre_install_url?: string | null;
  local?: ModuleLocalLink | null;
  fields: ModuleField[];
  check?: ModuleCheck | null;
  agents: { id: string; name: string }[];
  updated_at?: string | null;
  privacy_notice?: PrivacyNoticeInfo | null;
  reconnect?: { message: string } | null;
}

/** One module or MCP server as one agent may use it. */
export interface AgentModule {
  module_name: string;
  display_name: string;
  icon?: string | null;
  kind?: 'mcp' | (string & {});
  description?: string | null;
  enabled: boolean;
  connected: boolean;
  available?: boolean;
  unavailable_reason?: string | null;
  check_error?: string | null;
  org_active?: boolean;
  retired?: boolean;
  /** The service can't tell whether it is connected. */
  status_unknown?: boolean;
  /** What wakes the agent by itself, and what the service looks up regularly for it. */
  events: { event_type: string; label: string; subscribed: boolean }[];
  polling: { event_type: string; label: string; subscribed: boolean }[];
  tools: { name: string; label?: string; description?: string; blocked: boolean }[];
}
