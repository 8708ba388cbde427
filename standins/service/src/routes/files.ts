/*
 * Lists the files that a person can see in the current context, with filters and paging. `filesOf`
 * brings three sources into one shape: attachments of sent messages, earlier pictures without a
 * conversation, and pages that agents serve. It sorts them by date, newest first, and only then
 * does the route filter them and cut out a page.
 */
import { z } from 'zod';
import type { FileItem } from '@/lib/records/files';
import type { Call } from '../http/call';
import { get, type Route } from '../http/route';
import type { FileRow } from '../world/types';

type Listed = FileItem & { type: string };

/**
 * Sorts files by MIME type: 'application/vnd.ms-excel' is a 'document', while 'application/zip' or
 * a missing type is 'other'.
 */
const typeOf = (file: FileRow): string => {
  const mime = file.record.mime ?? '';
  if (mime.startsWith('image/')) return 'image';
  return /^(text\/|application\/(pdf|vnd\.|msword))/.test(mime) ? 'document' : 'other';
};

/**
 * The fields that attachments and earlier pictures share. Every kind except 'image' is reported as
 * 'file'.
 */
const facts = ({ record }: FileRow) => ({
  id: record.id,
  name: record.name,
  mime: record.mime,
  size: record.size,
  url: record.url,
  thumbnail_url: record.thumbnail_url,
  display_url: record.display_url,
  kind: record.kind === 'image' ? ('image' as const) : ('file' as const),
});

/**
 * Returns a list of one or none, for `flatMap`. Files without a message, such as uploads that were
 * never sent, are left out, and so are those of deleted messages.
 */
function sentFile(call: Call, row: FileRow): Listed[] {
  const message = call.world.messageById.get(row.message_id ?? '');
  const channel = call.world.channels.get(row.channel_id);
  if (!message || message.deleted || !channel) return [];
  const { type, id, name } = message.author;
  const file: Listed = {
    ...facts(row),
    type: typeOf(row),
    source: 'attachment',
    created_at: message.created_at,
    author: { type: type === 'agent' ? 'agent' : 'user', id, name: name ?? '' },
    place: {
      channel_id: channel.id,
      thread_root_id: message.thread_root_id,
      kind: channel.kind,
      name: channel.name,
    },
    message_id: message.id,
  };
  return [file];
}

/**
 * These pictures have a fixed date and no place, so a filter by channel excludes them.
 */
const earlierPicture = (row: FileRow): Listed => ({
  ...facts(row),
  type: 'legacy',
  source: 'legacy',
  created_at: '2025-11-03T10:00:00.000Z',
  author: { type: 'zavi', id: null, name: 'Zavi' },
  place: null,
  legacy: { generated: true, session_title: 'Lampenschirme' },
});

/**
 * The date is 26 hours before the request, so it moves along and keeps these pages among the
 * recent files.
 */
const servedPages = ({ service, world, user, org }: Call): Listed[] =>
  [...service.previews.rows.values()]
    .filter((row) => world.isHome(row, user.id, org))
    .map((row) => ({
      id: row.id,
      type: 'preview',
      source: 'preview',
      name: row.title,
      kind: 'file',
      created_at: new Date(Date.now() - 26 * 3_600_000).toISOString(),
      author: { type: 'agent', id: row.agent_id, name: world.agents.get(row.agent_id)?.name ?? '' },
      preview: service.previews.view(row),
    }));

function filesOf(call: Call): Listed[] {
  const channels = new Set(call.world.channelsOf(call.user.id, call.org).map(({ id }) => id));
  return [...call.world.files.values()]
    .flatMap((row) => {
      // Must come before the channel check, because 'legacy' is a marker and not a channel that
      // the person belongs to. Only the owner sees these pictures.
      if (row.channel_id === 'legacy') return row.owner_id === call.user.id ? [earlierPicture(row)] : [];
      return channels.has(row.channel_id) ? sentFile(call, row) : [];
    })
    .concat(servedPages(call))
    .sort((a, b) => b.created_at.localeCompare(a.created_at));
}

export const fileRoutes: Route[] = [
  get('/bolm/files', (call) => {
    const { type, channel_id, author, q, cursor, limit } = call.query(
      z.object({
        type: z.string().optional(),
        channel_id: z.string().optional(),
        author: z.string().optional(),
        q: z.string().optional(),
        cursor: z.string().optional(),
        limit: z.coerce.number().int().min(1).max(100).default(40),
      }),
    );
    // 'me' stands for the requesting person. Any other value is compared with the author's id, not
    // the name.
    const writer = author === 'me' ? call.user.id : author;
    const found = filesOf(call).filter(
      (file) =>
        (!type || file.type === type) &&
        (!channel_id || file.place?.channel_id === channel_id) &&
        (!writer || file.author.id === writer) &&
        (!q || file.name.toLowerCase().includes(q.toLowerCase())),
    );
    // The cursor is the id of the last file on the previous page, so this page starts right after
    // it. An unknown id gives -1 + 1 = 0, the first page.
    const from = cursor ? found.findIndex(({ id }) => id === cursor) + 1 : 0;
    const items = found.slice(from, from + limit);
    // With 100 files and a limit of 40, pages start at 0, 40 and 80. The last has no cursor, since
    // 80 + 40 is not below 100.
    return { items, next_cursor: from + limit < found.length ? items.at(-1)?.id : null };
  }),
];
