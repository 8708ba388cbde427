/*
 * Lists threads with their unread counts and manages the topic labels of messages. A label has no
 * record of its own: it exists only as `topic_label` in the meta of messages, so listing labels
 * means counting messages, and renaming, merging or deleting them means rewriting messages. All of
 * this starts from labelled, which collects the undeleted, labelled messages in the user's
 * channels of the current context. Read state comes from call.service.reads.
 */
import { z } from 'zod';
import type { LabelInfo } from '@/lib/records/messages';
import type { Call } from '../http/call';
import { get, post, type Route } from '../http/route';
import type { Message } from '../world/types';

/**
 * Filters and renames ignore case, so "Invoice" also finds "invoice".
 */
const same = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

const labelled = (call: Call): Message[] =>
  call.world
    .channelsOf(call.user.id, call.org)
    .flatMap((channel) => call.world.messages.get(channel.id) ?? [])
    .filter((message) => !message.deleted && message.meta?.topic_label);

function labels(call: Call): LabelInfo[] {
  const found = new Map<string, LabelInfo & { roots: Set<string> }>();
  for (const message of labelled(call)) {
    const label = message.meta!.topic_label!;
    const info = found.get(label) ?? { label, count: 0, last_at: '', roots: new Set<string>() };
    info.count += 1;
    // A root message counts under its own id and a reply under its root's id. A label on a root
    // and two of its replies gives a count of 3 but one thread.
    info.roots.add(message.thread_root_id ?? message.id);
    // Times are compared as text, so they must all share a format that sorts by time. The empty
    // start value sorts before any of them.
    if (message.created_at > (info.last_at ?? '')) info.last_at = message.created_at;
    found.set(label, info);
  }
  // Swaps the set of roots for its size, because a Set would turn into an empty object in JSON.
  return [...found.values()].map(({ roots, ...info }) => ({ ...info, threads: roots.size }));
}

/**
 * Serves renaming, merging and deleting: `from` may hold several labels, and null as `to` removes
 * them. The loop runs over a list that labelled has already built, so changing labels on the way
 * skips no message.
 */
function relabel(call: Call, from: string[], to: string | null) {
  for (const message of labelled(call)) {
    if (!from.some((label) => same(label, message.meta!.topic_label!))) continue;
    call.service.talk.updateMeta(message, { topic_label: to ?? undefined });
  }
  const change = { from, label: to };
  // In an organization the event is addressed to the organization, in a personal context only to
  // the user.
  call.service.push('labels.changed', change, { org: call.org, user: call.org ? undefined : call.user.id });
  return change;
}

/**
 * Trimming comes before the length check, so a label of nothing but spaces is rejected.
 */
const label = z.string().trim().min(1).max(60);
/**
 * Query values arrive as text, so `limit` is converted first: "20" becomes 20, a missing one 30,
 * while 0 and 101 are rejected.
 */
const paging = { before: z.string().optional(), limit: z.coerce.number().int().min(1).max(100).default(30) };

export const threadRoutes: Route[] = [
  get('/bolm/threads', (call) => {
    const query = call.query(z.object({ ...paging, label: z.string().optional() }));
    const all = call.service.reads.threads(call.user.id, call.org);
    // `before` is compared with the last reply, not the root, so `last_reply_at` of the last
    // thread shown leads to the next page. The unread totals use `all` instead and don't depend on
    // filter or page.
    const fitting = all.filter(
      ({ root, replies, last }) =>
        (!query.before || last.created_at < query.before) &&
        (!query.label || [root, ...replies].some((one) => same(one.meta?.topic_label ?? '', query.label!))),
    );
    return {
      threads: fitting.slice(0, query.limit).map(({ channel, root, replies, last, unread }) => ({
        root,
        last_reply: last,
        last_reply_at: last.created_at,
        reply_count: replies.length,
        unread_count: unread,
        last_read_at: call.service.reads.lastRead(call.user.id, channel.id, root.id) || null,
        channel: call.service.talk.view(channel, call.user.id),
      })),
      unread_total: all.reduce((sum, thread) => sum + thread.unread, 0),
      unread_threads: all.filter((thread) => thread.unread > 0).length,
      has_more: fitting.length > query.limit,
      labels: labels(call),
    };
  }),
  post('/bolm/threads/read', (call) => {
    for (const { channel, root, unread } of call.service.reads.threads(call.user.id, call.org)) {
      if (unread > 0) call.service.talk.markRead(call.user.id, channel, root.id);
    }
    return { unread_conversations: call.service.reads.badge(call.user.id) };
  }),
  get('/bolm/labels', (call) => ({ labels: labels(call) })),
  get('/bolm/labels/messages', (call) => {
    const { before, limit } = call.query(z.looseObject(paging));
    // The query may repeat `label`, and a message with any of the given labels matches. The
    // response names only the first.
    const wanted = call.queryAll('label');
    const found = labelled(call)
      .filter((one) => wanted.some((entry) => same(entry, one.meta!.topic_label!)))
      .filter((one) => !before || one.created_at < before)
      .sort((a, b) => (a.created_at < b.created_at ? 1 : -1));
    return {
      label: wanted[0] ?? '',
      messages: found.slice(0, limit).map((message) => ({
        message,
        channel: call.service.talk.view(call.world.channel(message.channel_id, call.user.id), call.user.id),
      })),
      has_more: found.length > limit,
    };
  }),
  post('/bolm/labels/rename', (call) => {
    const input = call.body(z.object({ label, to: label }));
    return relabel(call, [input.label], input.to);
  }),
  post('/bolm/labels/merge', (call) => {
    const input = call.body(z.object({ labels: z.array(label).min(1), into: label }));
    return relabel(call, input.labels, input.into);
  }),
  post('/bolm/labels/delete', (call) =>
    relabel(call, call.body(z.object({ labels: z.array(label).min(1) })).labels, null),
  ),
  get('/bolm/unread', (call) => ({ unread_conversations: call.service.reads.badge(call.user.id) })),
  get('/bolm/contexts/unread', (call) => {
    const { reads } = call.service;
    return {
      contexts: reads.contexts(call.user.id).map((org) => {
        const unread = reads.conversations(call.user.id, org);
        return { org_id: org, unread, notify: unread };
      }),
    };
  }),
];
