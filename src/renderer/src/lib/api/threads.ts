/*
 * Builds the calls for the list of threads and for the labels on messages. Both lists are read
 * page by page, with `before` and `limit` in the query and `has_more` in the result. They fail if
 * the service sent entries but none is readable, so that a view doesn't show an empty list by
 * mistake.
 */
import { readChannel, readLabel, readMessage, readThreadItem } from '@/lib/readers/messages';
import { list, record } from '@/lib/readers/reader';
import type { Channel, Message } from '@/lib/records/messages';
import { unreadCount } from './conversations';
import { query } from './path';
import { listOf, member, shownListOf } from './responses';
import type { Transport } from './transport';

export interface LabeledMessage {
  message: Message;
  channel: Channel;
}

/**
 * Both parts are required, because a labeled message is listed outside its channel.
 */
const readLabeled = record<LabeledMessage>({ message: readMessage, channel: readChannel }, {});

export const threadEndpoints = (api: Transport) => ({
  listThreads: async (options: { before?: string; limit?: number; label?: string | null } = {}) => {
    const { before, limit, label } = options;
    const search = query({ before, limit, label });
    const answer = await api.req('GET', search ? `/bolm/threads?${search}` : '/bolm/threads');
    // Without a list of labels in the answer, the result is undefined and not an empty list, so
    // callers can tell "not sent" from "no labels".
    const labels = member<unknown>(answer, 'labels');
    return {
      threads: shownListOf(answer, 'threads', readThreadItem),
      unread_total: member<number | undefined>(answer, 'unread_total') ?? 0,
      unread_threads: member<number | undefined>(answer, 'unread_threads') ?? 0,
      has_more: Boolean(member(answer, 'has_more')),
      labels: Array.isArray(labels) ? list(readLabel)(labels) : undefined,
    };
  },
  markAllThreadsRead: async () => unreadCount(await api.req('POST', '/bolm/threads/read')),

  listLabels: async () => listOf(await api.req('GET', '/bolm/labels'), 'labels', readLabel),
  listLabeled: async (label: string | string[], options: { before?: string; limit?: number } = {}) => {
    // Accepts one name or several. Blank names are dropped, but the others are sent untrimmed.
    const labels = [label].flat().filter((name) => name.trim());
    // Each name becomes a parameter of its own: `['a', 'b']` gives `label=a&label=b`.
    const search = new URLSearchParams(labels.map((name) => ['label', name]));
    const page = query({ before: options.before, limit: options.limit });
    // Empty parts are removed before joining, so there is no stray `&` when no page is given.
    const asked = [search.toString(), page].filter(Boolean).join('&');
    const answer = await api.req('GET', `/bolm/labels/messages?${asked}`);
    return {
      label: member<string | undefined>(answer, 'label') ?? labels[0] ?? '',
      messages: shownListOf(answer, 'messages', readLabeled),
      has_more: Boolean(member(answer, 'has_more')),
    };
  },
  renameLabel: (label: string, to: string) =>
    api.req<{ label?: string }>('POST', '/bolm/labels/rename', { label, to }),
  mergeLabels: (labels: string[], into: string) =>
    api.req<{ label?: string } | undefined>('POST', '/bolm/labels/merge', { labels, into }),
  deleteLabels: (labels: string[]) => api.req<unknown>('POST', '/bolm/labels/delete', { labels }),
});
