// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { handleReadChanged } from '@/store/conversations/read-state';
import { handleLiveEvent } from '@/store/live/live-events';
import { syncPresence } from '@/store/live/presence';
import { onWindowFocus } from '@/store/live/window-focus';
import { channel, ME, OTHER } from '@/store/testing/service';
import { message, openWorkspace } from '@/store/testing/workspace';
import { getState, setState, subscribeStore } from '../state';
import { setBadgeCount } from './badge';
import { contextUnreadBadge, refreshContextUnread } from './context-unread';
import { keptUnread } from './kept-unread';
import { openRequestSteps } from './notifications';
import {
  inQuietHours,
  type NotifyPrefs,
  notifyAllowed,
  parseNotifyPrefs,
  saveNotifyPrefs,
} from './notify-prefs';
import { type NotifyPayload, notifyBody, notifyHead, notifyTitle } from './notify-words';

const DEFAULTS = parseNotifyPrefs(null);
const prefs = (fields: Partial<NotifyPrefs>) => saveNotifyPrefs({ ...DEFAULTS, ...fields });

beforeEach(() => localStorage.clear());

const payloadOf = (data: Message, fields: Partial<NotifyPayload> = {}): NotifyPayload => ({
  reason: 'mention',
  message_id: data.id,
  channel_id: data.channel_id,
  author: { id: OTHER, name: 'Jonas' },
  text: data.content,
  ...fields,
});

test('a message notifies only once, and after the subscription only the service decides which ones do', () => {
  const { notify } = openWorkspace();
  const mention = { channel_id: 'random', mentions: [ME], content: '**Kommst** du?' };
  const first = message(mention);
  handleLiveEvent({ type: 'message.created', data: first });
  handleLiveEvent({ type: 'notify.subscribed' });
  handleLiveEvent({ type: 'notify.message', data: payloadOf(first) });
  handleLiveEvent({ type: 'message.created', data: message(mention) });
  expect(notify).toHaveBeenCalledOnce();
  expect(notify).toHaveBeenCalledWith(
    expect.objectContaining({
      subtitle: '#random',
      body: 'Kommst du?',
      key: 'random:main',
      messageId: first.id,
    }),
  );
});

test.each<[string, Partial<NotifyPayload>, Partial<NotifyPrefs>, notified: boolean]>([
  ['the conversation in view', {}, {}, false],
  ['a thread of the channel in view', { thread_root_id: 'root' }, {}, true],
  ['the same channel id in another context', { org_id: 'org' }, {}, true],
  ['another channel', { channel_id: 'random' }, {}, true],
  [
    'another channel, but not while the window is focused',
    { channel_id: 'random' },
    { foreground: false },
    false,
  ],
  ['a person, but only agents may notify', { channel_id: 'random' }, { humans: false }, false],
  [
    'an agent, recognised by its image',
    { channel_id: 'random', author: { id: 'x', name: 'Ada', image: 'i' } },
    { humans: false },
    true,
  ],
])('a message notifies the person only if needed: %s', (_name, fields, choice, notified) => {
  const { notify } = openWorkspace();
  prefs(choice);
  handleLiveEvent({ type: 'notify.message', data: payloadOf(message(), fields) });
  expect(notify).toHaveBeenCalledTimes(notified ? 1 : 0);
});

test.each<[string, Partial<NotifyPayload>, object]>([
  ['an agent asks', { reason: 'decision' }, { agentId: OTHER, asks: true }],
  ['an agent reports', { author: { id: 'x', name: 'Ada', image: 'i' } }, { agentId: 'x', asks: false }],
  ['a colleague writes', {}, { agentId: null, asks: false }],
])('a notification says which agent sent it, and whether it is a question: %s', (_name, fields, expected) => {
  const { notify } = openWorkspace();
  handleLiveEvent({ type: 'notify.message', data: payloadOf(message({ channel_id: 'random' }), fields) });
  expect(notify).toHaveBeenCalledWith(expect.objectContaining(expected));
});

test('the title of a notification is a full sentence even if the author has no name', () => {
  const { notify } = openWorkspace();
  const author = { id: OTHER, name: '' };
  handleLiveEvent({ type: 'notify.message', data: payloadOf(message({ channel_id: 'random' }), { author }) });
  expect(notify).toHaveBeenCalledWith(
    expect.objectContaining({ title: expect.stringMatching(/^Jemand erwähnt dich/), name: 'Jemand' }),
  );
});

test('a message of another context increases its counts once, but every event updates the badge', () => {
  const { setBadge } = openWorkspace();
  const data = payloadOf(message(), { org_id: 'org', badge: 3 });
  handleLiveEvent({ type: 'notify.message', data });
  handleLiveEvent({ type: 'notify.message', data: { ...data, badge: 4 } });
  handleLiveEvent({
    type: 'notify.message',
    data: payloadOf(message(), { org_id: 'org', thread_root_id: 'r' }),
  });
  expect(getState().contextUnread).toEqual({ org: { unread: 1, notify: 2 } });
  expect(contextUnreadBadge(getState().contextUnread.org, false)).toEqual({ count: 2 });
  prefs({ badge: false });
  setBadgeCount(5);
  setBadgeCount(undefined);
  expect(setBadge.mock.calls).toEqual([[3], [4], [0]]);
});

test('a conversation that comes into view loses its notifications, and a thread is marked as read', () => {
  const sent: unknown[] = [];
  const { notifyClear, markRead } = openWorkspace(
    { send: (event) => void sent.push(event.data) },
    { activeChannelId: 'random', focused: false },
  );
  const end = subscribeStore(syncPresence);
  setState({ focused: true });
  setState({ pulses: {} });
  const threadIn = (channel_id: string, id: string) => ({ items: [message({ id, channel_id })] }) as never;
  setState({ threads: { own: threadIn('random', 'own'), other: threadIn('general', 'other') } });
  setState({ openThreadId: 'own' });
  setState({ openThreadId: 'other' });
  setState({ threadsOpen: true });
  setState({ boardOpen: true, threadsOpen: false });
  setState({ openThreadId: null });
  setState({ boardTalkId: 'random' });
  end();
  expect(notifyClear.mock.calls).toEqual([
    [['random:main']],
    [['random:main', 'random:own']],
    [['random:main', 'general:other']],
    [['general:other']],
    [['random:main']],
  ]);
  expect(markRead.mock.calls).toEqual([
    ['random', 'own'],
    ['general', 'other'],
  ]);
  expect(sent).toEqual([
    { channel_id: 'random', thread_root_id: null, main: true },
    { channel_id: 'random', thread_root_id: 'own', main: true },
    { channel_id: 'random', thread_root_id: null, main: true },
    { channel_id: 'general', thread_root_id: 'other', main: false },
    null,
    { channel_id: 'random', thread_root_id: null, main: true },
  ]);
});

test('a visible channel is marked as read when the window gets the focus, unless it was marked unread', () => {
  const { markRead } = openWorkspace(
    { listMessages: async () => [], listContextUnread: async () => [], unreadConversations: async () => 0 },
    { focused: false },
  );
  handleLiveEvent({ type: 'message.created', data: message() });
  onWindowFocus(true);
  expect(getState().channels[0]?.unread_count).toBe(0);
  expect(markRead).toHaveBeenCalledOnce();
  handleReadChanged({ channel_id: 'general', unread_count: 2 });
  onWindowFocus(false);
  onWindowFocus(true);
  expect(getState().channels[0]?.unread_count).toBe(2);
  keptUnread.clear();
});

test('reading a conversation on another device removes its notification', () => {
  const { notifyClear, setBadge } = openWorkspace();
  handleLiveEvent({ type: 'notify.clear', data: { channel_id: 'random', thread_root_id: 'r', badge: 0 } });
  expect(notifyClear).toHaveBeenCalledWith(['random:r']);
  expect(setBadge).toHaveBeenCalledWith(0);
});

test('notifications of another organisation are removed once nothing in it is unread', async () => {
  let unread = 1;
  const { notifyClear } = openWorkspace({
    listContextUnread: async () => [{ org_id: 'o1', unread, notify: unread }],
  });
  handleLiveEvent({
    type: 'notify.message',
    data: payloadOf(message(), { org_id: 'o1', channel_id: 'far' }),
  });
  await refreshContextUnread();
  expect(notifyClear).not.toHaveBeenCalled();
  unread = 0;
  await refreshContextUnread();
  expect(notifyClear.mock.calls).toEqual([[['far:main']]]);
});

test.each([
  ['22-7', 'Thu 23:00', true],
  ['22-7', 'Thu 06:59', true],
  ['22-7', 'Thu 07:00', false],
  ['9-9', 'Thu 09:30', false],
  ['25-3', 'Thu 02:00', true],
  ['25-3', 'Thu 00:30', false],
  ['9-10', 'Sat 15:00', true],
])('quiet hours %s include %s: %s', (quietHours, when, quiet) => {
  const [day, time] = when.split(' ');
  const now = new Date(`2026-01-0${day === 'Sat' ? 3 : 1}T${time}:00`);
  const chosen = { ...DEFAULTS, quiet: true, weekend: true, quietHours };
  expect(inQuietHours(chosen, now)).toBe(quiet);
  expect(inQuietHours({ ...chosen, quiet: false }, now)).toBe(false);
  expect(notifyAllowed(chosen, { kind: 'questions', focused: false, now })).toBe(true);
  expect(notifyAllowed(chosen, { kind: 'agents', focused: false, now })).toBe(!quiet);
});

test('invalid stored preferences are replaced by the defaults', () => {
  expect(parseNotifyPrefs('{"quietHours":5,"agents":"no","weekend":true,"extra":1}')).toEqual({
    ...DEFAULTS,
    weekend: true,
  });
  for (const text of ['null', '[', '7']) expect(parseNotifyPrefs(text)).toEqual(DEFAULTS);
});

test('the title and text of a notification are built from the message', () => {
  const heads = {
    dm: '',
    mention: '',
    reply: '',
    thread: '',
    question: '{name} fragt',
    approval: '{name} braucht',
  };
  expect(notifyHead('decision', '$& {name}', false, heads)).toBe('$& {name} fragt');
  expect(notifyHead('decision', 'Ada', true, heads)).toBe('Ada braucht');
  expect(notifyHead('constructor', 'Ada', false, heads)).toBe('Ada');

  const words = {
    draft: 'An {to}: {subject}',
    noSubject: '(leer)',
    attachment: '1',
    attachments: '{n} Dateien',
    wrote: 'schrieb',
  };
  const body = (fields: Partial<NotifyPayload>) =>
    notifyBody(payloadOf(message(), { text: ' ', ...fields }), words);
  expect(body({ mail_draft: { to: ['a@b.c', '{subject}'], subject: '' } })).toBe(
    'An a@b.c, {subject}: (leer)',
  );
  expect([body({ attachments: 3 }), body({ attachments: 1 }), body({}), body({ text: ' ja ' })]).toEqual([
    '3 Dateien',
    '1',
    'schrieb',
    'ja',
  ]);

  const parts = {
    author: 'Ada',
    head: 'Ada fragt',
    channel: channel('general'),
    personalLabel: 'Persönlich',
  };
  expect(notifyTitle({ ...parts, multi: true })).toEqual({
    title: 'Ada fragt [Persönlich]',
    subtitle: '#general',
  });
  expect(notifyTitle({ ...parts, multi: false, channel: channel('dm', { kind: 'dm' }) })).toEqual({
    title: 'Ada fragt',
    subtitle: null,
  });
});

test('a click on a notification switches the context first, then opens the message', () => {
  const request = { channelId: 'c', messageId: 'm' };
  const jump = { kind: 'message', channelId: 'c', messageId: 'm', threadRootId: null };
  expect(openRequestSteps({ ...request, orgId: 'org' }, null)).toEqual([
    { kind: 'switch', orgId: 'org' },
    jump,
  ]);
  expect(openRequestSteps({ ...request, orgId: '' }, 'org')).toEqual([{ kind: 'switch', orgId: null }, jump]);
  expect(openRequestSteps({ ...request, orgId: '' }, null)).toEqual([jump]);
  expect(openRequestSteps({ channelId: 'c' }, 'org')).toEqual([{ kind: 'channel', channelId: 'c' }]);
});
