/*
 * Lets a test steer the service from outside: read and set its switches, see the logged requests,
 * push an event, or post a message. All routes are public, so they need no signed-in person. A
 * pushed event goes straight to `service.push` and changes no data itself, while a message goes
 * through `service.say` to a channel that must exist.
 */
import { z } from 'zod';
import { notFound } from '../http/errors';
import { get, post, type Route } from '../http/route';
import { switchesSchema } from '../switches';

/** Routes for tests in another process, and for manual trials. The real service doesn't have them. */
export const controlRoutes: Route[] = [
  get(
    '/_standin/switches',
    ({ service: { switches } }) => ({
      rules: switches.rules,
      dead: switches.dead,
      refuseSockets: switches.refuseSockets,
      refuseOrgs: switches.refuseOrgs,
    }),
    'public',
  ),
  post(
    '/_standin/switches',
    (call) => call.service.switches.set(call.body(switchesSchema.strict())),
    'public',
  ),
  get('/_standin/requests', (call) => call.service.log.requests, 'public'),
  post(
    '/_standin/event',
    (call) => {
      // `data` is passed on unchecked, so the caller must give it the shape that clients expect
      // for `type`.
      const { type, data, user, org } = call.body(
        z.object({
          type: z.string(),
          data: z.unknown(),
          user: z.string().optional(),
          org: z.string().nullable().optional(),
        }),
      );
      call.service.push(type, data, { user, org });
    },
    'public',
  ),
  post(
    '/_standin/message',
    (call) => {
      // `author` may be null but must be sent, so a caller can't forget it by accident.
      const input = call.body(
        z.object({
          channel: z.string(),
          author: z.string().nullable(),
          content: z.string(),
          thread_root_id: z.string().nullish(),
          meta: z.record(z.string(), z.unknown()).nullish(),
        }),
      );
      const { world } = call;
      const channel = world.channels.get(input.channel);
      if (!channel) throw notFound('Channel not found');
      return call.service.say({
        channel,
        threadRootId: input.thread_root_id,
        author: world.author(input.author),
        content: input.content,
        meta: input.meta,
      });
    },
    'public',
  ),
];
