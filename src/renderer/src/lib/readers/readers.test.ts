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

test('what is right passes as it is, with all that this page does not know', () => {
  const sent = [{ ...message, meta: { kind: 'x', tile: {} }, thread_root_id: null, added_later: 1 }];
  expect(list(readMessage)(sent)).toBe(sent);
});

test.each([
  ['a missing author', { author: null }, { author: { type: 'user', id: null } }],
  ['an unknown kind of author', { author: { type: 'x', id: 7 } }, { author: { type: 'user', id: '7' } }],
  ['no text', { content: null }, { content: '' }],
  ['a time that is none', { created_at: 'soon' }, { created_at: '' }],
  ['null for what may be absent', { deleted: null, reply_count: null, mentions: null }, {}],
  ['a wrong list', { mentions: 'x' }, { mentions: [] }],
  [
    'broken entries',
    { attachments: [null, 'x', { id: 'f' }] },
    { attachments: [{ id: 'f', name: '', url: '' }] },
  ],
  ['a broken addition', { meta: 'x', reply_count: 'x' }, { meta: null, reply_count: 0 }],
])('an odd value costs only itself: %s', (_name, odd, mended) => {
  expect(readMessage({ ...message, ...odd })).toEqual({ ...message, ...mended });
});

test('only a record without its own id is dropped', () => {
  const read = list(readMessage)([
    message,
    null,
    { ...message, id: undefined },
    { ...message, channel_id: '' },
  ]);
  expect(read).toEqual([message]);
});

test('a whole record gets what it lacks, a partial one stays partial', () => {
  expect(readAgent({ id: 'a' })).toEqual({
    id: 'a',
    name: '',
    slug: '',
    is_active: true,
    status: { state: 'idle' },
  });
  expect(readChannel.partial({ id: 'c', topic: 5 })).toEqual({ id: 'c', topic: '' });
  expect(readRun.partial({ run_id: 'r', posted: 'x' })).toEqual({ run_id: 'r', posted: [] });
  expect(readRun.partial({ status: 'running' })).toBeUndefined();
});
