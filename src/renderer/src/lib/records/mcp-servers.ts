export interface McpTool {
  name: string;
  title?: string;
  description?: string;
  inputSchema?: Record<string, unknown>;
  annotations?: Record<string, unknown>;
}

export type McpApproval = 'never' | 'risky' | 'always';

export const MCP_APPROVAL_MODES: readonly McpApproval[] = ['never', 'risky', 'always'];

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

/** What the service has found at an address before a server is made of it. */
export interface McpProbe {
  url: string;
  auth: McpAuth;
  /** `dcr`: the application can be registered without the person's doing. */
  oauth?: { dcr: boolean } | null;
  suggested_name?: string;
  icon?: string | null;
  /** What the server calls itself. */
  server_info?: { title?: string; name?: string } | null;
  transport?: string;
  tools_count?: number;
  /** To be entered where the person registers an application of their own. */
  redirect_uri?: string;
}

export interface McpAgentChoice {
  id: string;
  name: string;
  /** Uses the server now. */
  enabled: boolean;
  is_active: boolean;
  runtime?: string;
}

export interface McpServerUse {
  server: McpServer;
  agents: McpAgentChoice[];
  /** null: not the same for all who use the server. */
  blocked_tools: string[] | null;
}

/** How the service signs in to a remote server. */
export type McpSignIn =
  { header_name: string; header_value: string } | { client_id?: string; client_secret?: string };
