import type { McpAgentChoice } from '@/lib/records/mcp-servers';
import type { McpAssign } from '@/store/types';

/** Until somebody uses the server, all are proposed. */
export function initialAgentSelection(
  agents: readonly McpAgentChoice[],
  mode: McpAssign['mode'],
): ReadonlySet<string> {
  const users = mode === 'manage' ? agents.filter(({ enabled }) => enabled) : [];
  return new Set((users.length ? users : agents).map(({ id }) => id));
}

export const agentSelectionChanged = (
  agents: readonly McpAgentChoice[],
  chosen: ReadonlySet<string>,
  toolsChanged: boolean,
): boolean => toolsChanged || agents.some(({ id, enabled }) => enabled !== chosen.has(id));

/** Without `blocked_tools` each agent keeps its own. */
export const mcpAgentsPayload = (
  agents: readonly McpAgentChoice[],
  chosen: ReadonlySet<string>,
  blocked: ReadonlySet<string>,
  toolsChanged: boolean,
) => ({
  agent_ids: agents.map(({ id }) => id).filter((id) => chosen.has(id)),
  ...(toolsChanged && { blocked_tools: [...blocked].sort() }),
});
