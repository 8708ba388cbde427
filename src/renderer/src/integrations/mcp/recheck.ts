import type { McpLocalState } from '@shared/bolm-bridge';
import type { McpServer } from '@/lib/records/mcp-servers';
import { keepMcpServer } from '@/store/agents/mcp-servers';
import { getApi, getBridge } from '@/store/state';
import { errorText } from '@/ui/errors';
import { localEntry, localMcpErrorText, mcpServerStatus } from './status';

/** Reloads a server's tools. It never rejects: it resolves to an error text, which is empty on success. */
export async function recheckMcpServer(server: McpServer, local: McpLocalState | undefined): Promise<string> {
  const api = getApi();
  if (!api) return '';
  try {
    if (mcpServerStatus(server, local).place !== 'here') {
      await keepMcpServer(api.refreshMcpServer(server.id));
      return '';
    }
    const bridge = getBridge()?.mcpLocal;
    const entry = localEntry(server, local);
    if (!bridge || !entry) return '';
    const { name, url, headerKeys } = entry;
    // Null stands for the stored value, which this page never sees.
    const headers = Object.fromEntries(headerKeys.map((key) => [key, null]));
    const found = await bridge.test({ draft: { name, url, headers }, id: server.id });
    if (!found.ok) return localMcpErrorText(found.code, url);
    const { linkId } = await bridge.prepare();
    await keepMcpServer(api.setLocalMcpTools(server.id, { link_id: linkId, tools: found.tools }));
    return '';
  } catch (failure) {
    return errorText(failure);
  }
}
