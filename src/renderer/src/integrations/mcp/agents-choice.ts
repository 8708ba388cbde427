import type { McpAgentChoice, McpServerUse } from '@/lib/records/mcp-servers';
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

/** What the person only saw stands as another device may have changed it since. */
const settled = (chosen: boolean, seen: boolean, now: boolean) => (chosen === seen ? now : chosen);

/**
 * The service takes whole lists: access that was taken away elsewhere must not come back with them. Without
 * `blocked_tools` each agent keeps its own.
 */
export function mcpAgentsPayload(
  now: McpServerUse,
  seen: McpServerUse,
  chosen: ReadonlySet<string>,
  blocked: ReadonlySet<string> | null,
) {
  const uses = (id: string) => seen.agents.some((agent) => agent.id === id && agent.enabled);
  const agents = now.agents.filter(({ id, enabled }) => settled(chosen.has(id), uses(id), enabled));
  const agent_ids = agents.map(({ id }) => id);
  if (!blocked) return { agent_ids };
  const held = new Set(now.blocked_tools);
  const known = new Set(seen.blocked_tools);
  const tools = [...new Set([...held, ...blocked])].sort();
  return {
    agent_ids,
    blocked_tools: tools.filter((tool) => settled(blocked.has(tool), known.has(tool), held.has(tool))),
  };
}
