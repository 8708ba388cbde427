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
