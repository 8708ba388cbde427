import { registerNames } from 'bolm-ui/names';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { withChangesSince } from '@/lib/late-answers';
import type { McpServer } from '@/lib/records/mcp-servers';
import { counters, getApi, getBridge, getState, setState } from '../state';
import type { McpAssign } from '../types';

/** A server appears wherever modules do, under its own name and icon. */
function rememberMcpIcons(servers: McpServer[]): void {
  registerNames(servers.map(({ name }) => name));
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
  setState(({ mcpServers }) => ({
    mcpServers: [...(mcpServers ?? []).filter((entry) => entry.id !== server.id), server].sort((a, b) =>
      a.name.localeCompare(b.name),
    ),
  }));
  rememberMcpIcons([server]);
}

/** The service has it no more, whoever removed it. */
export function removeMcpServer(serverId: string): void {
  setState(({ mcpServers }) => ({ mcpServers: (mcpServers ?? []).filter((entry) => entry.id !== serverId) }));
  // It may have been one of this computer, which keeps its address and keys.
  getBridge()
    ?.mcpLocal?.forget(serverId)
    .catch(() => {});
}

/**
 * Keeps what the service answers, unless the person works elsewhere by then. Without an answer the change may hold all
 * the same: nobody may take a server for more harmless than it is.
 */
export async function keepMcpServer(answer: Promise<McpServer>): Promise<McpServer> {
  const generation = counters.loadGeneration;
  const server = await answer.catch((failure) => {
    if (!toApiError(failure).refused) void loadMcpServers();
    throw failure;
  });
  if (generation === counters.loadGeneration) upsertMcpServer(server);
  return server;
}

/**
 * Begins before a server is made. The service may make one although its answer gets lost: what this returns finds it, to
 * be asked before another is made.
 */
export function watchForMcpServer(
  isIt: (server: McpServer) => boolean,
): () => Promise<McpServer | undefined> {
  const before = new Set(getState().mcpServers?.map(({ id }) => id));
  return async () =>
    (await getApi()!.listMcpServers()).find((server) => !before.has(server.id) && isIt(server));
}

/** An open request is never replaced. */
export const openMcpAssign = (serverId: string, mode: McpAssign['mode']): void =>
  setState(({ mcpAssign }) => ({ mcpAssign: mcpAssign ?? { serverId, mode } }));

export const closeMcpAssign = (): void => setState({ mcpAssign: null });

/** Servers whose sign-in in the browser an open dialog waits for. */
export const mcpServersAwaitingSignIn = new Set<string>();
