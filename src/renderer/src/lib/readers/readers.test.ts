/*
 * Feeds the record readers valid, damaged and incomplete input and checks what comes out. A valid
 * list passes through untouched, a damaged field gets a harmless value, and a record whose
 * required id is unusable is rejected. The cases build on one minimal valid message, so each
 * differs from it only in the fields under test.
 */
import { expect, test } from 'vitest';
import { readAgent } from './agents';
import { readChannel, readMessage } from './messages';
import { list } from './reader';
import { readRun } from './runs';

const message = {
  id: 'm',
  channel_id: 'c',
  author: { type: 'agent', id: 'a' },
  content: 'Hi',
  created_at: '2026-01-01T00:00:00Z',
};

test('valid records are returned unchanged, including fields that the page doesn’t know', () => {
  const sent = [{ ...message, meta: { kind: 'x', tile: {} }, thread_root_id: null, added_later: 1 }];
  // `toBe` compares by identity, so a reader that returned an equal copy would fail here.
  expect(list(readMessage)(sent)).toBe(sent);
});

test.each([
  ['a missing author', { author: null }, { author: { type: 'user', id: null } }],
  ['an unknown kind of author', { author: { type: 'x', id: 7 } }, { author: { type: 'user', id: '7' } }],
  ['a missing text', { content: null }, { content: '' }],
  ['an invalid time', { created_at: 'soon' }, { created_at: '' }],
  ['null in optional fields', { deleted: null, reply_count: null, mentions: null }, {}],
  ['a text instead of a list', { mentions: 'x' }, { mentions: [] }],
  [
    'invalid list entries',
    { attachments: [null, 'x', { id: 'f' }] },
    { attachments: [{ id: 'f', name: '', url: '' }] },
  ],
  ['invalid optional fields', { meta: 'x', reply_count: 'x' }, { meta: null, reply_count: 0 }],
])('a record is kept and repaired despite %s', (_name, invalid, repaired) => {
  // `toEqual` ignores keys whose value is undefined, so the row with nulls passes whether those
  // fields are removed or set to undefined.
  expect(readMessage({ ...message, ...invalid })).toEqual({ ...message, ...repaired });
});

test('records without a required id are dropped from a list', () => {
  // An empty `channel_id` counts as missing, just like an undefined `id`.
  const read = list(readMessage)([
    message,
    null,
    { ...message, id: undefined },
    { ...message, channel_id: '' },
  ]);
  expect(read).toEqual([message]);
});

test('missing fields are filled in for a whole record, but not for a partial one', () => {
  expect(readAgent({ id: 'a' })).toEqual({
    id: 'a',
    name: '',
    slug: '',
    is_active: true,
    status: { state: 'idle' },
  });
  expect(readChannel.partial({ id: 'c', topic: 5 })).toEqual({ id: 'c', topic: '' });
  expect(readRun.partial({ run_id: 'r', posted: 'x' })).toEqual({ run_id: 'r', posted: [] });
  // Even a partial record needs its `run_id`, because nothing else tells which run to update.
  expect(readRun.partial({ status: 'running' })).toBeUndefined();
});
