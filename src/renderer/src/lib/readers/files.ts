/*
 * Checks the entries of a file list, whatever their source. The author, place and preview are
 * checked on their own, so a broken one is replaced while the file stays.
 */
import type { FileAuthor, FileItem, FilePlace } from '@/lib/records/files';
import { readPreview } from './previews';
import { exactly, fileName, flag, id, oneOf, or, orNull, record, text, time } from './reader';

const readAuthor = record<FileAuthor>(
  { type: oneOf('user', 'agent', 'zavi'), name: text },
  { id: orNull(id) },
);

const readPlace = record<FilePlace>(
  { channel_id: id, kind: oneOf('channel', 'dm'), name: text },
  { thread_root_id: orNull(id) },
);

/**
 * The preview may lack fields, which then stay missing, but without a usable id it becomes null. A
 * size of another type becomes null rather than 0.
 */
export const readFileItem = record<FileItem>(
  {
    id,
    source: oneOf('attachment', 'preview', 'legacy'),
    name: fileName,
    kind: oneOf('file', 'image'),
    created_at: time,
    author: or(readAuthor, { type: 'user', name: '?' }),
  },
  {
    mime: orNull(text),
    size: orNull(exactly('number')),
    url: orNull(text),
    thumbnail_url: orNull(text),
    display_url: orNull(text),
    place: orNull(readPlace),
    message_id: orNull(id),
    preview: orNull(readPreview.partial),
    legacy: orNull(
      record<NonNullable<FileItem['legacy']>>({}, { generated: flag, session_title: orNull(text) }),
    ),
    source_path: orNull(text),
  },
);
