import { z } from 'zod';
import type { AgentTrigger } from '@/lib/records/agents';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { del, patch, type Route } from '../http/route';
import type { AgentRow } from '../world/types';
import type { World } from '../world/world';

/** A trigger as clients send it. They can't set its id or its creator. */
export const triggerFields = z.strictObject({
  type: z.enum(['schedule', 'module_event', 'polling']),
  module_name: z.string().nullable(),
  event_type: z.string().nullable(),
  config: z.record(z.string(), z.unknown()).nullable(),
  is_active: z.boolean(),
});

/** Adds ids to triggers from a client. Even those that existed before get new ones. */
export const newTriggers = (
  world: World,
  triggers: readonly z.output<typeof triggerFields>[] = [],
): AgentTrigger[] => triggers.map((trigger) => ({ ...trigger, id: world.id('trigger') }));

export const ownTriggers = (agent: AgentRow): AgentTrigger[] =>
  (agent.triggers ?? []).filter((trigger) => trigger.created_by === 'agent');

function triggerOf(call: Call) {
  const agent = call.world.agent(call.param('agent'), call.user.id);
  const trigger = agent.triggers?.find(({ id }) => id === call.param('trigger'));
  if (!trigger) throw notFound('Trigger not found');
  return { agent, trigger };
}

export const triggerRoutes: Route[] = [
  patch('/agents/:agent/triggers/:trigger', (call) => {
    const { agent, trigger } = triggerOf(call);
    const { is_active, ...config } = call.body(
      z
        .strictObject({ is_active: z.boolean(), cron: z.string(), timezone: z.string(), prompt: z.string() })
        .partial(),
    );
    // The given fields replace the whole configuration, except for the channel, which the service has chosen.
    if (Object.keys(config).length > 0) {
      const { channel_id } = trigger.config ?? {};
      trigger.config = { ...config, ...(channel_id ? { channel_id } : {}) };
    }
    if (is_active !== undefined) trigger.is_active = is_active;
    return { triggers: agent.triggers };
  }),
  del('/agents/:agent/triggers/:trigger', (call) => {
    const { agent, trigger } = triggerOf(call);
    agent.triggers = agent.triggers?.filter((each) => each !== trigger);
    // Makes the trigger's card in the chat show that the trigger was removed.
    const card = [...call.world.messageById.values()].find(({ meta }) => meta?.trigger_id === trigger.id);
    if (card) call.service.talk.updateMeta(card, { decision: 'removed' });
    return { triggers: agent.triggers };
  }),
];
