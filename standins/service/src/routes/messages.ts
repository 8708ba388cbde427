/*
 * Lists, posts and deletes chat messages and marks them as unread. Channels and messages are
 * looked up in the world together with the user's id before anything is done with them. A new
 * message passes the checks of its thread and attachments, is created by `service.say`, and is
 * then given to the agents. Lists are first narrowed to a thread or to the main conversation and
 * then paged by `cut`.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, post, type Route } from '../http/route';
import type { Message } from '../world/types';

/**
 * Query values arrive as text, hence the coercion: `20` becomes the number 20, and a missing limit
 * becomes 50.
 */
const page = z.object({
  before: z.iso.datetime({ offset: true }).optional(),
  after: z.iso.datetime({ offset: true }).optional(),
  around: z.string().optional(),
  limit: z.coerce.number().int().min(1).max(200).default(50),
  thread_root_id: z.string().optional(),
});

/** Returns one page of a list that is sorted by time. `around` returns up to `limit` messages on either side. */
function cut(list: Message[], { before, after, around, limit }: z.output<typeof page>): Message[] {
  // `around` wins over `after`, and `after` over `before`, if a query has several.
  if (around) {
    const at = list.findIndex((message) => message.id === around);
    if (at < 0) throw notFound('Message not found');
    // With index 5 and limit 2 this is `slice(3, 8)`, five messages. Near the start, index 1 would
    // give -1, which `slice` counts from the end; `Math.max` prevents that.
    return list.slice(Math.max(0, at - limit), at + limit + 1);
  }
  // Takes the messages right after the mark, so paging forwards skips none.
  if (after) return list.filter((message) => message.created_at > after).slice(0, limit);
  // Takes the end of the list: the newest messages, or those closest before the mark. The order
  // within the page stays oldest first.
  return (before ? list.filter((message) => message.created_at < before) : list).slice(-limit);
}

/**
 * Returns quietly if the message may be deleted and throws otherwise. Besides their own messages,
 * users may delete those written by an agent.
 */
const own = (call: Call, message: Message) => {
  const agent = call.world.agents.get(message.author.id ?? '');
  if (message.author.id === call.user.id || agent) return;
  throw new ServiceError(403, 'not_yours', 'You can only delete your own messages.');
};

export const messageRoutes: Route[] = [
  get('/bolm/channels/:channel/messages', (call) => {
    const channel = call.world.channel(call.param('channel'), call.user.id);
    const query = call.query(page);
    const all = call.world.messages.get(channel.id) ?? [];
    const root = query.thread_root_id;
    // A thread contains its root and the replies; without a root, only messages outside threads
    // remain. Filtering comes first so that the limit counts visible messages. It also means that
    // `around` with a reply's id gives a 404 in the main list.
    return cut(
      all.filter((one) => (root ? one.thread_root_id === root || one.id === root : !one.thread_root_id)),
      query,
    );
  }),
  post('/bolm/channels/:channel/messages', (call) => {
    const { world, user } = call;
    const channel = world.channel(call.param('channel'), user.id);
    // Blank text is allowed if there is at least one attachment; without any, the text needs a
    // visible character.
    const input = call.body(
      z
        .object({
          content: z.string().max(100_000),
          thread_root_id: z.string().nullish(),
          attachment_ids: z.array(z.string()).max(10).default([]),
          meta: z.record(z.string(), z.unknown()).nullish(),
        })
        .refine((value) => value.content.trim() || value.attachment_ids.length, 'An empty message'),
    );
    // The root must be in the same channel. An unknown id yields undefined here and gets the same
    // 404.
    if (input.thread_root_id && world.messageById.get(input.thread_root_id)?.channel_id !== channel.id) {
      throw notFound('Thread not found');
    }
    // A file must exist, belong to the sender and not be part of a message yet. All files are
    // checked before `say`, so one bad id means that nothing is posted.
    const attachments = input.attachment_ids.map((id) => {
      const file = world.files.get(id);
      if (!file || file.owner_id !== user.id || file.message_id) throw notFound('Attachment not found');
      return file.record;
    });
    const message = call.service.say({
      channel,
      threadRootId: input.thread_root_id,
      author: world.author(user.id),
      content: input.content,
      attachments,
      meta: input.meta,
    });
    // Has to follow `say`, because agents hear the finished message that it returns.
    call.service.agents.hear(message, channel);
    return message;
  }),
  del('/bolm/messages/:message', (call) => {
    const message = call.world.message(call.param('message'), call.user.id);
    own(call, message);
    return call.service.talk.remove(message);
  }),
  post('/bolm/messages/:message/unread', (call) => {
    const message = call.world.message(call.param('message'), call.user.id);
    const channel = call.world.channel(message.channel_id, call.user.id);
    // One millisecond earlier, so that the message itself falls after the read mark: 10:00:00.000
    // becomes 09:59:59.999.
    const justBefore = new Date(Date.parse(message.created_at) - 1).toISOString();
    return call.service.talk.readChanged(call.user.id, channel, message.thread_root_id ?? null, justBefore);
  }),
];
