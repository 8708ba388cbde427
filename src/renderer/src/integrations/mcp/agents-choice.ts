import type { McpAgentChoice, McpServerUse } from '@/lib/records/mcp-servers';
import type { McpAssign } from '@/store/types';

/** Returns the agents to preselect: those that use the server, or all if none does or it was just connected. */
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

/** Returns the person's choice if they changed it, otherwise the latest value, which may come from another device. */
const settled = (chosen: boolean, seen: boolean, now: boolean) => (chosen === seen ? now : chosen);

/**
 * Returns the complete lists that the service expects. They include what another device has changed since the dialog
 * opened. Without `blocked_tools`, each agent keeps its own blocked tools.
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
