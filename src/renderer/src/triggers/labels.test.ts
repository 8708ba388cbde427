/*
 * Checks the wording around schedules and triggers: which answers merely repeat a schedule's note,
 * how prefixes and titles are taken apart, and how names and cron expressions read. The cases are
 * mostly tables of input and expected output, and the expected phrases for schedules are German.
 */
import { expect, test } from 'vitest';
import type { Message, MessageMeta } from '@/lib/records/messages';
import { cronText } from './cron-text';
import { eventTypeLabel, humanizeName } from './module-names';
import { runSourceLabel } from './run-source';
import { hiddenScheduleEchoes, scheduleMessageKind } from './schedule-notes';
import { stripSchedulePrefix } from './schedule-prefix';
import { triggerParts } from './trigger';

const note = (id: string, content: string, meta: MessageMeta): Message => ({
  id,
  channel_id: 'c',
  author: { type: 'system', id: null },
  content,
  created_at: '',
  meta: { agent_id: 'a', ...meta },
});
/**
 * The second argument is the run. Answers sharing it belong together, which is why one matching
 * title can hide several headers.
 */
const answer = (id: string, run_id: string, trigger: object): Message => ({
  id,
  channel_id: 'c',
  author: { type: 'agent', id: 'a' },
  content: 'Fertig',
  created_at: '',
  meta: { run_id, trigger: { source: 'schedule', ...trigger } },
});
const weekly = note('n', 'Zeitplan: Wochenbericht schreiben', { schedule: true });
const reminder = note('n', 'Reminder: Call Ben', { reminder: true, reminder_id: 'r1' });

// Each row holds a name, the messages in order and the ids whose headers should be hidden. A title
// may be cut short or generic, but a different reminder id, a deleted note or a module's event
// rules out a match.
test.each<[string, Message[], string[]]>([
  [
    'a shortened title',
    [weekly, answer('1', 'x', { title: 'Wochenbericht…' }), answer('2', 'x', { title: 'Y' })],
    ['1', '2'],
  ],
  [
    'only the first of two runs',
    [weekly, answer('1', 'x', { title: 'Schedule' }), answer('2', 'y', { title: 'Wochen' })],
    ['1'],
  ],
  ['a generic title', [reminder, answer('1', 'x', { title: 'Reminder:' })], ['1']],
  ['another reminder', [reminder, answer('1', 'x', { title: 'Call Ben', reminder_id: 'r2' })], []],
  [
    'the same reminder in other words',
    [reminder, answer('1', 'x', { title: 'Zzz', reminder_id: 'r1' })],
    ['1'],
  ],
  ['a deleted note', [weekly, { ...weekly, deleted: true }, answer('1', 'x', { title: 'Wochen' })], []],
  ['a module’s event', [weekly, answer('1', 'x', { title: 'Wochen', module_name: 'cal' })], []],
])('hides the headers of answers that repeat a note: %s', (_name, messages, hidden) => {
  expect([...hiddenScheduleEchoes(messages)]).toEqual(hidden);
});

// A lower-case "schedule:" is the person's own text and stays. The longer prefix goes only
// together with the matching `not_member_of`.
test('recognises notes of schedules and removes only their exact prefixes', () => {
  expect(scheduleMessageKind('system', { schedule: true, kind: 'reminder_set' })).toBeNull();
  expect(stripSchedulePrefix('schedule', 'schedule: x')).toBe('schedule: x');
  const moved = 'Schedule (meant for #team, but no longer a member there): x';
  expect(stripSchedulePrefix('schedule', moved, { not_member_of: 'team' })).toBe('x');
});

// A short part before the colon becomes the kind, but one of 95 characters is left in the title.
// An ftp address yields no link.
test.each([
  [
    { source: 'mail', title: 'Buchhaltung: Angebot' },
    { kind: 'Buchhaltung', title: 'Angebot' },
  ],
  [
    { source: 'mail', title: `${'x'.repeat(95)}: y` },
    { kind: '', title: `${'x'.repeat(95)}: y` },
  ],
  [
    { module_name: 'crm', event_type: 'deal.was_won', title: 'Rechnung · 3 Anhänge', url: 'ftp://x' },
    { kind: 'Was won', title: 'Rechnung', extra: '3 Anhänge', link: null },
  ],
])('splits the trigger %j into its parts', (trigger, parts) => {
  expect(triggerParts(trigger)).toMatchObject(parts);
});

// "__" has no words left once its underscores are gone, so it is returned as it was.
test('modules, events and sources without a text are shown by their own name', () => {
  expect([humanizeName('web_hook-event'), humanizeName('__'), eventTypeLabel('a/b:new_lead')]).toEqual([
    'Web hook event',
    '__',
    'New lead',
  ]);
  expect([runSourceLabel('carrier-pigeon'), runSourceLabel('mail')]).toEqual(['carrier-pigeon', 'Mail']);
});

// Monday at 8 is a preset and reads "8 Uhr", while 7 o'clock is put together from the fields and
// keeps its zero. The last three rows come back unchanged.
test.each([
  ['0 8 * * 1', 'Montags 8 Uhr'],
  ['*/5 * * * *', 'Alle 5 Min'],
  ['10 */2 * * *', 'Alle 2 Std'],
  ['0 7 * * *', 'Täglich 07 Uhr'],
  ['30 7 * * 1-5', 'Werktags 07:30 Uhr'],
  ['5 18 * * 0', 'Sonntags 18:05 Uhr'],
  ['0 8 1 * *', '0 8 1 * *'],
  ['0 8 * * 7', '0 8 * * 7'],
  ['every day', 'every day'],
])('the schedule %s reads %s', (expression, text) => {
  expect(cronText(expression)).toBe(text);
});
