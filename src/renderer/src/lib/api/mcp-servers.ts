/*
 * Offers the requests that list, connect, change and delete MCP servers, all sent through the
 * Transport it is given. Most answers pass through a reader for a single server; connecting and
 * reconnecting also keep an address for signing in. The calls that connect to, probe or refresh a
 * server run with LONG_TIMEOUT, while the others keep the transport's default.
 */
import { readMcpProbe, readMcpServer, readMcpServerUse } from '@/lib/readers/mcp-servers';
import type { McpApproval, McpAuth, McpServer, McpSignIn, McpTool } from '@/lib/records/mcp-servers';
import { throwUnlessGone } from './api-error';
import { path } from './path';
import { listOf, member, within, withoutEmpty } from './responses';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

interface NewMcpServer {
  url: string;
  name: string;
  auth_type: McpAuth;
}

interface LocalTools {
  link_id: string;
  tools: McpTool[];
}

const readServer = within('server', readMcpServer);
/**
 * Keeps the sign-in address next to the server. If no server can be read, the empty result is
 * passed on as it is, so an address alone never counts as an answer.
 */
const readConnected = (answer: unknown) => {
  const server = readServer(answer);
  return server && { server, authorize_url: member<string | undefined>(answer, 'authorize_url') };
};

export const mcpServerEndpoints = (api: Transport) => {
  // The id goes through path and is encoded there, but `what` is appended as it stands, so it has
  // to be a fixed suffix with its own slash, such as '/refresh'.
  const at = (id: string, what = '') => path`/bolm/mcp-servers/${id}` + what;
  // The patch holds either the name or the approval, so changing one can't overwrite the other.
  // Renaming passes no org.
  const change = (
    id: string,
    patch: { name: string } | { approval: McpApproval },
    org?: string | null,
  ): Promise<McpServer> => api.read(readServer, 'PATCH', at(id), patch, { org });
  return {
    listMcpServers: async () => listOf(await api.req('GET', '/bolm/mcp-servers'), 'servers', readMcpServer),
    getMcpServer: (id: string) => api.read(readServer, 'GET', at(id)),
    probeMcpServer: (url: string) =>
      api.read(readMcpProbe, 'POST', '/bolm/mcp-servers/probe', { url }, LONG_TIMEOUT),
    // The name is taken out so that withoutEmpty decides about it alone. The sign-in fields are
    // spread last and win over fields of the same name.
    createMcpServer: ({ name, ...server }: NewMcpServer, signIn: McpSignIn) =>
      api.read(
        readConnected,
        'POST',
        '/bolm/mcp-servers',
        {
          ...server,
          ...withoutEmpty({ name }),
          ...signIn,
        },
        LONG_TIMEOUT,
      ),
    reconnectMcpServer: (id: string, signIn: McpSignIn) =>
      api.read(readConnected, 'POST', at(id, '/reconnect'), signIn, LONG_TIMEOUT),
    refreshMcpServer: (id: string) =>
      api.read(readServer, 'POST', at(id, '/refresh'), undefined, LONG_TIMEOUT),
    renameMcpServer: (id: string, name: string) => change(id, { name }),
    setMcpApproval: (id: string, approval: McpApproval, org?: string | null) => change(id, { approval }, org),
    createLocalMcpServer: (server: LocalTools & { name: string }) =>
      api.read(readServer, 'POST', '/bolm/mcp-servers/local', server),
    setLocalMcpTools: (id: string, tools: LocalTools) =>
      api.read(readServer, 'PUT', at(id, '/local-tools'), tools),
    deleteMcpServer: async (id: string): Promise<void> => {
      // The path is built before the catch is attached, so the error for an invalid id doesn't
      // reach throwUnlessGone.
      await api.req('DELETE', at(id)).catch(throwUnlessGone);
    },
    getMcpServerAgents: (id: string) => api.read(readMcpServerUse, 'GET', at(id, '/agents')),
    setMcpServerAgents: (id: string, use: { agent_ids: string[]; blocked_tools?: string[] }) =>
      api.read(readServer, 'PUT', at(id, '/agents'), use),
  };
};
