import type { McpServer } from '@/lib/records/mcp-servers';

export const mcpAgentsCount = ({ agents_count, agents }: McpServer): number =>
  agents_count ?? agents?.length ?? 0;

/** Returns whether there are agents but none of them uses the server. */
export const isMcpServerUnused = (server: McpServer): boolean =>
  server.state !== 'pending' && mcpAgentsCount(server) === 0 && server.agents_available !== 0;
