import { useEffect } from 'react';
import { closeMcpAssign } from '@/store/mcp-servers';
import { getState, useStore } from '@/store/state';
import { lazyView } from '@/ui/lazy-view';

const McpAgentsDialog = lazyView(
  async () => (await import('@/integrations/mcp/agents-dialog')).McpAgentsDialog,
);

/** Asks which agents may use a server, wherever that was wished for. */
export function McpAgentsHost() {
  const request = useStore((state) => state.mcpAssign);
  const servers = useStore((state) => state.mcpServers);
  const server = request && servers?.find(({ id }) => id === request.serverId);
  const isGone = request !== null && servers !== null && !server;
  useEffect(() => {
    if (isGone) closeMcpAssign();
  }, [isGone]);
  if (!request || !server) return null;
  // An answer that comes late must not close what has been opened since.
  const close = () => {
    if (getState().mcpAssign === request) closeMcpAssign();
  };
  return <McpAgentsDialog key={request.serverId} request={request} server={server} onClose={close} />;
}
