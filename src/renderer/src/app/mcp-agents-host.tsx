import { useEffect } from 'react';
import { closeMcpAssign } from '@/store/agents/mcp-servers';
import { getState, useStore } from '@/store/state';
import { lazyView } from '@/ui/lazy-view';

const McpAgentsDialog = lazyView(
  async () => (await import('@/integrations/mcp/agents-dialog')).McpAgentsDialog,
);

/** Shows the dialog that asks which agents may use an MCP server. Any part of the page can request it. */
export function McpAgentsHost() {
  const request = useStore((state) => state.mcpAssign);
  const servers = useStore((state) => state.mcpServers);
  const server = request && servers?.find(({ id }) => id === request.serverId);
  const isGone = request !== null && servers !== null && !server;
  useEffect(() => {
    if (isGone) closeMcpAssign();
  }, [isGone]);
  if (!request || !server) return null;
  // A late response must not close a dialog that was opened for another server in the meantime.
  const close = () => {
    if (getState().mcpAssign === request) closeMcpAssign();
  };
  return <McpAgentsDialog key={request.serverId} request={request} server={server} onClose={close} />;
}
