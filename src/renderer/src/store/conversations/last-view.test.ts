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
  ['nothing was saved', null, { channelId: 'allgemein', view: 'channel', thread: null }],
  [
    'the saved channel was deleted',
    view({ channelId: 'weg' }),
    { channelId: 'allgemein', view: 'channel', thread: null },
  ],
  [
    'the channel behind the files was deleted',
    view({ channelId: 'weg', view: 'files' }),
    { channelId: 'allgemein', view: 'files' },
  ],
  [
    'a thread of the saved channel was open',
    view({ threadRootId: 'm1', threadChannelId: 'werkstatt' }),
    { channelId: 'werkstatt', thread: { rootId: 'm1', channelId: 'werkstatt' } },
  ],
  [
    'a thread of another channel was open',
    view({ threadRootId: 'm1', threadChannelId: 'allgemein' }),
    { thread: null },
  ],
  [
    'a thread of another channel was open in the inbox',
    view({ view: 'threads', threadRootId: 'm1', threadChannelId: 'allgemein' }),
    { thread: { rootId: 'm1', channelId: 'allgemein' } },
  ],
])('the start view is chosen correctly if %s', (_case, saved, start) => {
  expect(resolveLastView(saved, channels, 'allgemein')).toMatchObject(start);
});

test.each([
  ['a text', 'text', null],
  ['an empty record', {}, null],
  ['an invalid id', { channelId: '../x', view: 'board' }, view({ channelId: null, view: 'board', at: 0 })],
  [
    'a thread without its channel',
    { channelId: 'werkstatt', threadRootId: 'm1', at: 1 },
    view({ threadRootId: 'm1', threadChannelId: 'werkstatt' }),
  ],
])('a stored view is normalised: %s', (_case, stored, read) => {
  expect(normalizeLastView(stored)).toEqual(read);
});

test('the views of the newest forty contexts are kept, and invalid stored entries are dropped', () => {
  localStorage.setItem('bolm.lastView.v1:mira', '{"bad key":{"view":"board"},"broken":7}');
  for (let at = 1; at <= 41; at++) saveLastView('mira', `org${at}`, view({ at }));
  expect(readLastView('mira', 'org1')).toBeNull();
  expect(readLastView('mira', 'org41')).toEqual(view({ at: 41 }));
  expect(Object.keys(JSON.parse(localStorage.getItem('bolm.lastView.v1:mira')!))).toHaveLength(40);
});
