import { readMcpServer } from '@/lib/readers/mcp-servers';
import { listOf } from './answers';
import type { Transport } from './transport';

export const mcpServerEndpoints = (api: Transport) => ({
  listMcpServers: async () => listOf(await api.req('GET', '/bolm/mcp-servers'), 'servers', readMcpServer),
});
