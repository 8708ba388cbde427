/*
 * Stores uploaded files, serves their bytes and deletes them. An upload sends the bytes as the raw
 * body, and the channel and name in the query. The content route is public, so it compares `sig`
 * with the end of the stored URL instead of looking at the person. Deleting also updates the
 * message that carries the file, if there is one.
 */
import { z } from 'zod';
import { notFound, ServiceError } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';
import { storeFile } from '../world/files';

/** The types that a browser may display. All others are downloaded, so that no HTML file can run scripts. */
const INLINE =
  /^(image\/(png|jpeg|gif|webp|avif|bmp)|application\/pdf|text\/plain|text\/csv|text\/markdown)$/;

export const attachmentRoutes: Route[] = [
  post('/bolm/attachments', (call) => {
    const { channel_id, name } = call.query(
      z.object({ channel_id: z.string(), name: z.string().trim().min(1).max(255) }),
    );
    const channel = call.world.channel(channel_id, call.user.id);
    if (!call.raw.length) throw new ServiceError(400, 'empty_file', 'The file is empty.');
    // Cuts off parameters, because `INLINE` must match the whole type: 'text/csv; charset=utf-8'
    // becomes 'text/csv'.
    const mime = String(call.request.headers['content-type'] ?? 'application/octet-stream').split(';')[0]!;
    return storeFile(call.world, {
      channelId: channel.id,
      ownerId: call.user.id,
      name,
      mime,
      bytes: call.raw,
    });
  }),
  get(
    '/bolm/attachments/:file/content',
    (call) => {
      const file = call.world.files.get(call.param('file'));
      const { sig, dl } = call.query(z.object({ sig: z.string().optional(), dl: z.string().optional() }));
      if (!file?.record.url.endsWith(`?sig=${sig}`)) throw notFound('File not found');
      const mime = file.record.mime ?? 'application/octet-stream';
      // Any non-empty `dl` forces a download, even for types that could be displayed.
      const place = !dl && INLINE.test(mime) ? 'inline' : 'attachment';
      return new Reply(200, file.bytes, mime, {
        'content-disposition': `${place}; filename*=UTF-8''${encodeURIComponent(file.record.name)}`,
        'x-content-type-options': 'nosniff',
        'cache-control': 'private, max-age=3600',
      });
    },
    'public',
  ),
  del('/bolm/attachments/:file', (call) => {
    const { world, user } = call;
    const id = call.param('file');
    const file = world.files.get(id);
    if (!file) throw notFound('File not found');
    const message = file.message_id ? world.message(file.message_id, user.id) : null;
    // Besides the owner, people who can reach the message may delete a file that an agent sent
    // with it.
    const isAgents = world.agents.has(file.owner_id) && message !== null;
    if (file.owner_id !== user.id && !isAgents) throw notFound('File not found');
    world.files.delete(id);
    if (!message) return { message: null };
    const list = message.attachments ?? [];
    // The position refers to the list just before this deletion. Removing b and then c from [a, b,
    // c] records 1 both times.
    const gone = { id, kind: file.record.kind, position: list.findIndex((one) => one.id === id) };
    const before = (message.meta?.deleted_attachments as unknown[] | undefined) ?? [];
    return {
      message: call.service.talk.update(message, {
        attachments: list.filter((one) => one.id !== id),
        meta: { ...message.meta, deleted_attachments: [...before, gone] },
      }),
    };
  }),
];
