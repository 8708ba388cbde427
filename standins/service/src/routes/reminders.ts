/*
 * Lists, creates, changes and deletes the reminders of one agent. They are kept in
 * `world.reminders` under the agent's id, and each access first looks up the agent with the
 * person's id. Changes build a new array and store it through `keep`, whose return value is also
 * the response when creating or changing.
 */
import { z } from 'zod';
import type { Reminder } from '@/lib/api/reminders';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';

const fields = z.strictObject({
  fire_at: z.iso.datetime(),
  note: z.string().trim().min(1).max(1000),
  place: z.string(),
});

const agentOf = (call: Call) => call.world.agent(call.param('agent'), call.user.id);
/**
 * An agent without an entry has an empty list, so the first reminder needs no preparation.
 */
const listOf = (call: Call) => call.world.reminders.get(agentOf(call).id) ?? [];

function keep(call: Call, reminders: Reminder[]) {
  call.world.reminders.set(agentOf(call).id, reminders);
  return { reminders };
}

function reminderOf(call: Call): Reminder {
  const found = listOf(call).find(({ id }) => id === call.param('reminder'));
  if (!found) throw notFound('Reminder not found');
  return found;
}

function placeFields(call: Call, place: string): Partial<Reminder> {
  const agent = agentOf(call);
  // All channel fields are set to null, so a reminder that moves to a direct message keeps nothing
  // of its former channel.
  if (place === 'dm')
    return { channel_kind: 'dm', channel_id: null, channel_name: null, thread_root_id: null };
  const { id, name, members } = call.world.channel(place, call.user.id);
  // A reminder can go only to a channel that the agent itself belongs to; the person's access
  // isn't enough.
  if (!members.some((member) => member.id === agent.id)) {
    throw new ServiceError(400, 'not_a_member', `${agent.name} is not in #${name}.`);
  }
  return { channel_kind: 'channel', channel_id: id, channel_name: name, thread_root_id: null };
}

export const reminderRoutes: Route[] = [
  get('/agents/:agent/reminders', (call) => ({ reminders: listOf(call) })),
  post('/agents/:agent/reminders', (call) => {
    // `place` is split off because it isn't stored. `placeFields` turns it into the channel
    // fields.
    const { place, ...reminder } = call.body(fields);
    const id = call.world.id('reminder');
    return keep(call, [
      ...listOf(call),
      { ...reminder, ...placeFields(call, place), id, created_by: 'user' },
    ]);
  }),
  patch('/agents/:agent/reminders/:reminder', (call) => {
    const old = reminderOf(call);
    const { place, ...change } = call.body(fields.partial());
    // After a person has changed an agent's reminder, it counts as theirs.
    const next = { ...old, ...change, ...(place && placeFields(call, place)), created_by: 'user' };
    return keep(
      call,
      listOf(call).map((each) => (each === old ? next : each)),
    );
  }),
  del('/agents/:agent/reminders/:reminder', (call) => {
    // `reminderOf` returns the object from the stored list itself, so comparing by identity finds
    // exactly this entry.
    const old = reminderOf(call);
    keep(
      call,
      listOf(call).filter((each) => each !== old),
    );
  }),
];
