/*
 * Answers two requests about an agent's pages. Both look the agent up for the requesting person
 * first, and the second does nothing else.
 */
import type { Call } from '../http/call';
import { del, get, type Route } from '../http/route';

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);

/** Routes for an agent's own pages. */
export const agentPageRoutes: Route[] = [
  get('/agents/:agent/instructions/versions', (call) => ({
    versions: call.service.instructions.of(agentOf(call).id),
  })),
  del('/bolm/agents/:agent/screen/profile', (call) => void agentOf(call)),
];
