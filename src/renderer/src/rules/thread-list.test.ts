import { expect, test } from 'vitest';
import type { Message, ThreadItem } from '@/lib/records/messages';
import { EMPTY_THREAD_LIST } from '@/store/state';
import type { ThreadList } from '@/store/types';
import {
  applyThreadReadChange,
  applyThreadReply,
  markAllThreadsReadInList,
  markThreadReadInList,
  mergeThreadPage,
  type ReplyFlags,
  threadUnreadTotal,
  updateThreadMessage,
} from './thread-list';

const at = (n: number) => `2026-01-01T00:00:${String(n).padStart(2, '0')}Z`;
const message = (id: string, n: number, fields: Partial<Message> = {}) =>
  ({ id, channel_id: 'c', created_at: at(n), content: '', ...fields }) as Message;
const thread = (id: string, n: number, unread = 0): ThreadItem => ({
  root: message(id, 0),
  channel: { id: 'c' },
  last_reply: message(`${id}-last`, n),
  last_reply_at: at(n),
  reply_count: 2,
  unread_count: unread,
  last_read_at: null,
});
const listOf = (items: ThreadItem[], fields: Partial<ThreadList> = {}): ThreadList => ({
  ...EMPTY_THREAD_LIST,
  items,
  total: items.reduce((sum, item) => sum + item.unread_count, 0),
  loaded: true,
  ...fields,
});
const ids = (list: ThreadList) => list.items.map((item) => item.root.id);
const list = listOf([thread('b', 5, 3), thread('a', 4)], { total: 10 });

test('the next page replaces threads that have moved, and keeps the order of equally recent ones', () => {
  const page = { threads: [thread('a', 6), thread('c', 5)], unread_total: 4, has_more: true };
  const merged = mergeThreadPage({ ...list, picked: ['x'], labels: [{ label: 'l', count: 1 }] }, page, true);
  expect(ids(merged)).toEqual(['a', 'b', 'c']);
  expect(merged).toMatchObject({ total: 4, hasMore: true, picked: ['x'], labels: [{ label: 'l' }] });
  expect(ids(mergeThreadPage(list, page))).toEqual(['a', 'c']);
  expect(mergeThreadPage(list, { unread_total: -2, labels: [] })).toMatchObject({ total: 0, labels: [] });
});

const reply = message('r', 9, { thread_root_id: 'b' });
const NONE: ReplyFlags = { mine: false, quiet: false, open: false };

test.each<[string, Partial<ReplyFlags>, Partial<Message>, number, string]>([
  ['someone else’s', {}, {}, 4, 'r'],
  ['my own marks the thread as read', { mine: true }, {}, 0, 'r'],
  ['one in the open thread', { open: true }, {}, 3, 'r'],
  ['a deleted one', {}, { deleted: true }, 3, 'r'],
  ['a quiet note', { quiet: true }, {}, 3, 'b-last'],
])('a new reply updates its thread: %s', (_name, flags, fields, unread, last) => {
  const { state } = applyThreadReply(list, { ...reply, ...fields }, { ...NONE, ...flags });
  expect(state.items[0]).toMatchObject({
    unread_count: unread,
    reply_count: 3,
    last_reply_at: at(9),
    last_reply: { id: last },
    root: { reply_count: 3 },
  });
  expect(state.total).toBe(10 - 3 + unread);
});

test('an update that changes nothing returns the same list', () => {
  const again = applyThreadReply(list, reply, NONE).state;
  expect([
    applyThreadReply(again, reply, NONE).state === again,
    applyThreadReply(list, message('x', 1), NONE).state === list,
    applyThreadReadChange(list, { thread_root_id: 'b', unread_count: 3 }).state === list,
    markThreadReadInList(list, 'a') === list,
    markThreadReadInList(list, 'gone') === list,
    markAllThreadsReadInList(listOf([thread('a', 1)])).total === 0,
    updateThreadMessage(list, message('x', 1)) === list,
  ]).not.toContain(false);
  const read = listOf([thread('a', 1)]);
  expect(markAllThreadsReadInList(read)).toBe(read);
});

test('a change to an unlisted thread needs a fresh first page, unless the thread is read', () => {
  const unknown = { thread_root_id: 'x' };
  expect(applyThreadReply(list, { ...reply, ...unknown }, NONE)).toEqual({ state: list, unknown: true });
  expect(applyThreadReadChange(list, { ...unknown, unread_count: 1 }).unknown).toBe(true);
  expect(applyThreadReadChange(list, { ...unknown, unread_count: 0 }).unknown).toBe(false);
});

test.each([
  [2.7, 2],
  [-1, 0],
  ['many' as never, 0],
])('an unread count of %s is stored as %s', (unread_count, count) => {
  const { state } = applyThreadReadChange(list, { thread_root_id: 'b', unread_count, last_read_at: at(7) });
  expect([state.items[0]?.unread_count, state.items[0]?.last_read_at, state.total]).toEqual([
    count,
    at(7),
    7 + count,
  ]);
});

test('the unread total is never negative, and 0 if the service has no inbox', () => {
  expect(markThreadReadInList({ ...list, total: 1 }, 'b', at(8))).toMatchObject({
    total: 0,
    items: [{ unread_count: 0, last_read_at: at(8) }, {}],
  });
  expect([threadUnreadTotal({ ...list, total: 2.5 }), threadUnreadTotal({ ...list, missing: true })]).toEqual(
    [2, 0],
  );
});
