/*
 * Keeps the list of servers in the state and copies their names and icons into the maps that are
 * keyed by module name. A full load combines the answer with the list as it was before and after
 * the request, while single upserts and removals edit the list directly.
 */
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { McpServer } from '@/lib/records/mcp-servers';
import { withChangesSince } from './late-answers';
import { counters, getApi, getState, setState } from './state';

/** A server appears wherever modules do, under its own name and icon. */
function rememberMcpIcons(servers: McpServer[]): void {
  const looks = servers.map(({ module_name, icon }) => [module_name, { icon: icon ?? null, color: null }]);
  const names = servers.map(({ module_name, name }) => [module_name, name]);
  setState(({ moduleIcons, moduleNames }) => ({
    moduleIcons: { ...moduleIcons, ...Object.fromEntries(looks) },
    moduleNames: { ...moduleNames, ...Object.fromEntries(names) },
  }));
}

/** Resolves with the failure, if there was one. */
export async function loadMcpServers(): Promise<ApiError | undefined> {
  const api = getApi();
  if (!api) return undefined;
  // Compared again after the request, so that neither an answer nor a failure from an earlier
  // generation changes the state.
  const generation = counters.loadGeneration;
  const before = getState().mcpServers ?? [];
  try {
    const answer = await api.listMcpServers();
    if (generation !== counters.loadGeneration) return undefined;
    const now = getState().mcpServers ?? before;
    const servers = withChangesSince(answer, before, now, (server) => server.id);
    setState({ mcpServers: servers });
    rememberMcpIcons(servers);
    return undefined;
  } catch (failure) {
    // Views wait as long as the list is null.
    if (generation === counters.loadGeneration && !getState().mcpServers) setState({ mcpServers: [] });
    return toApiError(failure);
  }
}

export function upsertMcpServer(server: McpServer): void {
  // Removing the old entry first keeps one entry per id, and sorting again moves a renamed server
  // to its new place.
  setState(({ mcpServers }) => ({
    mcpServers: [...(mcpServers ?? []).filter((entry) => entry.id !== server.id), server].sort((a, b) =>
      a.name.localeCompare(b.name),
    ),
  }));
  rememberMcpIcons([server]);
}

/**
 * Only the list changes: the name and icon stay in the maps.
 */
export const removeMcpServer = (serverId: string): void =>
  setState(({ mcpServers }) => ({ mcpServers: (mcpServers ?? []).filter((entry) => entry.id !== serverId) }));
