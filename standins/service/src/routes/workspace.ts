import { mcpServers } from '../demo/modules';
import { get, type Route } from '../http/route';

/** What the page asks for once when it loads a workspace. */
export const workspaceRoutes: Route[] = [
  get('/bolm/mcp-servers', (call) => ({ servers: mcpServers(call.world, call.user.id, call.org) })),
];
