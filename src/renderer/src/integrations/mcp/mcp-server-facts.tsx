/*
 * Shows the details of one MCP server: its heading, the notices about its state, a list of facts
 * and a row for each tool. The components hold no state and work from the server record, the
 * status derived from it and, for servers on this computer, the local entry. The status decides
 * which notices and facts appear, so a caller should pass a status computed from the same server
 * and local state.
 */
import type { McpLocalState } from '@shared/bolm-bridge';
import { shortAddress } from '@shared/mcp-address';
import { Icon } from 'bolm-ui/icon';
import { Notice } from 'bolm-ui/notice';
import type { ReactNode } from 'react';
import type { McpApproval, McpServer, McpTool } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { FactList } from '@/ui/area/area-lines';
import { StatusPill } from '@/ui/module-status';
import { McpServerLogo } from './mcp-logo';
import {
  isRiskyTool,
  localEntry,
  localMcpErrorText,
  type McpServerStatus,
  mcpUsageText,
  toolAsksApproval,
  toolsCountText,
} from './status';

interface ServerProps {
  server: McpServer;
  status: McpServerStatus;
  local: McpLocalState | undefined;
}

/**
 * The count uses a ternary because React would print a bare 0 if `tools_count && …` were used.
 */
export const McpServerHero = ({ server, status }: Omit<ServerProps, 'local'>) => (
  <div className="arm-hero">
    <McpServerLogo server={server} size={40} />
    <div>
      <h3>{server.name}</h3>
      <StatusPill s={status} />
      {server.tools_count ? <small> · {toolsCountText(server.tools_count)}</small> : null}
    </div>
  </div>
);

/** Notices that explain why the server can't be used right now. */
export function McpServerNotices({ server, status, local }: ServerProps) {
  // Without a local entry the address is '', which the notices below must cope with.
  const address = localEntry(server, local)?.url ?? '';
  const device = server.device?.name ?? '';
  return (
    <>
      {status.missing && <Notice>{translate('mcp.local.missingHint')}</Notice>}
      {status.off && <Notice>{localMcpErrorText('disabled', address)}</Notice>}
      {status.unreachable && (
        <Notice tone="error">
          {translate('mcp.local.unreachableHint', { host: shortAddress(address) })}
        </Notice>
      )}
      {status.foreign && <Notice tone="error">{localMcpErrorText('not_mcp', address)}</Notice>}
      {status.place === 'offline' && (
        <Notice icon="monitor">{translate('mcp.local.offlineHint', { device })}</Notice>
      )}
      {status.needs && server.last_error && (
        <Notice tone="error">
          {translate('mcp.state.error')}
          <code className="bw-error-line">{server.last_error}</code>
        </Notice>
      )}
    </>
  );
}

export function McpServerFacts({ server, status: { place }, local }: ServerProps) {
  const { url, device, auth_type: auth = 'none', agents = [] } = server;
  // The local entry is used only for a server on this computer; elsewhere its address and headers
  // are left out.
  const entry = place === 'here' ? localEntry(server, local) : undefined;
  const rows: [string, ReactNode][] = [];
  const code = (text: string | undefined) => <code>{text}</code>;
  if (place === 'remote') rows.push([translate('mcp.address'), code(url)]);
  else {
    // Covers the places other than 'remote', which the branch above has handled. 'elsewhere' adds
    // no words, so only the device name is left.
    const where = {
      here: translate('mcp.local.here'),
      offline: translate('mcp.local.offline'),
      elsewhere: '',
    };
    // This computer's own name fills in only when the server runs here and its record names no
    // device. For a device 'Mini' that is offline, the line reads 'Mini · ' and the offline text;
    // empty parts are dropped below.
    const names = [device?.name || (place === 'here' && local?.deviceName), where[place]];
    const runsOn = (
      <span className="mcp-where">
        <Icon name="monitor" size={14} />
        {names.filter(Boolean).join(' · ')}
      </span>
    );
    rows.push([translate('mcp.local.where'), runsOn]);
  }
  if (entry) rows.push([translate('mcp.address'), code(entry.url)]);
  // Lists only the names of the headers, not their values.
  if (entry?.headerKeys.length) rows.push([translate('mcp.local.headers'), entry.headerKeys.join(', ')]);
  if (place === 'remote') rows.push([translate('arm.fact.auth'), translate(`mcp.auth.${auth}`)]);
  const users = agents.map(({ name }) => name).join(', ');
  // The names of the agents come first; with no agents, or only empty names, the general usage
  // text takes their place.
  rows.push([translate('arm.usedBy'), users || mcpUsageText(server)]);
  return <FactList rows={rows} />;
}

export function McpToolRow({ tool, mode }: { tool: McpTool; mode: McpApproval }) {
  const reads = !isRiskyTool(tool);
  // The two flags are independent: one depends on the tool alone, the other also on the approval
  // mode, so it changes as soon as the mode does.
  const flags = [reads && translate('arm.readOnly'), toolAsksApproval(mode, tool) && translate('arm.asks')];
  return (
    <li className="mcp-tool">
      <Icon name={reads ? 'eye' : 'edit'} size={14} />
      <span>{tool.title || tool.name}</span>
      <small>{flags.filter(Boolean).join(' · ')}</small>
      {tool.description && <small className="mcp-tool-about">{tool.description}</small>}
    </li>
  );
}
