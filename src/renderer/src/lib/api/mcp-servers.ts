import { readMcpServer } from '@/lib/readers/mcp-servers';
import type { McpApproval, McpAuth, McpServer, McpTool } from '@/lib/records/mcp-servers';
import { given, listOf, member } from './answers';
import { path } from './path';
import type { Transport } from './transport';

export interface McpProbe {
  /** The address the service will use, whatever was typed. */
  url: string;
  auth: McpAuth;
  /** Without `dcr` the person must bring an own client id. */
  oauth?: { dcr?: boolean } | null;
  suggested_name?: string;
  icon?: string | null;
  server_info?: { title?: string; name?: string } | null;
  tools_count?: number;
  transport?: string;
  redirect_uri?: string;
}

export interface McpCredentials {
  header_name?: string;
  header_value?: string;
  client_id?: string;
  client_secret?: string;
}

export interface NewMcpServer extends McpCredentials {
  url: string;
  name?: string;
  auth_type: McpAuth;
}

export interface McpSignIn {
  server: McpServer;
  /** Set when a sign-in in the browser follows. */
  authorize_url?: string | null;
}

export interface McpServerAgents {
  server: McpServer;
  agents: { id: string; name: string; enabled?: boolean; [field: string]: unknown }[];
  blocked_tools?: string[];
}

function createBody(record: NewMcpServer) {
  const { url, name, auth_type, header_name, header_value, client_id, client_secret } = record;
  return {
    url,
    ...given({ name }),
    auth_type,
    ...(auth_type === 'header' && { header_name: header_name || 'Authorization', header_value }),
    ...(auth_type === 'oauth' && client_id && { client_id, ...given({ client_secret }) }),
  };
}

export const mcpServerEndpoints = (api: Transport) => {
  const serverOf = (answer: unknown) => member<McpServer>(answer, 'server');
  const change = async (server: string, patch: object) =>
    serverOf(await api.req('PATCH', path`/bolm/mcp-servers/${server}`, patch));

  return {
    listMcpServers: async () => listOf(await api.req('GET', '/bolm/mcp-servers'), 'servers', readMcpServer),
    getMcpServer: async (server: string) => serverOf(await api.req('GET', path`/bolm/mcp-servers/${server}`)),
    probeMcpServer: (url: string) => api.req<McpProbe>('POST', '/bolm/mcp-servers/probe', { url }),
    createMcpServer: (record: NewMcpServer) =>
      api.req<McpSignIn>('POST', '/bolm/mcp-servers', createBody(record)),
    reconnectMcpServer: async (server: string, credentials: McpCredentials = {}) =>
      api.req<McpSignIn>('POST', path`/bolm/mcp-servers/${server}/reconnect`, credentials),
    refreshMcpServer: async (server: string) =>
      serverOf(await api.req('POST', path`/bolm/mcp-servers/${server}/refresh`)),
    renameMcpServer: (server: string, name: string) => change(server, { name }),
    setMcpApproval: (server: string, approval: McpApproval) => change(server, { approval }),
    deleteMcpServer: async (server: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/mcp-servers/${server}`);
    },

    createLocalMcpServer: async (record: { link_id: string; name: string; tools: McpTool[] }) =>
      serverOf(await api.req('POST', '/bolm/mcp-servers/local', record)),
    setLocalMcpTools: async (server: string, record: { link_id: string; tools: McpTool[] }) =>
      serverOf(await api.req('PUT', path`/bolm/mcp-servers/${server}/local-tools`, record)),

    getMcpServerAgents: async (server: string) =>
      api.req<McpServerAgents>('GET', path`/bolm/mcp-servers/${server}/agents`),
    setMcpServerAgents: async (
      server: string,
      assignment: { agent_ids: string[]; blocked_tools?: string[] },
    ) => api.req<{ server: McpServer }>('PUT', path`/bolm/mcp-servers/${server}/agents`, assignment),
  };
};
