/*
 * Checks previews and the links that share them. The reader's `partial` form also serves file
 * entries, whose preview may lack fields.
 */
import type { Preview, PreviewShare } from '@/lib/records/previews';
import { exactly, id, list, oneOf, orNull, record, text, time } from './reader';

export const readPreviewShare = record<PreviewShare>({ id, url: text, expires_at: time }, {});

/**
 * An unknown reason becomes null. With `oneOf` it would turn into the first one, a reason that
 * nobody gave.
 */
const reason = (value: unknown): Preview['stop_reason'] =>
  value === 'idle' || value === 'manual' || value === 'agent' ? value : null;

export const readPreview = record<Preview>(
  {
    id,
    agent_id: text,
    kind: oneOf('static', 'server'),
    title: text,
    url: text,
    status: oneOf('stopped', 'live', 'archived', 'deleted'),
  },
  {
    agent_name: orNull(text),
    last_accessed_at: orNull(time),
    port: orNull(exactly('number')),
    path: text,
    favicon: orNull(text),
    status_detail: orNull(text),
    stop_reason: reason,
    shares: list(readPreviewShare),
  },
);
