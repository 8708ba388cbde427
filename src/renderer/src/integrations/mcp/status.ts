import type { McpLocalState } from '@shared/bolm-bridge';
import { shortAddress } from '@shared/mcp-address';
import {
  MCP_APPROVAL_MODES,
  type McpApproval,
  type McpServer,
  type McpTool,
} from '@/lib/records/mcp-servers';
import { hasText, type TextKey, translate } from '@/lib/texts/translate';
import { isMcpServerUnused, mcpAgentsCount } from '@/rules/mcp-servers';
import './texts';
import '../texts';

/** Where a server runs. `elsewhere` is another computer that is online, `offline` one that isn't. */
type McpPlace = 'here' | 'elsewhere' | 'offline' | 'remote';
export type McpStep = 'setup' | 'recheck' | 'reconnect' | 'agents' | null;

export interface McpServerStatus {
  place: McpPlace;
  /** The server belongs to this computer, but its address isn't stored here. */
  missing: boolean;
  /** The server belongs to this computer, where the person has turned local servers off. */
  off: boolean;
  unreachable: boolean;
  /** Something responds at the address, but it isn't an MCP server. */
  foreign: boolean;
  /** The online server only works again after the person has reconnected it. */
  needs: boolean;
  tone?: 'ok' | 'wait' | 'err';
  text: string;
  step: McpStep;
}

export const localEntry = ({ id }: McpServer, local: McpLocalState | undefined) =>
  local?.servers.find((server) => server.id === id);

function placeOf({ location, device }: McpServer, linkId: string | undefined): McpPlace {
  if (location !== 'local') return 'remote';
  if (linkId && device?.id === linkId) return 'here';
  return device?.online ? 'elsewhere' : 'offline';
}

export function mcpUsageText(server: McpServer): string {
  const n = mcpAgentsCount(server);
  if (n > 0) return translate('mcp.usedByN', { n });
  return translate(server.agents_available === 0 ? 'mcp.noAgentsYet' : 'mcp.unused');
}

type Look = [tone: McpServerStatus['tone'], text: TextKey, step: McpStep];

/** How to show a local server after a failed connection attempt, by error code. */
const LOCAL_PROBLEMS: Record<string, Look> = {
  unreachable: ['err', 'mcp.local.unreachable', 'recheck'],
  timeout: ['err', 'mcp.local.unreachable', 'recheck'],
  auth_required: ['wait', 'mcp.badge.pending', 'setup'],
  not_mcp: ['err', 'mcp.badge.error', 'setup'],
};

const REMOTE_PROBLEMS: Record<string, Look> = {
  auth_required: ['wait', 'mcp.badge.auth_required', 'reconnect'],
  pending: ['wait', 'mcp.badge.pending', 'reconnect'],
  error: ['err', 'mcp.badge.error', 'reconnect'],
};

export function mcpServerStatus(server: McpServer, local: McpLocalState | undefined): McpServerStatus {
  const place = placeOf(server, local?.linkId);
  const entry = place === 'here' ? localEntry(server, local) : undefined;
  const missing = place === 'here' && !entry;
  const off = entry !== undefined && local?.enabled === false;
  const problem = entry?.state === 'error' ? (entry.lastError ?? undefined) : undefined;
  const remoteProblem = place === 'remote' ? REMOTE_PROBLEMS[server.state] : undefined;

  const look = (): Look => {
    if (place === 'offline') return [undefined, 'mcp.local.offline', null];
    if (missing) return ['wait', 'mcp.local.missing', 'setup'];
    if (off) return [undefined, 'mcp.local.unreachable', null];
    const trouble = remoteProblem ?? (problem && LOCAL_PROBLEMS[problem]);
    if (trouble) return trouble;
    if (isMcpServerUnused(server)) return [undefined, 'mcp.badge.unused', 'agents'];
    return ['ok', 'mcp.badge.ok', null];
  };
  const [tone, text, step] = look();
  const unreachable = problem === 'unreachable' || problem === 'timeout';
  return {
    place,
    missing,
    off,
    unreachable,
    foreign: problem === 'not_mcp',
    needs: Boolean(remoteProblem),
    tone,
    text: translate(text),
    step,
  };
}

const STEPS = {
  setup: 'mcp.local.setup',
  recheck: 'arm.recheck',
  reconnect: 'mcp.reconnect',
  agents: 'mcp.pickAgents',
} as const;

export const mcpNextStepLabel = (step: McpStep): string => (step ? translate(STEPS[step]) : '');

/** Returns which of the server's tools need approval. By default, these are only the risky tools of local servers. */
export const mcpApprovalOf = ({ approval, location }: McpServer): McpApproval =>
  MCP_APPROVAL_MODES.find((mode) => mode === approval) ?? (location === 'local' ? 'risky' : 'never');

export const isRiskyTool = ({ annotations }: McpTool): boolean => annotations?.readOnlyHint !== true;

export const toolAsksApproval = (mode: McpApproval, tool: McpTool): boolean =>
  mode === 'always' || (mode === 'risky' && isRiskyTool(tool));

export const toolsCountText = (n: number): string => translate('arm.toolsN', { n });

/** Returns the text for an error code that this computer reported for a local server. */
export function localMcpErrorText(code: string, address: string): string {
  const key = `mcp.local.err.${code}`;
  return translate(hasText(key) ? key : 'mcp.local.err.not_mcp', { host: shortAddress(address) });
}
