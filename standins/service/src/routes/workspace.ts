import { mcpServers } from '../demo/modules';
import { get, type Route } from '../http/route';

/** What the page asks for once when it loads a workspace. */
export const workspaceRoutes: Route[] = [
  get('/bolm/mcp-servers', (call) => ({ servers: mcpServers(call.world, call.user.id, call.org) })),
  get('/bolm/claude', () => ({
    state: 'connected',
    account: { email: 'werkstatt@example.com', subscription: 'Max' },
  })),
  get('/bolm/codex', () => ({ state: 'not_connected' })),
  get('/bolm/board', () => ({ cards: [] })),
  get('/bolm/transcribe', () => ({ available: false, stream: false, utterances: false, keepalive: false })),
  get('/bolm/setup', (call) => {
    const guide = call.world.agentsOf(call.user.id, call.org).find((agent) => agent.kind === 'guide');
    return { guide_id: guide?.id ?? null, done: guide?.setup_done ?? true, actions: [] };
  }),
];
