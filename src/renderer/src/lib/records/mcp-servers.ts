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
  /** Only for remote servers. The address of a local server stays on its computer. */
  url?: string;
  description?: string | null;
  icon?: string | null;
  /** Starts with `mcp:` and identifies the server among the modules. */
  module_name: string;
  location?: 'local' | 'remote';
  /** The computer on which a local server runs. */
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

/** The service's findings about an address that the person wants to add as a server. */
export interface McpProbe {
  url: string;
  auth: McpAuth;
  /** `dcr` is dynamic client registration. Without it, the person has to register an application with the server. */
  oauth?: { dcr: boolean } | null;
  suggested_name?: string;
  icon?: string | null;
  /** The name that the server reports. */
  server_info?: { title?: string; name?: string } | null;
  transport?: string;
  tools_count?: number;
  /** The redirect address to enter when the person registers their own application with the server. */
  redirect_uri?: string;
}

export interface McpAgentChoice {
  id: string;
  name: string;
  /** Whether the agent uses the server. */
  enabled: boolean;
  is_active: boolean;
  runtime?: string;
}

export interface McpServerUse {
  server: McpServer;
  agents: McpAgentChoice[];
  /** Null if it differs between the agents that use the server. */
  blocked_tools: string[] | null;
}

/** How the service signs in to a remote server. */
export type McpSignIn =
  { header_name: string; header_value: string } | { client_id?: string; client_secret?: string };
