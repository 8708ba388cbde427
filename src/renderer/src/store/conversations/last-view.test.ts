// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import type { Channel } from '@/lib/records/messages';
import { type LastView, normalizeLastView, readLastView, saveLastView } from '@/store/place/saved-views';
import { resolveLastView } from './last-view';

const view = (patch: Partial<LastView>): LastView => ({
  channelId: 'werkstatt',
  view: 'channel',
  threadRootId: null,
  threadChannelId: null,
  settings: null,
  at: 1,
  ...patch,
});
const channels = ['allgemein', 'werkstatt'].map((id) => ({ id }) as Channel);

beforeEach(() => localStorage.clear());

test.each([
  ['nothing saved', null, { channelId: 'allgemein', view: 'channel', thread: null }],
  [
    'a deleted channel',
    view({ channelId: 'weg' }),
    { channelId: 'allgemein', view: 'channel', thread: null },
  ],
  [
    'files over a deleted channel',
    view({ channelId: 'weg', view: 'files' }),
    { channelId: 'allgemein', view: 'files' },
  ],
  [
    'the thread of its channel',
    view({ threadRootId: 'm1', threadChannelId: 'werkstatt' }),
    { channelId: 'werkstatt', thread: { rootId: 'm1', channelId: 'werkstatt' } },
  ],
  ['a thread from elsewhere', view({ threadRootId: 'm1', threadChannelId: 'allgemein' }), { thread: null }],
  [
    'a thread from elsewhere in the inbox',
    view({ view: 'threads', threadRootId: 'm1', threadChannelId: 'allgemein' }),
    { thread: { rootId: 'm1', channelId: 'allgemein' } },
  ],
])('starts with %s', (_name, saved, start) => {
  expect(resolveLastView(saved, channels, 'allgemein')).toMatchObject(start);
});

test.each([
  ['no record', 'text', null],
  ['nothing worth keeping', {}, null],
  ['a foreign id', { channelId: '../x', view: 'board' }, view({ channelId: null, view: 'board', at: 0 })],
  [
    'a thread without its channel',
    { channelId: 'werkstatt', threadRootId: 'm1', at: 1 },
    view({ threadRootId: 'm1', threadChannelId: 'werkstatt' }),
  ],
])('reads %s', (_name, stored, read) => {
  expect(normalizeLastView(stored)).toEqual(read);
});

test('the newest forty contexts are remembered, whatever else lies under the key', () => {
  localStorage.setItem('bolm.lastView.v1:mira', '{"bad key":{"view":"board"},"broken":7}');
  for (let at = 1; at <= 41; at++) saveLastView('mira', `org${at}`, view({ at }));
  expect(readLastView('mira', 'org1')).toBeNull();
  expect(readLastView('mira', 'org41')).toEqual(view({ at: 41 }));
  expect(Object.keys(JSON.parse(localStorage.getItem('bolm.lastView.v1:mira')!))).toHaveLength(40);
});
