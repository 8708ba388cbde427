import { registerNames } from 'bolm-ui/names';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { withChangesSince } from '@/lib/late-responses';
import type { McpServer } from '@/lib/records/mcp-servers';
import { counters, getApi, getBridge, getState, setState } from '../state';
import type { McpAssign } from '../types';

/** Registers the servers' names and icons, because views list MCP servers among the modules. */
function rememberMcpIcons(servers: McpServer[]): void {
  registerNames(servers.map(({ name }) => name));
  const looks = servers.map(({ module_name, icon }) => [module_name, { icon: icon ?? null, color: null }]);
  const names = servers.map(({ module_name, name }) => [module_name, name]);
  setState(({ moduleIcons, moduleNames }) => ({
    moduleIcons: { ...moduleIcons, ...Object.fromEntries(looks) },
    moduleNames: { ...moduleNames, ...Object.fromEntries(names) },
  }));
}

/** Never throws. Returns the error if the request failed. */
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
    // Views show a loading state as long as the list is null.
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

/** Removes a server from the state after it was deleted on the service. */
export function removeMcpServer(serverId: string): void {
  setState(({ mcpServers }) => ({ mcpServers: (mcpServers ?? []).filter((entry) => entry.id !== serverId) }));
  // If agents reached the server through this computer, its address and secret headers are stored here. Deletes them.
  getBridge()
    ?.mcpLocal?.forget(serverId)
    .catch(() => {});
}

/**
 * Stores the changed server from the response, unless another workspace was loaded in the meantime. If there is no
 * response, the change may still have been made, so the servers are reloaded.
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
 * Must be called before a server is created. The returned function finds the server if it was created although the
 * response was lost, so that a retry doesn't create a second one.
 */
export function watchForMcpServer(
  isIt: (server: McpServer) => boolean,
): () => Promise<McpServer | undefined> {
  const before = new Set(getState().mcpServers?.map(({ id }) => id));
  return async () =>
    (await getApi()!.listMcpServers()).find((server) => !before.has(server.id) && isIt(server));
}

/** Opens the dialog that asks which agents may use the server, unless this dialog is already open. */
export const openMcpAssign = (serverId: string, mode: McpAssign['mode']): void =>
  setState(({ mcpAssign }) => ({ mcpAssign: mcpAssign ?? { serverId, mode } }));

export const closeMcpAssign = (): void => setState({ mcpAssign: null });

/** The ids of servers with an open dialog that waits for the person's sign-in in the browser. */
export const mcpServersAwaitingSignIn = new Set<string>();
