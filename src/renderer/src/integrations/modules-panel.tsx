import { McpServerPanel } from './mcp/mcp-server-panel';
import { ModuleDetailPanel } from './module-detail-panel';
import { useModuleDialogs } from './use-module-dialogs';
import './texts';
import './modules-area.css';

const MCP = 'mcp:';

/** The side panel for a module or for one of the person's MCP servers. */
export function ModulesPanel({ id }: { id: string }) {
  const { node, connect, openSettings, setUpMcp } = useModuleDialogs();
  return (
    <>
      {id.startsWith(MCP) ? (
        <McpServerPanel id={id.slice(MCP.length)} onSetup={setUpMcp} />
      ) : (
        <ModuleDetailPanel name={id} onConnect={connect} onSettings={openSettings} />
      )}
      {node}
    </>
  );
}
