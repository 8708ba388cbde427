/*
 * Connects people's computers with the agents that use them. A computer registers, fetches pending
 * tool calls and sends back their results, all under the person's id. Before a tool runs, it can
 * ask for approval: this posts a message in a conversation with the agent, and the message's id
 * then serves as the approval's id. The computer learns the outcome through a push or by asking
 * for the approval again.
 */
import { z } from 'zod';
import { deviceInfo, toolResult } from '../agents/devices';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { get, post, type Route } from '../http/route';
import type { AgentRow, Message } from '../world/types';

/**
 * Registering and the heartbeat share this handler, so a heartbeat must send the full device
 * information too.
 */
const register = (call: Call) => {
  call.service.devices.register(call.user.id, call.body(deviceInfo));
  return { ok: true };
};

/**
 * `id` comes last, so that the message's id wins over any `id` in `meta`.
 */
const approvalOf = (message: Message) => ({ ...message.meta, id: message.id });

/** Returns the place where the agent is working now, or else a conversation that it shares with the person. */
function placeFor(call: Call, agent: AgentRow, runId: string | null) {
  // If the run is unknown or its channel is gone, the search goes on among the shared
  // conversations.
  const run = call.world.runs.get(runId ?? '');
  const running = call.world.channels.get(run?.channel_id ?? '');
  if (running) return { channel: running, threadRootId: run?.thread_root_id };
  const shared = [...call.world.channels.values()].filter(
    (one) => one.members.some(({ id }) => id === agent.id) && call.world.canSee(call.user.id, one),
  );
  // Prefers the direct conversation, so that a request isn't shown in a group without need.
  const channel = shared.find((one) => one.kind === 'dm') ?? shared[0];
  if (!channel) throw notFound('No conversation with this agent');
  return { channel, threadRootId: null };
}

/** Routes for computers that agents may use. */
export const deviceRoutes: Route[] = [
  get('/bolm/devices', (call) => ({ devices: call.service.devices.of(call.user.id) })),
  post('/agents/register', register),
  post('/agents/heartbeat', register),
  post('/agents/unregister', (call) => {
    const { agent_id: id } = call.body(z.object({ agent_id: z.string() }));
    call.service.devices.unregister(call.user.id, id);
    return { ok: true };
  }),
  get('/agents/pending-tools', (call) => ({ pending: call.service.devices.pendingOf(call.user.id) })),
  post('/agents/tool-result', (call) => {
    call.service.devices.answer(call.user.id, call.body(toolResult));
    return { ok: true };
  }),
  post('/bolm/os/approvals', (call) => {
    // The summary is limited to 800 characters and 12 lines.
    const asked = call.body(
      z.object({
        request_id: z.string(),
        agent_id: z.string(),
        run_id: z.string().nullable(),
        tool: z.string(),
        summary: z
          .string()
          .max(800)
          .refine((text) => text.split('\n').length <= 12),
        timeout_s: z.number().int(),
        device_id: z.string(),
        device_name: z.string(),
        lang: z.enum(['de', 'en']),
      }),
    );
    const agent = call.world.agent(asked.agent_id, call.user.id);
    // `message` is there at once, while `outcome` is a promise that settles later.
    const { message, outcome } = call.service.approvals.ask({
      agent,
      ...placeFor(call, agent, asked.run_id),
      userId: call.user.id,
      tool: asked.tool,
      summary: asked.summary,
      deviceName: asked.device_name,
      seconds: asked.timeout_s,
    });
    // Builds the approval anew on each call, so the second push reads `meta` as it is after the
    // outcome.
    const pushState = () =>
      call.service.devices.push(call.user.id, 'device.os_approval', approvalOf(message));
    pushState();
    // Not awaited, so the computer gets the pending approval right away.
    void outcome.then(pushState);
    return { approval: approvalOf(message) };
  }),
  get('/bolm/os/approvals/:approval', (call) => ({
    approval: approvalOf(call.world.message(call.param('approval'), call.user.id)),
  })),
  post('/bolm/os/approvals/:approval/expire', (call) => {
    const message = call.world.message(call.param('approval'), call.user.id);
    // Withdraws first, so that the response is built from the message afterwards.
    call.service.approvals.withdraw(message.id);
    return { approval: approvalOf(message) };
  }),
];
