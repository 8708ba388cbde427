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
  /** Whether the service has stored a value for a secret field. */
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

/** How the service connects to a module on the person's computer. */
export interface ModuleLocalLink {
  /** Missing until the person has chosen how to connect. */
  way?: 'desktop' | 'token';
  device_id?: string;
  device_name?: string;
  account?: string;
  vaults?: { id: string; title: string }[];
}

/** The password manager item that the service used in a test, without its secret value. */
export interface ModuleSecretProbe {
  field: 'password' | 'username' | 'totp';
  item_title: string;
  has_website: boolean;
}

export interface PrivacyNoticeInfo {
  available: boolean;
  /** Whether the module can't be connected without a privacy notice. */
  required?: boolean;
  /** The current version of the notice. */
  hash?: string | null;
  url?: string | null;
  provider?: { type: string; name: string } | null;
  /** The accepted versions of the notice. Missing if the service doesn't report them. */
  accepted?: { user?: string | null; org?: string | null } | null;
}

export interface ModuleRecord {
  module_name: string;
  display_name: string;
  description: string;
  category?: string | null;
  icon?: string | null;
  auth: 'oauth' | 'credentials' | 'none';
  /** Whether the person may enter their own token instead of using `oauth`. */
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

/** A module or MCP server with its settings for one agent. */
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
  /** True if the service doesn't know whether the module is connected. */
  status_unknown?: boolean;
  /** Events that the module reports by itself. */
  events: { event_type: string; label: string; subscribed: boolean }[];
  /** Events for which the service checks the module regularly. */
  polling: { event_type: string; label: string; subscribed: boolean }[];
  tools: { name: string; label?: string; description?: string; blocked: boolean }[];
}
