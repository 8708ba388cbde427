/*
 * Shows a server record's description, tool count and tools, without loading anything itself.
 */
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import './add-texts';
import './add-dialog.css';

/** Lists a server's tools after it was connected. */
export function McpToolsResult({
  server: { description, tools = [], tools_count: n = 0 },
}: {
  server: McpServer;
}) {
  // The heading uses `tools_count`, not the length of the list. A tool titled "Search" and named
  // "find" shows both; if they are equal or the title is missing, the name appears once.
  return (
    <div className="mcpadd">
      {description && <p>{description}</p>}
      <h4>{n === 1 ? translate('mcp.tools1') : translate('mcp.toolsFound', { n })}</h4>
      <ul className="mcpadd-tools">
        {tools.map((tool) => (
          <li key={tool.name}>
            {tool.title || tool.name} {tool.title && tool.title !== tool.name && <code>{tool.name}</code>}
            {tool.description && <small>{tool.description}</small>}
          </li>
        ))}
      </ul>
      <p className="mcps-hint">{translate('mcp.doneHint')}</p>
    </div>
  );
}
