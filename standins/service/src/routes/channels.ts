/*
 * Manages channels, their members, direct conversations and read marks. Handlers look the channel
 * up for the person, change the row in place, and then tell the members through `announce`.
 * `addChannel` is the shared way to create a channel, both for named ones and for direct
 * conversations. Changes of membership also leave a note in the channel, and adding an agent can
 * make it answer a message that was already waiting.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, patch, post, type Route } from '../http/route';
import type { ChannelRow } from '../world/types';

const channelOf = (call: Call) => call.world.channel(call.param('channel'), call.user.id);
/**
 * Trims before checking the length, so a name made of spaces is refused.
 */
const name = z.string().trim().min(1).max(80);
const topic = z.string().trim().max(500).nullable();
const memberKind = z.enum(['agent', 'user']);

/**
 * Builds the channel's view separately for each receiver, because `talk.view` depends on the
 * person.
 */
const announce = (call: Call, channel: ChannelRow, type: string) =>
  call.service.live.toChannel(channel, type, (userId: string) => call.service.talk.view(channel, userId));

/**
 * The null puts the note in the channel itself rather than in a thread.
 */
function memberNote(
  call: Call,
  channel: ChannelRow,
  kind: 'member_added' | 'member_removed',
  memberId: string,
) {
  call.service.talk.note(channel, null, { kind, member_id: memberId, by_user_id: call.user.id });
}

/**
 * Takes the org and the owner from the request, and stores the row before announcing it. Callers
 * must check names and members themselves.
 */
export function addChannel(
  call: Call,
  row: Pick<ChannelRow, 'kind' | 'name' | 'topic' | 'members'>,
): ChannelRow {
  const channel: ChannelRow = { ...row, id: call.world.id('ch'), org_id: call.org, owner_id: call.user.id };
  call.world.channels.set(channel.id, channel);
  announce(call, channel, 'channel.created');
  return channel;
}

export const channelRoutes: Route[] = [
  get('/bolm/channels', (call) =>
    call.world
      .channelsOf(call.user.id, call.org)
      .map((channel) => call.service.talk.view(channel, call.user.id)),
  ),
  post('/bolm/channels', (call) => {
    const input = call.body(
      z.object({ name, topic: topic.optional(), agent_ids: z.array(z.string()).default([]) }),
    );
    const { world, org, user } = call;
    // Compares names exactly, including case, and only with channels that the person can see in
    // this context. Direct conversations don't count.
    if (world.channelsOf(user.id, org).some((one) => one.kind === 'channel' && one.name === input.name)) {
      throw new ServiceError(409, 'name_taken', 'A channel with this name exists.');
    }
    // In an org, all its members join the new channel. Without one, the person is the only human
    // in it.
    const people = org ? [...(world.orgs.get(org)?.members.keys() ?? [])] : [user.id];
    const channel = addChannel(call, {
      kind: 'channel',
      name: input.name,
      topic: input.topic ?? null,
      members: [
        ...people.map((id) => ({ type: 'user' as const, id })),
        ...input.agent_ids.map((id) => ({ type: 'agent' as const, id: world.agent(id, user.id).id })),
      ],
    });
    return call.service.talk.view(channel, user.id);
  }),
  patch('/bolm/channels/:channel', (call) => {
    const channel = channelOf(call);
    // Only the fields that were sent are changed. A null `topic` clears the topic, while a missing
    // one keeps it.
    Object.assign(channel, call.body(z.object({ name, topic }).partial()));
    announce(call, channel, 'channel.updated');
    return call.service.talk.view(channel, call.user.id);
  }),
  del('/bolm/channels/:channel', (call) => {
    const channel = channelOf(call);
    // The event goes out while the channel still exists. Keep this before the removal.
    call.service.live.toChannel(channel, 'channel.deleted', { id: channel.id });
    call.world.removeChannel(channel.id);
  }),
  post('/bolm/channels/:channel/members', (call) => {
    const channel = channelOf(call);
    const { type, id, wake_message_id } = call.body(
      z.object({ type: memberKind, id: z.string(), wake_message_id: z.string().optional() }),
    );
    // Checks that the newcomer exists before anything changes: agents through the person's own
    // lookup, people through the channel's org.
    if (type === 'agent') call.world.agent(id, call.user.id);
    else if (!call.world.belongs(id, channel.org_id)) throw notFound('Person not found');
    // Adding an existing member changes nothing and leaves no note, but the agent can still be
    // woken below.
    if (!channel.members.some((member) => member.id === id)) {
      channel.members = [...channel.members, { type, id }];
      announce(call, channel, 'channel.updated');
      memberNote(call, channel, 'member_added', id);
    }
    const agent = call.world.agents.get(id);
    const waiting = wake_message_id ? call.world.messageById.get(wake_message_id) : undefined;
    // The waiting message must be in this very channel, so an id from elsewhere starts nothing.
    // For a person, `agent` is undefined.
    if (agent && waiting?.channel_id === channel.id) {
      // Not awaited, so the response doesn't wait for the agent's run.
      void call.service.agents.run(agent, channel, waiting, { hop: 0, next: [] });
    }
  }),
  del('/bolm/channels/:channel/members/:type/:id', (call) => {
    const channel = channelOf(call);
    const id = call.param('id');
    if (!channel.members.some((member) => member.id === id)) throw notFound('Not a member');
    channel.members = channel.members.filter((member) => member.id !== id);
    announce(call, channel, 'channel.updated');
    memberNote(call, channel, 'member_removed', id);
  }),
  post('/bolm/dm/:agent', (call) => {
    const { world, user } = call;
    const agent = world.agent(call.param('agent'), user.id);
    // Reuses an existing direct conversation, so opening it again returns the same channel instead
    // of a second one.
    const found = world
      .channelsOf(user.id, agent.org_id)
      .find(
        (one) =>
          one.kind === 'dm' &&
          one.members.some((member) => member.id === user.id) &&
          one.members.some((member) => member.id === agent.id),
      );
    const members = [
      { type: 'user' as const, id: user.id },
      { type: 'agent' as const, id: agent.id },
    ];
    return call.service.talk.view(
      found ?? addChannel(call, { kind: 'dm', name: agent.name, topic: null, members }),
      user.id,
    );
  }),
  post('/bolm/channels/:channel/read', (call) => {
    const { thread_root_id } = call.body(z.object({ thread_root_id: z.string().nullish() }));
    // A missing `thread_root_id` becomes null, which stands for the channel outside its threads.
    return {
      unread_conversations: call.service.talk.markRead(call.user.id, channelOf(call), thread_root_id ?? null),
    };
  }),
];
