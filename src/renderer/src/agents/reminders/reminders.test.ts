/*
 * Tests the helpers behind the reminder dialog: which places are offered, which fields a save
 * sends, how times convert to and from the input's format, and which entries are refused. The
 * fixtures are shared and built around agent `a`, whose view of the channels decides the expected
 * places. No service or component is involved.
 */
import { expect, test } from 'vitest';
import type { Reminder } from '@/lib/api/reminders';
import type { Channel } from '@/lib/records/messages';
import { reminderFormInit, reminderPatch, toIsoTime, toLocalDateTimeInput, validateReminder } from './form';
import { reminderPlaceOptions } from './place';

const bot = { type: 'agent' as const, id: 'a' };
const other = { type: 'agent' as const, id: 'b' };
const me = { type: 'user' as const, id: 'u' };
const channel = (id: string, kind: Channel['kind'], ...members: Channel['members']): Channel => ({
  id,
  kind,
  name: id,
  topic: null,
  members,
  unread_count: 0,
});
/**
 * Agent `a` belongs to `shop` and `general` but not to `left`. `direct` is its conversation with
 * the user, while `agents` has no user in it.
 */
const channels = [
  channel('shop', 'channel', me, bot),
  channel('general', 'channel', me, bot),
  channel('left', 'channel', me, other),
  channel('direct', 'dm', me, bot),
  channel('agents', 'dm', bot, other),
];
/**
 * The 45 seconds and the trailing space in the note matter: the patch test relies on both being
 * ignored.
 */
const reminder = (more: Partial<Reminder> = {}): Reminder => ({
  id: 'r',
  fire_at: '2030-05-04T10:20:45.000Z',
  note: 'Call Ben ',
  created_by: 'agent',
  ...more,
});
const inChannel = (id: string) => ({ channel_kind: 'channel', channel_id: id, channel_name: id });

test.each<[string, Reminder | null, string]>([
  ['a new one', null, 'dm'],
  ['no channel', reminder(), 'dm'],
  ['the agent’s direct message', reminder({ channel_id: 'direct' }), 'dm'],
  ['a channel', reminder(inChannel('shop')), 'shop'],
  ['a channel it has left', reminder(inChannel('left')), 'keep'],
  ['a thread', reminder({ ...inChannel('shop'), thread_root_id: 'm' }), 'keep'],
  ['a talk between agents', reminder({ channel_id: 'agents' }), 'keep'],
])('the reminder’s place is selected, and others are offered: %s', (_name, record, initial) => {
  const found = reminderPlaceOptions(channels, 'a', record);
  // `keep` is offered only when the current place can't be chosen otherwise, and then it comes
  // first. `general` precedes `shop` although the fixture lists them the other way round.
  const offered = initial === 'keep' ? ['keep', 'dm', 'general', 'shop'] : ['dm', 'general', 'shop'];
  expect([found.initial, found.options.map(({ value }) => value)]).toEqual([initial, offered]);
});

test('only changed fields are sent, and a difference in seconds doesn’t count', () => {
  const record = reminder();
  const form = reminderFormInit(record, 'keep');
  expect(reminderPatch(form, record, 'keep')).toEqual({});
  // The input has no seconds, so 10:20:45 comes back as 10:20:00. The next check makes sure that
  // the two values really differ; otherwise the patch check would prove nothing.
  const sameMinute = toIsoTime(toLocalDateTimeInput(form.fireAt));
  expect(sameMinute).not.toBe(form.fireAt);
  expect(reminderPatch({ ...form, fireAt: sameMinute, note: ' Call Ben' }, record, 'keep')).toEqual({});
  // An empty time is left out of the patch rather than sent as a change, and so is the place
  // `keep` below.
  expect(reminderPatch({ ...form, fireAt: '', place: 'shop' }, record, 'keep')).toEqual({ place: 'shop' });
  expect(reminderPatch({ ...form, place: 'keep' }, record, 'shop')).toEqual({});
});

// Typing 2026 passes through the years 2 and 202. If a conversion turned year 2 into 1902, the
// input would change under the person's fingers.
test('a year can be typed digit by digit', () => {
  for (const typed of ['0002-03-01T09:00', '0202-03-01T09:00'])
    expect(toLocalDateTimeInput(toIsoTime(typed))).toBe(typed);
});

test.each([
  ['', 'x', 'timeMissing'],
  ['2026-03-10T11:59', '', 'past'],
  ['2027-03-11T12:00', '', 'tooFar'],
  ['2026-03-11T12:00', ' ', 'noteMissing'],
  ['2026-03-11T12:00', 'x'.repeat(1001), 'noteTooLong'],
])('a reminder at %j with the note %j is refused: %s', (local, note, problem) => {
  // Without an offset, this is local time, so the cases hold in any time zone. The second row is
  // one minute too early, the third a year and a day ahead. Both also have an empty note, which
  // shows that problems with the time are reported first.
  const now = new Date('2026-03-10T12:00').getTime();
  const found = validateReminder({ fireAt: toIsoTime(local), note, place: 'dm' }, now);
  expect(found).toBe(`reminders.edit.${problem}`);
});
