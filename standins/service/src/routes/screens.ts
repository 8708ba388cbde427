/*
 * Reports the status of an agent's screen, starts it and issues tickets for its WebSocket, after
 * looking up the agent with the person's id.
 */
import type { Call } from '../http/call';
import { get, post, type Route } from '../http/route';

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id).id;

export const screenRoutes: Route[] = [
  get('/bolm/agents/:agent/screen', (call) => call.service.screens.status(agentOf(call), call.user.id)),
  post('/bolm/agents/:agent/screen/ticket', (call) => {
    const agentId = agentOf(call);
    const ticket = call.service.screens.ticket(agentId, call.user.id);
    const { can_control } = call.service.screens.status(agentId, call.user.id);
    // The address reuses the host of the request, so the socket goes to where the client already
    // reaches the service.
    return { url: `ws://${call.request.headers.host}/ws/screen?ticket=${ticket}`, can_control };
  }),
  post('/bolm/agents/:agent/screen/start', (call) => call.service.screens.of(agentOf(call)).start()),
];
